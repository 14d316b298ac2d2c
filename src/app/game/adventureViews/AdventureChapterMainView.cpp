/*
 * Shows an adventure chapter as a scrolling path of stages, with the stamina and time that are
 * left, and leads on to a fight. onInit() takes the chapter from AdventureChapterCtrl, hangs stage
 * items and lines into a loaded layout and then fills them; later sync messages fill the same
 * stages again without building them anew. Progress is one number, the index of the last passed
 * stage, and the look of the items, the lit lines and the scroll position follow from it. A tap on
 * an item opens the stage's box, and the fight itself goes through startAdventureSection().
 */
#include "app/game/adventureViews/AdventureChapterMainView.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/adventureRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/whenInFront.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/events/EventCards.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AdventureChapterCtrl.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "server/BattleEnum.h"

#include <algorithm>
#include <cmath>

namespace game {

const Screen<AdventureChapterMainView> adventureChapterMainViewScreen{"AdventureChapterMainView"};

namespace {

// A stage on the path.
class AdventureChapterMainItem : public View {
public:
	explicit AdventureChapterMainItem(Node &place) : View(place)
	{
		auto button = child<Button>("btnBase");
		button->passDrags();
		button->enableClickAction(true, 0.92);
		button->setActionTarget(Ref<Node>(&node));
		button->setClickCallback([this] { tapped(); });
	}
	// Derives the whole look from index and passed, so it can be called again after each sync.
	// With passed = 3, stages 1 to 3 are passed, 4 is the current one and 5 onwards are locked. A
	// passed stage counts as over unless it can be repeated.
	void show(int chapterID, int sectionID, int index, int passed)
	{
		sectionID_ = sectionID;
		isPassed_ = index <= passed, isCurrent_ = index == passed + 1;
		bool isRepeat = adventureSectionRead::isRepeat(sectionID), isOver = isPassed_ && !isRepeat;
		auto [font, currentFont] = adventureChapterRead::getNameFont(chapterID);
		auto name = child<Label>("labSection");
		name->setFontModelName(isCurrent_ ? currentFont : font);
		setLocalString(name, i18nt(adventureSectionRead::getName(sectionID)));
		child("bg_adventure_01")->setVisible(!isCurrent_);
		child("bg_adventure_02")->setVisible(isCurrent_);
		child("nodeLock")->setVisible(!isPassed_ && !isCurrent_);
		child("nodeStory")->setVisible(isCurrent_ && adventureSectionRead::isStory(sectionID));
		child("nodeCleared")->setVisible(isOver);
		child("nodeRepeatabled")->setVisible(isPassed_ && isRepeat);
		// Entry 1 is the tint of a finished stage, entry 2 that of the others. It is applied just
		// to finished and locked stages; the current one and the repeatable ones get a default
		// Hsl, which also takes away a tint from an earlier call.
		Value gray = adventureChapterRead::getCfg(chapterID)["nameGray"].at(isOver ? 1 : 2);
		bool isGray = isOver || (!isPassed_ && !isCurrent_);
		UIUtil::SetHSL(*child("nodeHSL"),
					   isGray ? UIUtil::Hsl{gray.at(1).toInt(), gray.at(2).toInt(), gray.at(3).toInt()} : UIUtil::Hsl(), true);
		// Once a repeatable stage is passed, its rewards for repeating take the place of those for
		// the first victory.
		resItemFactory::createItemsWithParam({.resCfgs = isPassed_ && isRepeat
															 ? adventureSectionRead::getRewardRepeatShow(sectionID)
															 : adventureSectionRead::getRewardFDShow(sectionID),
											  .parent = child("layoutRewardList"),
											  .scale = 0.54,
											  .unSort = true});
		resItemFactory::markItems(*child("layoutRewardList"), isOver ? resItemFactory::Mark::taken : resItemFactory::Mark::none);
	}
	// The request reaches all stages alike, and the item itself sees to it that just the current
	// one glows.
	void showGlow(bool isShown) { child("bg_adventure_03")->setVisible(isShown && isCurrent_); }

private:
	void tapped()
	{
		// A passed stage that can't be repeated falls through both branches, so a tap on it does
		// nothing.
		if (isCurrent_ || (isPassed_ && adventureSectionRead::isRepeat(sectionID_)))
			gUIMgr->showBox("AdventureSectionInfoView", Value::table({{"sectionID", sectionID_}}));
		else if (!isPassed_) {
			ZadaDShowMsgTip(i18nt(781024));
			playLock(*child("nodeLock"));
		}
	}
	int sectionID_ = 0;
	bool isPassed_ = false, isCurrent_ = false;
};

} // namespace

enum { announced = 1, open }; // stages of the event

AdventureChapterMainView::AdventureChapterMainView(Node &layout) : topBarPanel(layout)
{
	// The label keeps the function, not a text, so each refresh asks timeText() for the state of
	// that moment.
	child("labTime")->as<LiveText>()->show([this] { return timeText(); });
}

void AdventureChapterMainView::onMessageListener()
{
	listen("MESSAGE_ADVENTURE_DATA_SYNC", [this] { updateViewData(); });
	listen("MESSAGE_ADVENTURE_STAMINA_SYNC", [this] { updateStamina(); });
	listen("MESSAGE_ACTIVITY_ADVENTURE_SYNC", [this] {
		if (event().isEnd())
			closePanel();
	});
}

// Looked up anew on each call, because the stage or the end of the event can change while the
// screen is open.
Activity AdventureChapterMainView::event() const
{
	return ctrl<ActivityCenterCtrl>().getActivity(ctrl<AdventureChapterCtrl>().getActivityID());
}

// Also runs again through onJump(), so the steps have to cope with a screen that is already
// filled. The order matters: buildPath() makes the items that updateViewData() fills, and
// updateStamina() makes the icons that playEnterAni() fades in.
void AdventureChapterMainView::onInit(const Args &args)
{
	chapterID_ = ctrl<AdventureChapterCtrl>().getChapterID();
	if (Activity now = event(); now.isEnd() || now.getStageCurrent() == announced) {
		ZadaDShowMsgTip(now.getStageCurrent() == announced
							? i18nt(141120)
							: i18nt(781006, {{"activity_name", i18nt(adventureChapterRead::getName(chapterID_))}}));
		return closePanel();
	}
	if (adventureChapterRead::getSections(chapterID_).empty()) // a chapter that this client doesn't know
		return closePanel();
	auto &adventure = ctrl<AdventureChapterCtrl>(); // a stage that has been won again leads no further
	// Asked before setRecordPassSectionID() below renews the record, as the answer depends on the
	// progress noted so far. The flag stays set until updateViewData() has used it.
	isMoveSection_ = args.isVitory && !adventure.isPassSection(adventure.getChapterPassSectionID());
	adventure.setRecordPassSectionID();
	setTopBarStyle(2, i18nt(adventureChapterRead::getName(chapterID_)));
	setTopBarResType({adventureChapterRead::getResetType(chapterID_)});
	child<Sprite>("imgScene")->setSpriteFrame(adventureChapterRead::getBackground(chapterID_), false);
	child<Sprite>("imgTitle")->setSpriteFrame(adventureChapterRead::getNameArt(chapterID_), false);
	setLocalString(child<Label>("labTitle"), i18nt(adventureChapterRead::getName(chapterID_)));
	showCompanion();
	buildPath();
	updateViewData();
	updateStamina();
	playEnterAni();
	tellStory("IsShowedStartPlot", adventureChapterRead::getPlotOP(chapterID_));
	// The start is put off with after(0) so that this method can finish first. The lambda has its
	// own copy of sectionID, as args is only a reference.
	if (args.enterTroopSelectView)
		node.after(0, [sectionID = args.sectionID] { startAdventureSection(sectionID); });
}

void AdventureChapterMainView::onRestore()
{
	if (event().isEnd())
		return closePanel();
	updateViewData();
	updateStamina();
}

// The old figure is removed first, so a second onInit() doesn't leave two standing there.
void AdventureChapterMainView::showCompanion()
{
	auto who = adventureChapterRead::getShowNPC(chapterID_);
	Ref<Node> place = child("nodeAvatar");
	place->removeAllChildren();
	auto figure = gameUnitViewsUtils::createAvatarPalaceView(who.avatarID);
	// A negative scale mirrors the figure from left to right, and the absolute value keeps it
	// upright: -0.8 gives -0.8 across and 0.8 upwards.
	figure->getNode()->setScale(who.scale, std::abs(who.scale));
	figure->getNode()->setPosition(who.offset);
	place->addChild(figure->getNode());
}

// --- the path

Ref<Node> AdventureChapterMainView::point(int index) const
{
	// Places are named with two digits, so 3 finds nodePoint03 and 12 finds nodePoint12. The
	// result can be null, which the callers test before they use it.
	return child("nodePoints")->childByName("nodePoint" + std::string(index < 10 ? "0" : "") + std::to_string(index));
}

// Its layout has the places; what stands there is the same everywhere, and dotted lines join them.
void AdventureChapterMainView::buildPath()
{
	auto scroll = child<ScrollView>("scrollView");
	scroll->removeAllChildren();
	Ref<Node> path = loadLayout(adventureChapterRead::getLineType(chapterID_));
	// The path has to hang in the view before point() and nodeLines are looked up. The inner size
	// is taken from the layout, since the scroll sums in updateScrollPosY() depend on it.
	scroll->addChild(path);
	scroll->setInnerContainerSize(path->getContentSize());
	int count = int(adventureChapterRead::getSections(chapterID_).size());
	for (int i = 1; i <= count; i++) {
		Ref<Node> place = point(i), next = i < count ? point(i + 1) : Ref<Node>();
		// A chapter can have more stages than its layout has places. The rest of the path still
		// works then: the stage is left out, and the one before it gets no line.
		if (!place) {
			engine::reportOnce("adventure path", "an adventure's path has no place for stage " + std::to_string(i));
			continue;
		}
		place->addChild(loadLayout("adventurePoint"));
		if (!next)
			continue;
		// A line lies at the middle between two places and is turned along the way. From (100,
		// 200) to (200, 300) the way is (100, 100), so it sits at (150, 250) with a rotation of
		// -45; the minus is there because atan2 counts counter-clockwise and setRotation
		// clockwise.
		Point way = next->getPosition() - place->getPosition();
		Ref<Node> line = loadLayout("adventureLine");
		line->setName("nodeLine" + std::to_string(i));
		line->setPosition(place->getPosition() + way * 0.5);
		line->setRotation(-std::atan2(way.y, way.x) * 180 / M_PI);
		child("nodeLines")->addChild(line);
	}
}

// Fills the items, the lines and the scroll position from the controller's progress. It runs on
// each data sync as well as on opening and return, so whatever should happen once is guarded by
// isMoveSection_ or by the key in tellStory().
void AdventureChapterMainView::updateViewData()
{
	auto sections = adventureChapterRead::getSections(chapterID_);
	int count = int(sections.size()),
		passed = adventureChapterRead::getSectionIndex(chapterID_, ctrl<AdventureChapterCtrl>().getChapterPassSectionID());
	// After a new victory the path is first shown at the stage just won, then glides on to the
	// next. Without a passed stage there is nothing to glide from.
	bool isLate = isMoveSection_ && passed > 0;
	// Stages count from 1 but the list from 0, so sections[passed] is the stage after the last
	// passed one: with passed = 2 it is the third. When all are passed next is 0, and a press on
	// the button does nothing.
	if (int next = passed < count ? sections[size_t(passed)] : 0; developer::canClearStages())
		developer::showButton(node, "通过当前进度关卡", {node.getContentSize().width - 100, node.getContentSize().height - 190},
							  [next] {
								  if (next)
									  developer::cheat("adventurePassSection", {{"sectionID", next}});
							  });
	// Captures by value, because the sequence below calls it long after this method has returned.
	auto glow = [this, count](bool isShown) {
		for (int i = 1; i <= count; i++)
			if (Ref<Node> place = point(i))
				place->find("adventurePoint")->as<AdventureChapterMainItem>()->showGlow(isShown);
	};
	for (int i = 1; i <= count; i++) {
		if (Ref<Node> place = point(i))
			place->find("adventurePoint")->as<AdventureChapterMainItem>()->show(chapterID_, sections[size_t(i) - 1], i, passed);
		if (Ref<Node> line = child("nodeLines")->childByName("nodeLine" + std::to_string(i)))
			line->find("passed")->setVisible(i <= passed);
	}
	glow(!isLate);
	updateScrollPosY(isLate ? passed : passed + 1, false);
	if (isLate) {
		// Cleared at once, so that a sync during the movement doesn't start it a second time.
		isMoveSection_ = false;
		// Waits 0.4 seconds on the old stage, glides for 0.4 and then lights the new one. The
		// second delay has to match the gliding time in updateScrollPosY(), or the glow comes
		// before the stage has arrived.
		node.run(sequence({delay(0.4), call([this, passed] { updateScrollPosY(passed + 1, true); }), delay(0.4),
						   call([glow] { glow(true); })}));
	}
	if (count <= passed)
		tellStory("IsShowedEndPlot", adventureChapterRead::getPlotED(chapterID_));
}

// The stage in the middle, as far as the path goes.
void AdventureChapterMainView::updateScrollPosY(int target, bool isGliding)
{
	constexpr double seconds = 0.4;
	// After the last stage the target is count + 1. Where the layout has no such place, the view
	// stays where it is.
	Ref<Node> place = point(target);
	if (!place)
		return;
	auto scroll = child<ScrollView>("scrollView");
	double height = scroll->getInnerContainerSize().height, room = scroll->getContentSize().height;
	// How far the lower edge of the window lies above the bottom of the path. The inner max keeps
	// the upper bound from falling below 0 when the path is shorter than the window, as clamp
	// needs ordered bounds.
	double below = std::clamp(place->getPositionY() - room / 2, 0.0, std::max(0.0, height - room));
	// For a path of 2000 in a window of 800, a stage at 1000 gives below = 600 and 50 percent; one
	// at 200 is clamped to 0 and gives 100, the bottom. A path that fits has no room to scroll,
	// and the division by zero is avoided.
	double percent = height > room ? 100 - 100 * below / (height - room) : 0; // 0 is the top
	if (isGliding)
		scroll->scrollToPercentVertical(percent, seconds, true);
	else
		scroll->jumpToPercentVertical(percent);
}

// The land comes nearer, and the stages rise out of it.
void AdventureChapterMainView::playEnterAni()
{
	child("imgScene")->setScale(1.02);
	child("imgScene")->run(scaleTo(0.4, 1));
	constexpr double above = 8, comes = 0.3;
	Ref<Node> title = child("nodeTitle");
	title->setCascadeOpacityEnabledEx(true);
	title->setOpacity(0);
	title->setPositionY(title->getPositionY() + above);
	// The title starts 8 too high and the move takes that back, so it ends at its place plus the
	// chapter's offset. With an offset of (5, 20) it moves by (5, 12).
	title->run(together({fadeIn(comes), moveBy(comes, adventureChapterRead::getNameOffset(chapterID_) - Point{0, above})}));
	Ref<Node> companion = child("nodeAvatar");
	companion->setPositionY(companion->getPositionY() - 12);
	companion->run(moveBy(comes, {0, 12}));
	child("nodeLines")->setCascadeOpacityEnabledEx(true);
	child("nodeLines")->setOpacity(0);
	child("nodeLines")->run(fadeIn(comes));
	int icons = 0;
	for (const Ref<Node> &icon : child("nodePeachList")->getChildren()) {
		icon->setOpacity(0);
		// The icons appear one after another: the first at once, the fifth after 0.16 seconds.
		icon->run(sequence({delay(0.04 * icons++), fadeIn(0.01)}));
	}
	for (size_t i = 1; i <= adventureChapterRead::getSections(chapterID_).size(); i++) {
		Ref<Node> place = point(int(i)), stage = place ? place->find("adventurePoint") : Ref<Node>();
		if (!stage)
			continue;
		stage->setCascadeOpacityEnabledEx(true);
		stage->setOpacity(0);
		stage->setPositionY(stage->getPositionY() - 13);
		// The delay lets the lines fade in first. Starting 13 too low, a stage rises by 17, which
		// is 4 too far, and sinks back by 4, so the three steps add up to its old position.
		stage->run(sequence({delay(0.3), together({fadeIn(0.2), moveBy(0.2, {0, 17})}), moveBy(0.1, {0, -4})}));
	}
}

// --- strength and time

void AdventureChapterMainView::updateStamina()
{
	// The stamina is capped at the chapter's maximum, so the row always has that many icons. With
	// a maximum of 5 and 2 left, two are full and three spent.
	int most = adventureChapterRead::getAdventureStaminaMax(chapterID_),
		left = std::min(ctrl<AdventureChapterCtrl>().getStamina(), most);
	auto [spent, full] = adventureChapterRead::getResetIcon(chapterID_);
	Ref<Node> row = child("nodePeachList"), model = child("iconStamina");
	// The icon in the layout is just a pattern: it stays hidden, and each clone has to be made
	// visible again.
	model->setVisible(false);
	row->removeAllChildren();
	for (int i = 1; i <= most; i++) {
		Ref<Node> icon = model->clone();
		icon->setVisible(true);
		icon->as<Sprite>()->setSpriteFrame(i <= left ? full : spent, false);
		row->addChild(icon);
	}
	// A stamina sync can also bring a new reset time, so the label is asked to renew its text.
	child("labTime")->as<LiveText>()->refresh();
}

// Until the strength is full again, or the adventure is over, whichever comes first.
Value AdventureChapterMainView::timeText() const
{
	Activity now = event();
	if (now.isEnd())
		return "";
	if (now.getStageCurrent() > open)
		return i18nt("offers_over");
	// The earlier of the two moments is shown, and the text says which one it is. If both fall
	// together, the end of the event is named.
	int64_t fresh = ctrl<AdventureChapterCtrl>().getNextResetTime(), end = now.getNextTimestamp();
	return i18nt(fresh < end ? 141121 : 141122, {{"time", timeLeftText(std::min(fresh, end))}});
}

// Waits until the screen is in front, then reads the event, so the key belongs to the event of
// that moment. Until then which is kept as a bare pointer, so it has to be a literal, as in the
// calls above.
void AdventureChapterMainView::tellStory(const char *which, int64_t plot)
{
	whenInFront(node, [this, which, plot] {
		Activity now = event();
		// The id and round are part of the key, so a new round tells the story again. For id 12
		// and round 3 the start gives
		// Game:AdventureChapterMainView:IsShowedStartPlot_activityID12Round3-bool. It is stored
		// for each user.
		std::string key = std::string("Game:AdventureChapterMainView:") + which + "_activityID" + std::to_string(now.id) +
						  "Round" + std::to_string(now.round) + "-bool";
		if (!now || plot <= 0 || ZadaDConfigGet(key, {.byUID = true}).toBool())
			return;
		gGameGuide->startPlot(ctrl<AdventureChapterCtrl>(), plotRead::gender_getPlotID(plot), [key](const Value &told) {
			// Noted only when the plot reports a true result; otherwise the story gets another
			// chance at the next call.
			if (told)
				ZadaDConfigSet(key, true, {.byUID = true});
		});
	});
}

// Used both by the stage's box and by the way back from a battle, so it reads the state of the
// event itself and relies on no screen being open.
void startAdventureSection(int sectionID)
{
	if (ctrl<ActivityCenterCtrl>().getActivity(ctrl<AdventureChapterCtrl>().getActivityID()).getStageCurrent() > open)
		return ZadaDShowMsgTip(i18nt("offers_over")); // its map can still be looked at
	Value data = Value::table({{"sectionID", sectionID},
							   {"chapterID", adventureSectionRead::getChapter(sectionID)},
							   {"chapterType", ChapterDef::ChapterType::ADVENTURE_CHAPTER},
							   {"battleType", BattleTypeEnum::ADVENTURE_CHAPTER},
							   {"title", i18nt(adventureSectionRead::getName(sectionID))}});
	// Checked ahead of the story, so that none is told before a fight that can't begin.
	if (!ChapterTool::defaultCheckBattleSection(data))
		return;
	Value choice = Value::table({{"chapterData", data}, {"power", adventureSectionRead::getCfg(sectionID)["powerSug"]}});
	ChapterTool::tellPlotBefore(data, adventureSectionRead::getBattleBeforePlot(sectionID),
								[choice] { gUIMgr->show("AventureChapterTroopSelectView", choice); });
}

} // namespace game
