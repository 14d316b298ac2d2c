/*
 * Makes the cards of the event dungeons and answers taps on them. makeDungeonCard picks a layout
 * and a subclass of DungeonCard by the entry's type, then hands the data to updateData, which
 * stores it in card_ and calls the subclass's showCard. The time label and the button hold
 * callbacks that read card_ when they run, so new data reaches them without wiring them again. The
 * base class does what the cards share, and the subclasses override the look, the time text or
 * what a tap opens.
 */
#include "app/game/commonView/events/EventCards.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/read/activityRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/HintDef.h"
#include "app/game/commonView/events/MythTitanEntranceNode.h"
#include "app/game/commonView/events/sceneArt.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"

#include <algorithm>

namespace game {

using ChapterStage = gActivityChapterStage;
using ChallengeState = gActivityChallengeState;

static double secondsLeft(int64_t endTime)
{
	// Measured by the server's clock. An end of 0 or less and one that has passed both give 0,
	// never a negative time.
	return endTime > 0 ? double(std::max<int64_t>(0, endTime - ctrl<TimeCtrl>().getServerTime())) : 0;
}

Value timeLeftText(int64_t endTime)
{
	return ZadaDGetRemainTimeString(secondsLeft(endTime));
}

Value eventTimeText(int challengeState, int64_t endTime, int prepareText)
{
	// PREPARE and OPEN count down, but once the time is out they show the same text as
	// CALCULATING, which covers the gap until the new state arrives. prepareText wraps the time
	// only in PREPARE; 0 leaves the bare time. A state not listed gives an empty value.
	switch (challengeState) {
	case ChallengeState::PREPARE:
	case ChallengeState::OPEN: {
		double left = secondsLeft(endTime);
		if (left <= 0)
			return i18nt(730021);
		std::string time = ZadaDGetRemainTimeString(left);
		return challengeState == ChallengeState::PREPARE && prepareText ? i18nt(prepareText, {{"time", time}}) : Value(time);
	}
	case ChallengeState::CALCULATING: return i18nt(730021);
	case ChallengeState::CALCULATED:
	case ChallengeState::FINISH: return i18nt(700014);
	}
	return {};
}

void playNewMark(const View &card)
{
	Ref<Node> mark = card.node.find("nodeHint");
	if (!mark)
		return;
	auto made = ZadaDPlayCreatorAnim(card, {.layout = "effect_ui_recruit_new_loop_show", .addToObj = mark, .loop = true});
	if (made.node)
		made.node->setPosition(mark->getContentSize().width / 2, mark->getContentSize().height / 2);
}

// --- what all cards have

DungeonCard::DungeonCard(Node &card) : View(card)
{
	btnActivity->passDrags();
	btnActivity->enableClickAction(true, 0.96);
	// The press motion is applied to the whole card, not just to the button in it.
	btnActivity->setActionTarget(Ref<Node>(&node));
	btnActivity->setClickCallback([this] { enter(); });
	playNewMark(*this);
}

void DungeonCard::updateData(const ActivityCard &card)
{
	// Must come first: showCard and timeText of the subclasses read card_.
	card_ = card;
	showCard();
	child("labTime")->as<LiveText>()->show([this] { return timeText(); });
	if (card.activityID) // ranked challenges have no dot
		HintButton::extend(btnActivity, gHintType::ACTIVITY_CHAPTER).setHintConditionParam(card.chapterID);
}

void DungeonCard::showNewAni()
{
	if (Ref<Node> mark = btnActivity->find("nodeHint"); mark && mark->isVisible()) {
		// Hidden at once, so it can't be seen during the delay; then it pops up to 1.2 and settles
		// at 1, 0.6 s in all. A mark that isn't visible is left alone.
		mark->setScale(0);
		mark->run(sequence({delay(0.34), scaleTo(0.2, 1.2), scaleTo(0.06, 1)}));
	}
}

void DungeonCard::showScene()
{
	showSceneArt(*child<Sprite>("imgScene"), activityChapterRead::getCfg(card_.chapterID)["scene"]);
}

void DungeonCard::setDimmed(bool isDimmed)
{
	Ref<Node> faded = child("nodeFadeItem");
	// Colour and grey are set on one node; the cascades carry them to everything inside it.
	faded->setCascadeColorEnabledEx(true);
	faded->setCascadeGrayEnabledEx(true);
	// 153 of 255 darkens to 60 percent; white leaves the colours as they are.
	faded->setColor(isDimmed ? Color{153, 153, 153} : Color{255, 255, 255});
	faded->setGray(isDimmed);
	if (isDimmed)
		faded->setHsl(0, -40, 0);
}

void showProgressMarks(const View &view, int count, int passed)
{
	Ref<Node> strip = view.child("nodeProgressMark"), separator = view.child("spProgressMark"),
			  name = view.child("labProgressMark");
	// These two are only models: they stay hidden and their clones are shown. Clearing the strip
	// lets the function be called again with new numbers.
	separator->setVisible(false);
	name->setVisible(false);
	strip->removeAllChildren();
	double width = strip->getContentSize().width, all = std::max(1, count);
	// A step is one stage. With 4 stages the separators stand at 1/4, 2/4 and 3/4 of the width,
	// and the names in the middle of each part, the first at 0.5 / 4.
	auto add = [&](const Ref<Node> &model, double steps) {
		Ref<Node> mark = model->clone();
		mark->setVisible(true);
		mark->setPosition(placeAlong(steps / all, width), model->getPositionY()); // as high as in the layout
		strip->addChild(mark);
		return mark;
	};
	for (int i = 1; i <= count; i++) {
		if (i < count)
			add(separator, i);
		auto label = add(name, i - 0.5)->as<Label>();
		label->setString("ST" + std::to_string(i));
		label->setFontModelName(i <= passed ? "78_CHANGGUI" : "82_RUODUIBI");
	}
	auto bar = view.child<ProgressBar>("progressBar");
	bar->loadTexture(passed >= count ? "progressbar_line_public_02.png" : "progressbar_line_public_03.png");
	// 2 of 4 passed gives 50; the clamp keeps the bar at 100 if more are passed than there are.
	// With no stages it is empty, and nothing is divided by zero.
	bar->setPercent(count > 0 ? std::clamp(100.0 * passed / count, 0.0, 100.0) : 0);
}

namespace {

// --- a dungeon: its stages along a bar

class DungeonNormalItem : public DungeonCard {
public:
	using DungeonCard::DungeonCard;

private:
	// Without the first test a dungeon with no sections would count as finished, since 0 >= 0.
	bool isFinished() const { return card_.sectionCount > 0 && card_.sectionIndex >= card_.sectionCount; }
	bool isOpen() const { return card_.stageCurrent >= ChapterStage::OPEN; }
	void showCard() override
	{
		setLocalString(child<Label>("labName"), activityChapterRead::getTitle(card_.chapterID));
		child<Sprite>("iconRes")->setSpriteFrame(
			resourceRead::getIcon(activityChapterRead::getCfg(card_.chapterID)["icon"].toWhole()), false);
		showScene();
		showProgressMarks(*this, card_.sectionCount, card_.sectionIndex);
		for (const char *finished : {"nodeFinish", "maskFinish", "iconFinish"})
			child(finished)->setVisible(isFinished());
		child("nodePrepare")->setVisible(!isOpen());
		child("nodeTime")->setVisible(isOpen());
		// The progress is shown only while the dungeon runs: before it opens nodePrepare stands
		// there, and once it is finished the finish marks do.
		for (const char *running : {"nodeProgress", "bgBottom"})
			child(running)->setVisible(isOpen() && !isFinished());
		setDimmed(!isOpen());
		// A second label with the same countdown, for the time before the opening; labTime is
		// filled by updateData.
		child("labPrepareTime")->as<LiveText>()->show([this] { return timeText(); });
	}
	Value timeText() const override { return timeLeftText(card_.endTime); }
	void enter() override
	{
		if (isOpen())
			gUIMgr->show("ActivitySectionList", Value::table({{"activityID", card_.activityID}}));
		else
			ZadaDShowMsgTip(i18nt(781016));
	}
};

// --- the recruits' dungeon

class DumgeonRecruitUpItem : public DungeonCard {
public:
	using DungeonCard::DungeonCard;

private:
	void showCard() override
	{
		showScene();
		child("nodeTime")->setVisible(card_.stageCurrent >= ChapterStage::OPEN);
		setDimmed(card_.stageCurrent < ChapterStage::OPEN);
	}
	Value timeText() const override { return timeLeftText(card_.endTime); }
	void enter() override
	{
		if (card_.stageCurrent == ChapterStage::PREPARE)
			ZadaDShowMsgTip(i18nt(781016));
		else
			gUIMgr->show("RecriuitUpSectionView", Value::table({{"activityID", card_.activityID}}));
	}
};

// --- a season

class DungeonSeasonItem : public DungeonCard {
public:
	using DungeonCard::DungeonCard;

private:
	void enter() override
	{
		// The season is looked up again at the tap, because it may have changed since the card got
		// its data. If it is gone, the tap does nothing.
		Activity season = ctrl<ActivityChapterCtrl>().getActivity(card_.activityID);
		if (!season)
			return;
		if (season.isEnd() || season.getStageCurrent() != ChallengeState::OPEN) {
			ZadaDShowMsgTip(i18nt(season.isEnd() ? 450010 : 781016));
			return;
		}
		// Only after the checks, so a tap that was refused doesn't count as having looked at the
		// season.
		ctrl<ActivityChapterCtrl>().setIsActivityUnCheck(season.id, false);
		gUIMgr->show("ActivitySeasonSectionView", Value::table({{"activityID", season.id}}));
	}
};

// --- the ranked challenge

class DungeonChallengeItem : public DungeonCard {
public:
	using DungeonCard::DungeonCard;

private:
	void showCard() override
	{
		// The picture comes from this chapter's entranceTheme, so showScene, which reads another
		// table, isn't used.
		Value row = activityChallengeRead::getChapterCfg(card_.chapterID);
		child<Sprite>("imgScene")->setSpriteFrame(resourceRead::getIcon(row["entranceTheme"].toWhole()), false);
	}
	void enter() override // cards are made anew when events change, also while its story is told
	{
		// The second argument is the controller and not this card, which may be replaced before
		// the story ends.
		ctrl<ActivityChallengeCtrl>().enter(card_, ctrl<ActivityChallengeCtrl>());
	}
};

// --- the titan

class DungeonTitanItem : public DungeonCard {
public:
	using DungeonCard::DungeonCard;

private:
	// The node carries two views: MythTitanEntranceNode draws it, this one handles the tap and the
	// time.
	void showCard() override { node.as<MythTitanEntranceNode>()->update(); }
	Value timeText() const override
	{
		// Relies on the order of the states: all after OPEN end here, so eventTimeText gets only
		// the earlier ones.
		if (card_.stageCurrent > ChallengeState::OPEN) // he has gone; places are still counted
			return i18nt("offers_over");
		return eventTimeText(card_.stageCurrent, card_.endTime, 723133);
	}
	void enter() override { ctrl<MythTitanCtrl>().openEvent(); }
};

template <class Card> Ref<Node> makeCard(const std::string &layout)
{
	// A missing layout is reported once for each name and gives an empty Ref, which
	// makeDungeonCard passes on; its callers must expect that.
	if (layouts().path(layout).empty()) {
		engine::reportOnce("card " + layout, "an event's card has no layout \"" + layout + "\"");
		return {};
	}
	Ref<Node> node = loadLayout(layout);
	// Attaches the card's view to the node; its constructor wires the button, so the layout must
	// be loaded before.
	node->as<Card>();
	return node;
}

} // namespace

Ref<Node> makeDungeonCard(const DungeonEntry &entry)
{
	Ref<Node> node;
	// The type decides first; the recruits' activity is recognised by its ID only among the
	// remaining types, and what is left is a normal dungeon.
	if (entry.itemType == ActivityDungeonsDef::itemType::Challenge)
		node = makeCard<DungeonChallengeItem>(activityChallengeRead::getChallengeItemNode(entry.card.chapterID));
	else if (entry.itemType == ActivityDungeonsDef::itemType::Season)
		node = makeCard<DungeonSeasonItem>(activitySeasonRead::getPrefabName(entry.card.activityID));
	else if (entry.itemType == ActivityDungeonsDef::itemType::Titan)
		node = makeCard<DungeonTitanItem>("MythTitanEntranceNode");
	else if (entry.card.activityID == ActivityChapterCtrl::recruitUp)
		node = makeCard<DumgeonRecruitUpItem>("DumgeonRecruitUpItem");
	else
		node = makeCard<DungeonNormalItem>("DungeonNormalItem");
	if (node)
		dungeonCardOf(*node)->updateData(entry.card);
	return node;
}

DungeonCard *dungeonCardOf(Node &node)
{
	// Asks for the base class, so it finds whichever subclass makeCard has attached.
	return node.has<DungeonCard>();
}

} // namespace game
