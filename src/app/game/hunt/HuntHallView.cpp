/*
 * Shows the hunting screen with its two tabs, the beasts to fight and the shop with its lottery,
 * and starts hunts from it. What is beaten, left or on the shelf lives in HuntCtrl; the view sends
 * requests there and draws again when messages come back. A draw goes from draw() through the
 * server's answer in onDrawn() to runLight(), and only then to the reward. Throughout that path
 * ring_ counts as playing, which keeps a second draw from starting.
 */
#include "app/common/Cd/LiveText.h"
#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/power.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/events/EventSectionRow.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/commonView/stages/monsterHeadItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

constexpr double betweenRows = 8;

// By way of the choice of a party. A beast that has been beaten takes a hunt.
void startHunt(const HuntCtrl::Quarry &quarry)
{
	const HuntCtrl &hunt = ctrl<HuntCtrl>();
	// Only a beast already beaten needs a hunt left; one not yet beaten can be tried with none.
	if (hunt.isBeaten(quarry.stage) && hunt.getLeft() <= 0)
		return ZadaDShowMsgTip(i18nt("hunt_none_left"));
	// With this switch on, the stage is settled by a command and no party is chosen.
	if (HuntCtrl::isSwitchOn("Game:huntFastSettlement-bool"))
		return developer::cheat("huntBringDown", {{"sectionID", quarry.stage}});
	Value battle = Value::table({{"battleType", BattleTypeEnum::HUNT},
								 {"chapterID", SystemDef::SystemID::HUNT},
								 {"sectionID", quarry.stage},
								 {"title", HuntCtrl::getName(quarry)}});
	gUIMgr->show("HuntTroopSelectView", Value::table({{"chapterData", battle}, {"power", quarry.powerSug}}));
}

// One beast with its power, reward and a button that depends on how far the player has come. The
// buttons read quarry_ when pressed, so init() may give the row another beast.
class QuarryRow : public View {
public:
	using Record = HuntCtrl::Quarry;
	explicit QuarryRow(Node &row) : View(row)
	{
		for (const char *button : {"btnNext", "btnAgain"})
			child<Button>(button)->setClickCallback([this] { startHunt(quarry_); });
		// The message names the beast that comes next, not the one in this row.
		child<Button>("btnLocked")->setClickCallback([this] {
			ZadaDShowMsgTip(i18nt("hunt_locked", {{"name", HuntCtrl::getName(*ctrl<HuntCtrl>().getNext())}}));
			playLock(*child("iconLock"));
		});
	}
	// init() passes list_ on to the reward icons, so they get the list only if this has run
	// before.
	void setScroll(const Ref<ScrollView> &list)
	{
		list_ = list;
		for (const char *button : {"btnNext", "btnAgain", "btnLocked"}) {
			child<Button>(button)->passDrags();
			child<Button>(button)->setCheckScroll(list);
		}
	}
	void init(const Record &quarry, int)
	{
		quarry_ = quarry;
		const HuntCtrl &hunt = ctrl<HuntCtrl>();
		auto next = hunt.getNext();
		// With stages 1 and 2 beaten and 3 next, rows 1 and 2 show btnAgain, row 3 btnNext, and
		// all later ones btnLocked.
		bool isBeaten = hunt.isBeaten(quarry.stage), isNext = next && next->stage == quarry.stage;
		child("head")->as<monsterHeadItem>()->init({.monster = quarry.monster, .sectionID = quarry.stage});
		setLocalString(child<Label>("labName"), HuntCtrl::getName(quarry));
		child<Label>("numPower")->setString(groupThousands(int64_t(quarry.powerSug)));
		child<Label>("numPower")->setTextColor(ZadaDRecommendPowerDesc(quarry.powerSug).color());
		resItemFactory::createItemsWithParam(
			{.resCfgs = quarry.reward, .parent = child("rowReward"), .scale = 0.58, .scrollView = list_, .unSort = true});
		child("btnNext")->setVisible(isNext);
		child("btnAgain")->setVisible(isBeaten);
		child("btnLocked")->setVisible(!isBeaten && !isNext);
		// Fighting again costs one hunt, so the price is a single paw, payable while at least one
		// is left.
		showPrice(*child<Button>("btnAgain"), "icon_paw", 1, hunt.getLeft() > 0);
	}

private:
	Ref<ScrollView> list_;
	Record quarry_;
};

} // namespace

// The hunting lodge by the wall. Its first page has the beasts, each stronger than the last one. The second one is its
// shop: eight kinds of things in a ring, from which a light draws.
class HuntHallView : public topBarPanel, public JumpTarget {
public:
	enum Tab { hunt = 1, shop };
	struct Args {
		int tab = hunt;
		int stage = 0; // on to the choice of a party for it
		static Args from(const Value &data)
		{
			// Without a tag the hunt tab is taken. The stage is read only if the jump asks for the
			// choice of a party; otherwise it stays 0.
			return {data["cfg"]["tag"].toInt(hunt), data["enterTroopSelectView"].toBool() ? data["sectionID"].toInt() : 0};
		}
	};
	explicit HuntHallView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { onInit(Args::from(param)); }
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "next": the button of the beast that comes next

private:
	void onMessageListener() override;
	void onRestore() override;
	void showTab(int tab);
	void showHunts();
	Value todayText() const;
	void showShelf();
	void draw(int times);
	void onDrawn(const Value &message);
	Flow<> runLight(Context &c, std::vector<int> places);
	void showLight(const std::vector<int> &places);
	Ref<Node> place(int number) const { return node.find("place" + std::to_string(number)); } // null: there are no more

	Presentation ring_{*this, [this] { showShelf(); }}; // from the press until all of it has been shown
	// The reward for emptying the shelf, kept until the reward of the draw itself has been shown;
	// empty otherwise.
	Value soldOut_;
};
const Screen<HuntHallView> huntHallViewScreen{"HuntHallView"};

HuntHallView::HuntHallView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(760000));
	setTopBarResType({ResourceIDEnum::HUNT_COIN, ResourceIDEnum::CRYSTAL});
	setTopBarDetail(introduceDef::SystemIntroduceType::HUNT);
	child("nodeTags")
		->as<commonTagNode>()
		->initTagData({.tagList = {{hunt, i18nt("hunt_tab")}, {shop, i18nt("hunt_shop")}},
					   .tagCallBack = [this](const Value &tab) { showTab(tab.toInt()); },
					   .iconWidth = 200,
					   .isAdaptWidth = false,
					   .isCenter = true});
	child<Label>("labToday")->as<LiveText>()->show([this] { return todayText(); });
	child("btnQuick")->as<Pays>();
	child<Button>("btnQuick")->setClickCallback([] { ctrl<HuntCtrl>().reqQuick(); });
	child("btnDraw")->as<Pays>();
	child<Button>("btnDraw")->setClickCallback([this] { draw(1); });
	child("btnDrawMany")->as<Pays>();
	// How many draws this makes is asked at the press, since coins and shelf change while the
	// screen is open.
	child<Button>("btnDrawMany")->setClickCallback([this] { draw(ctrl<HuntCtrl>().getMostDraws()); });
	resItemFactory::createItemsWithParam(
		{.resCfgs = HuntCtrl::getSoldOutReward(), .parent = child("rowLast"), .scale = 0.72, .unSort = true});
}

void HuntHallView::onMessageListener()
{
	listen("MESSAGE_HUNT_INFO", [this](const Value &message) {
		showHunts();
		// The same message comes with a reward after a quick hunt and without one for a plain
		// update, which only redraws.
		if (message["reward"])
			gameUtil::commonShowReward(
				{.rewards = message["reward"], .title = i18nt("hunt_quick_done", {{"num", message["hunts"]}})});
	});
	// Goes by way of ring_ instead of calling showShelf(), because shelf and coins may change
	// while the light still runs, and drawing them would give the result away.
	for (const char *changed : {"MESSAGE_HUNT_SHOP_LIST", "MESSAGE_RESOURCE_CHANGE_SYNC"})
		listen(changed, [this] { ring_.refresh(); });
	listen("MESSAGE_HUNT_LOTTERY", [this](const Value &message) { onDrawn(message); });
	// Only stores it; onDrawn() shows it at the right moment.
	listen("MESSAGE_HUNT_SOLDOUT_REWARD", [this](const Value &message) { soldOut_ = message["reward"]; });
}

void HuntHallView::onInit(const Args &args)
{
	HuntCtrl &hunts = ctrl<HuntCtrl>();
	hunts.markSeen();
	child("nodeTags")->as<commonTagNode>()->changeCurrentTag(args.tab);
	// Fills the list first, as the jump below needs its rows.
	onRestore();
	auto quarries = HuntCtrl::getQuarries();
	// The first beast not yet beaten; the end of the list if there is none.
	auto next = std::ranges::find_if(quarries, [&](auto &one) { return !hunts.isBeaten(one.stage); });
	auto list = child<ScrollView>("scrollQuarries");
	// Whole rows that fit into the view: a height of 800 with rows of 152 plus the gap of 8 gives
	// 5.
	int fitting = int(list->getContentSize().height / (child("itemQuarry")->getContentSize().height + betweenRows));
	// Rows count from 1 here, hence the + 1 for the position and the lower bound of 1.
	list->as<commonAutoScrollList>()->jumpIndexToTop(
		std::max(1, firstRow(int(next - quarries.begin()) + 1, int(quarries.size()), fitting)));
	for (const auto &quarry : quarries)
		if (quarry.stage == args.stage)
			node.after(0, [quarry] { startHunt(quarry); });
}

void HuntHallView::onRestore()
{
	showHunts();
	ring_.refresh();
}

void HuntHallView::showTab(int tab)
{
	child("nodeHunt")->setVisible(tab == hunt);
	child("nodeShop")->setVisible(tab == shop);
}

// --- beasts

void HuntHallView::showHunts()
{
	const HuntCtrl &hunts = ctrl<HuntCtrl>();
	child<Label>("labToday")->as<LiveText>()->refresh();
	// Before the first victory labFirst stands in place of the day's count, and quick hunts are
	// not offered.
	child("labToday")->setVisible(hunts.hasBeatenAny());
	child("labFirst")->setVisible(!hunts.hasBeatenAny());
	child("btnQuick")->setVisible(hunts.hasBeatenAny() && hunts.getLeft() > 0);
	auto list = child<ScrollView>("scrollQuarries");
	// The gap is part of the cell's height; onInit() counts fitting rows with the same sum, so
	// both must change together.
	Size size = child("itemQuarry")->getContentSize();
	list->as<commonAutoScrollList>()->updateScrollView(
		cellsOf<QuarryRow>(child("itemQuarry"), HuntCtrl::getQuarries(),
						   [list](QuarryRow &row, const auto &, int) { row.setScroll(list); }),
		{.cellSize = Size{size.width, size.height + betweenRows}});
}

Value HuntHallView::todayText() const
{
	const HuntCtrl &hunts = ctrl<HuntCtrl>();
	// Tells how many hunts are left or, with none, how long it is until new ones come. As a
	// LiveText source it is asked again and again, so it must stay cheap.
	return hunts.getLeft() > 0 ? i18nt("hunt_left", {{"num", hunts.getLeft()}})
							   : i18nt("hunt_new", {{"time", timeLeftText(HuntCtrl::getNewDay())}});
}

Ref<Node> HuntHallView::gameGuide_getTarget(const std::string &item)
{
	if (item != "next")
		return topBarPanel::gameGuide_getTarget(item);
	// Only rows in use are searched, and a hidden button is passed over, since each row has one.
	for (const Ref<Node> &row : child<ScrollView>("scrollQuarries")->as<commonAutoScrollList>()->getChildrenByUse())
		if (Ref<Node> button = row->find("btnNext"); button->isVisible())
			return button;
	return {};
}

// --- the shelf

void HuntHallView::showShelf()
{
	const HuntCtrl &hunts = ctrl<HuntCtrl>();
	int number = 0;
	// Places are numbered from 1 in the order of the shelf, the same numbers that the light uses.
	// The layout needs a place for each kind of goods.
	for (const HuntCtrl::Goods &goods : hunts.getShelf()) {
		Ref<Node> at = place(++number), cell = at->find("CommonItemView");
		cell->as<CommonItemView>()->init(goods.thing);
		using resItemFactory::Mark;
		// Being sold out comes before being special: such a thing no longer glows.
		resItemFactory::markItem(cell, goods.left <= 0 ? Mark::taken : goods.isSpecial ? Mark::glows : Mark::none);
		setLocalString(at->find<Label>("labLeft"), i18nt("hunt_lying", {{"num", goods.left}}));
	}
	showLight({});
	ItemInfo need = HuntCtrl::getDrawNeed();
	showPrice(*child<Button>("btnDraw"), need);
	int most = hunts.getMostDraws();
	child("btnDrawMany")->setVisible(most > 1);
	child<Button>("btnDrawMany")->setLocalTitleText(i18nt("hunt_draw_many", {{"num", most}}));
	// From the price of one draw to that of all: 10 coins each and 5 draws make 50.
	need.count *= most;
	showPrice(*child<Button>("btnDrawMany"), need);
}

// Only the light tells what was drawn, though all else knows it earlier. So the ring stands still from here on.
void HuntHallView::draw(int times)
{
	if (TapGuard::isTappingAway()) // who has been tapping away what the last draw brought doesn't mean another one
		return;
	ItemInfo need = HuntCtrl::getDrawNeed();
	if (ring_.isPlaying())
		return;
	// A count below 1 comes from btnDrawMany when not even one draw is possible. The tip speaks of
	// the price of a single draw.
	if (ctrl<HuntCtrl>().getMostDraws() < times || times < 1)
		return ZadaDShowInsufficientTips(need.id, need.count);
	// What play() returns goes with the request, so the ring already counts as playing while the
	// answer is on its way.
	ctrl<HuntCtrl>().reqDraw(times, ring_.play());
}

void HuntHallView::onDrawn(const Value &message)
{
	// The flow holds its own copy of the message and its own hold on ring_, which lasts until the
	// flow is done with them.
	c().call("light", flow([this, message, playing = ring_.play()](Context &step) -> Flow<> {
				 auto places = fromRecord<std::vector<int>>(message["places"]);
				 if (!HuntCtrl::isSwitchOn("Game:huntFastLottery-bool"))
					 co_await step.call("run", flow(this, &HuntHallView::runLight, places));
				 gameUtil::commonShowReward(*this, {.rewards = message["reward"]}, [this] {
					 // Shown after the first reward is closed. The exchange empties soldOut_, so
					 // the next draw does not show it again.
					 if (Value last = std::exchange(soldOut_, {}))
						 gameUtil::commonShowReward({.rewards = last, .title = i18nt("hunt_sold_out")});
				 });
			 }));
}

// It runs around twice, slows down, and stops at what was drawn last; then all that was drawn is lit.
Flow<> HuntHallView::runLight(Context &, std::vector<int> places)
{
	constexpr double quickest = 0.035, slower = 0.2, looks = 0.5;
	// With 8 places and the last draw on 3, the way is 19 steps, and the last one lights (19 - 1)
	// % 8 + 1 = 3. The list of places must not be empty.
	int count = int(ctrl<HuntCtrl>().getShelf().size()), way = 2 * count + places.back();
	soundAux->playName("sound_common_Randomrewards");
	for (int step = 1; step <= way; step++) {
		showLight({(step - 1) % count + 1});
		double share = double(step) / way;
		// The fourth power keeps the light quick for long and brakes it late: about 0.048 seconds
		// halfway, 0.235 at the end.
		co_await g_t::delay(quickest + slower * share * share * share * share);
	}
	showLight(places);
	co_await g_t::delay(looks);
}

void HuntHallView::showLight(const std::vector<int> &places)
{
	// Sets each light on or off, so nothing has to be cleared before; an empty list darkens the
	// whole ring. The loop ends at the first number without a place.
	for (int number = 1; Ref<Node> at = place(number); number++)
		at->find("light")->setVisible(std::ranges::find(places, number) != places.end());
}

} // namespace game
