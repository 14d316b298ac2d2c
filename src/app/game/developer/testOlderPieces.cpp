/*
 * Holds two test screens. The first fills its layout with texts, a wheel, meshes and speech
 * bubbles when it is made, and starts the rest from buttons: blurred screenshots, a card parked in
 * a cache, a login bar, a movable panel and another design resolution. Its buttons for the card
 * and the panel look for a child by name to tell whether to add or remove, so those names carry
 * the state. The second screen turns a boss's configured rewards into rows and gives them to a
 * list.
 */
#include "app/common/helpers/drawing.h"
#include "app/common/helpers/meshNodes.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/nodePools.h"
#include "app/common/util/display.h"
#include "app/game/allianceBossView/AllianceBossCaptureItem.h"
#include "app/game/allianceView/AllianceTalk.h"
#include "app/game/battleView/BattleTexts.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/ListMore.h"
#include "app/game/commonView/lists/scrollContainers.h"
#include "app/game/commonView/reward/GetItemView.h"
#include "app/game/developer/testPanel.h"
#include "app/game/developer/workshop/MovablePanel.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "engine/base/Format.h"
#include "engine/node/Director.h"
#include "server/ResourceEnum.h"

// More of what older screens are made of: texts in parts, a wheel, bands and flags of what a node shows, bubbles, panels over the
// game. ./dev shot testOlderPieces,testBossChests
namespace game::developer {

namespace {

// A card that counts how often it was parked.
class ParkedCard : public View, public ParkedView {
public:
	using View::View;
	// The key under which park() asks the cache for a card, so both must spell it alike.
	std::string getClassType() const override { return "ParkedCard"; }
	void addCacheInstanceBefore() override { count++; }
	void removeCacheBefore() override { ZadaDShowMsgTip("Parked " + std::to_string(count) + " times"); }
	int count = 0;
};

class testOlderPieces : public testPanel {
public:
	explicit testOlderPieces(Node &layout) : testPanel(layout)
	{
		showTexts();
		showWheel();
		showMeshes();
		showTalk();
		on("btnBlur", [this] { showBlurs(); });
		on("btnPark", [this] { park(); });
		on("btnRise", [this] { createWaveBMP("+120", *child("btnRise"), {.font = "title", .pos = {90, 60}}); });
		on("btnWon", [] {
			auto box = gUIMgr->showBox<GetItemView>({.itemList = {{{ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD, 250}}}});
			box->setHandle([] { ZadaDShowMsgTip("The box has closed"); });
		});
		on("btnLogin", [this] { fillLoginBar(); });
		on("btnPanel", [this] { showPanel(); });
		on("btnScreen", [this] { // until the next press
			isWide_ = !isWide_;
			isWide_ ? util::setDesignResolutionSize(900, 1600) : util::setDesignResolutionSize();
		});
	}

private:
	void onDestroy(bool cleanup, bool byExit) override
	{
		// The wide resolution isn't the panel's own and would stay after it, so it is undone
		// before the base class cleans up.
		if (isWide_)
			util::setDesignResolutionSize();
		testPanel::onDestroy(cleanup, byExit);
	}

	void showTexts()
	{
		auto text = util::createRichText({{.text = "Parts "},
										  {.text = "in their own ", .fontColor = Color{200, 40, 30}, .font = "title"},
										  {.text = "look", .fontSize = 34}},
										 0, {.fontColor = Color{60, 40, 20}, .fontSize = 22});
		text->setAnchorPoint({0, 0.5});
		child("richText")->addChild(text);
		ClockParts parts;
		// 93784 = 86400 + 2 * 3600 + 3 * 60 + 4, so one day, 2 hours, 3 minutes and 4 seconds.
		std::string clock = ZadaDConvertSecondToString(93784, &parts);
		Display display;
		// Taken before resetConfig() changes the object, so that the text can show both measures.
		std::string measured = format("%.0fx%.0f, top %.0f", {display.width, display.height, display.c_top});
		display.resetConfig({.DISPLAY_CONFIG_SCREEN_WIDTH = 800});
		child<Label>("labTexts")
			->setString(clock + format(" = %d, %s, %s, %s\n", {parts.d, parts.h, parts.m, parts.s}) + measured +
						format("; as a wide one %.0f, right %.0f", {display.width, display.c_right}));
	}

	void showWheel()
	{
		NodeList rows;
		for (int i = 1; i <= 9; i++) {
			auto row = make<Sprite>("bg_inner_01", Size{150, 46});
			auto number = make<Label>(std::to_string(i), 26);
			number->setPosition(75, 23);
			number->setTextColor({70, 45, 20});
			row->addChild(number);
			row->setAnchorPoint({0, 0});
			rows.push_back(row);
		}
		// The height and width passed here repeat those of the rows, 46 and 150, and must change
		// with them. The view is 230 high, room for five of the nine rows.
		child("wheel")->addChild(ZadaDCreateWheelScrollView(rows, {220, 230}, 46, 150, 4));
	}

	void showMeshes()
	{
		child("flag")->addChild(ZadaDCreateWaveNode(*child<Sprite>("shown"), {.A = 8}));
		child("band")->addChild(ZadaDCreateCurveNode(*child<Sprite>("edge"), {{0, 0}, {130, 0}, {130, 130}, {0, 130}}));
	}

	void showTalk()
	{
		using Talk = alliance::AllianceTalk;
		child("talkLeft")
			->as<Talk>()
			->updateView("Short", "It is as wide as its text, and hangs from its speaker.", {.maxW = 220, .hideAni = true});
		auto right = child("talkRight")->as<Talk>();
		right->updateView("Long",
						  "The speaker stands above it, at the right. There is more to be read than there is room for, so that "
						  "it can be moved up and down.",
						  {.maxW = 230,
						   .maxRow = 2,
						   .horizontalPlace = Talk::Horizontal::Left,
						   .verticalPlace = Talk::Vertical::Top,
						   .arrowHDirection = Talk::Horizontal::Right,
						   .hideAni = true});
		right->showAni(true);
		for (const char *talk : {"talkLeft", "talkRight"})
			child(talk)->as<Talk>()->updateBtnEditShow(false);
	}

	void showBlurs() // with few samples, and with many
	{
		double x = 0;
		// The former shots go first, so they aren't in the new pictures.
		child("blurs")->removeAllChildren();
		for (int samples : {1, 8}) {
			auto shot = ZadaDCreateScreenShot({.blurRadius = 24, .sampleNum = samples, .isBlur = true});
			// Multiplies the scale that the shot came with instead of replacing it.
			shot->setScale(shot->getScale() * 0.3);
			shot->setPosition(x, 0);
			x += 210;
			child("blurs")->addChild(shot);
		}
	}

	// Works as a switch: a card in its place goes to the cache; if there is none, a parked one
	// comes back, or a new one is made when the cache has none. That relies on addInstance()
	// taking the card out of placeCard, otherwise the next press would find it there again.
	void park()
	{
		Ref<Node> card = child("placeCard")->childByName("card");
		if (card)
			return gInstanceCacheMgr->addInstance(card);
		card = gInstanceCacheMgr->getInstance("ParkedCard");
		if (!card) {
			card = make<Sprite>("icon_item_1001", Size{60, 60});
			// The next press finds the card by this name. A parked card comes back with its name
			// and its count, so this is done for a new one alone.
			card->setName("card");
			card->as<ParkedCard>();
		}
		child("placeCard")->addChild(card);
	}

	void fillLoginBar() // through the ranges of its steps, then it goes
	{
		auto login = gUIMgr->showBox<QXLoginView>();
		login->startUpdate();
		login->setFlowStep("SDKLogin");
		// Grows by 0.4 with each step: four ranges of two shares end at 3.2 seconds, and the box
		// is closed at 4.0.
		double after = 0;
		for (int range = 1; range <= 4; range++)
			for (double share : {0.5, 1.0})
				node.after(after += 0.4, [range, share] { ZadaDAddLoginViewProgress(range, share); });
		node.after(after + 0.8, [] { gUIMgr->closeByName("QXLoginView"); });
	}

	void showPanel()
	{
		// A second press takes the panel away. It is found by the title it was given below, so the
		// two strings must match.
		if (Ref<Node> former = node.childByName("A boss"))
			return former->removeFromParent();
		auto panel = MovablePanel::add<MovableText>(node, {60, 900}, {.title = "A boss", .contentSize = {400, 400}});
		panel->updateInfo(allianceBossRead::boss_getCfg(53));
		auto back = MovablePanel::backdrop(*panel->nodeContent, {400, 50}, {90, 60, 30});
		back->setPosition(0, -450);
		// The factor 2.55 turns percent into opacity: 100 makes 255, and 40 makes 102.
		MovablePanel::slider(*panel->nodeContent, {200, -425}, {340, 24}, 100,
							 [back](double percent) { back->setOpacity(percent * 2.55); });
	}

	bool isWide_ = false;
};
const Screen<testOlderPieces> testOlderPiecesScreen{"testOlderPieces"};

// What each grade of a boss brings, in chests. Pulled down from its first row, the list asks as well.
class testBossChests : public testPanel {
public:
	explicit testBossChests(Node &layout) : testPanel(layout)
	{
		std::vector<AllianceBossCaptureItem::Record> rows;
		Value boss = allianceBossRead::boss_getCfg(53);
		// A boss without a rare reward gets no such row; otherwise it stands above the grades.
		if (Value rare = boss["rareReward"].at(1))
			rows.push_back({.isRare = true, .reward = {{ItemInfo::from(rare), true}}});
		int grade = 0;
		for (const Value &things : boss["rewards"].items()) {
			// Raised before use, so grades count from 1: the first entry of the rewards is grade
			// 1.
			AllianceBossCaptureItem::Record row{.rank = allianceBossRead::getImageNameOfDamageRank(++grade)};
			for (const ItemInfo &thing : resItemFactory::thingsOf(things))
				row.reward.push_back({thing});
			rows.push_back(std::move(row));
		}
		auto list = child("scrollView")->as<commonScrollView>();
		list->add(std::make_unique<ListMore>(
			*list, [] { ZadaDShowMsgTip("Asked from above"); }, true, std::nullopt, gScrollViewDragTipType::top));
		list->init(cellsOf<AllianceBossCaptureItem>(child("AllianceBossCaptureItem"), rows), {});
	}
};
const Screen<testBossChests> chests{"testBossChests"};

} // namespace

} // namespace game::developer
