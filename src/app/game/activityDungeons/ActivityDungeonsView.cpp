#include "app/game/activityDungeons/ActivityDungeonsView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/events/EventSectionList.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/mainBars/showPage.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<ActivityDungeonsView> activityDungeonsViewScreen{"ActivityDungeonsView"};

using ActivityDungeonsDef::itemType;

namespace {

// A place in the list; its card is made anew for each event.
class ActivityDungeonsItem : public View {
public:
	using Record = DungeonEntry;
	using View::View;
	void init(const DungeonEntry &entry, int)
	{
		if (card_ && entry == entry_)
			return;
		entry_ = entry;
		Ref<Node> place = child("nodeItemParent");
		place->removeAllChildren();
		card_ = makeDungeonCard(entry);
		if (!card_)
			return;
		card_->setAnchorPoint({0.5, 0.5});
		card_->setPosition(0, 0);
		place->addChild(card_);
	}
	void setScroll(const Ref<ScrollView> &list)
	{
		if (card_)
			dungeonCardOf(*card_)->setScroll(list);
	}
	void showNewAni()
	{
		if (card_)
			dungeonCardOf(*card_)->showNewAni();
	}
	// From the record it has, or a dungeon's anew from the controller; one that is over keeps its look until the list is built
	// again.
	void refresh(bool isNormalOnly)
	{
		if (isNormalOnly && entry_.itemType != itemType::Normal)
			return;
		if (isNormalOnly)
			if (auto card = ctrl<ActivityChapterCtrl>().getActivityChapterData(entry_.card.activityID))
				entry_.card = *card;
		if (card_)
			dungeonCardOf(*card_)->updateData(entry_.card);
	}

private:
	DungeonEntry entry_;
	Ref<Node> card_;
};

std::vector<DungeonEntry> allEvents()
{
	std::vector<DungeonEntry> all;
	if (Activity titan = ctrl<MythTitanCtrl>().getTitanActivity();
		!titan.isEnd() && ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::MYTH_TITAN))
		all.push_back({itemType::Titan,
					   {.chapterID = titan.chapterID, .stageCurrent = titan.stageCurrent, .endTime = titan.getNextTimestamp()}});
	for (const ActivityCard &card : ctrl<ActivityChallengeCtrl>().getActivityList())
		all.push_back({itemType::Challenge, card});
	for (const ActivityCard &card : ctrl<ActivityChapterCtrl>().getActivitySeasonList())
		all.push_back({itemType::Season, card});
	for (const ActivityCard &card : ctrl<ActivityChapterCtrl>().getActivityChapterList())
		all.push_back({itemType::Normal, card});
	return all;
}

} // namespace

ActivityDungeonsView::ActivityDungeonsView(Node &layout) : topBarPanel(layout)
{
	constexpr int guide = 101300034; // she knows all ways down
	setBlurBGActionEnable(false);
	setTopBarStyle(3, i18nt(100076));
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::CRYSTAL});
	child<Button>("btnActivityCycle")->setClickCallback([] { gUIMgr->show("ActivityNoticeView"); });
	child<Button>("btnMap")->setClickCallback([] { gUIMgr->show("ActivityChapterView"); });
	auto figure = gameUnitViewsUtils::createAvatarPalaceView(guide);
	figure->getNode()->setScale(-0.7, 0.7);
	child("nodeAvatar")->addChild(figure->getNode());
}

void ActivityDungeonsView::onMessageListener()
{
	for (const char *changed :
		 {"MESSAGE_ACTIVITY_CHAPTER_SYNC", "MESSAGE_ACTIVITY_CHALLENGE_SYNC", "MESSAGE_ACTIVITY_MYTH_BOSS_SYNC"})
		listen(changed, [this] { updateList(); });
	listen("MESSAGE_PVE_STAMTAIN_SYNC", [this] { refreshCards(false); });
	listen("MESSAGE_ACTIVITY_CHAPTER_INIT", [this] { refreshCards(true); });
}

void ActivityDungeonsView::onInit(const Args &args)
{
	updateList();
	for (const Ref<Node> &cell : child<ScrollView>("scrollView")->as<commonAutoScrollList>()->getChildrenByUse())
		cell->as<ActivityDungeonsItem>()->showNewAni();
	node.after(0, [args] { // what it opens stands above it only when it stands itself
		goTo(args);
		showChallengeResult();
	});
}

void ActivityDungeonsView::showChallengeResult()
{
	Value places = ctrl<ActivityChallengeCtrl>().getResult();
	if (!places.empty())
		gUIMgr->showBox("ActivityChallengeRewardShowView", places);
}

void ActivityDungeonsView::goTo(Args args)
{
	if (args.thingID) {
		args.chapterID = ctrl<ActivityChapterCtrl>().getOpenChapterWith(args.thingID);
		if (!args.chapterID)
			gUIMgr->show("ActivityNoticeView");
	}
	if (args.chapterID)
		showSection(args.chapterID);
	if (args.enterTroopSelectView)
		startChallenge(args.chapterID, args.sectionID);
}

void ActivityDungeonsView::updateList()
{
	std::vector<DungeonEntry> events = allEvents();
	auto list = child<ScrollView>("scrollView");
	list->setVisible(!events.empty());
	child("nodeNoActivity")->setVisible(events.empty());
	if (events.empty())
		return;
	FillCell<ActivityDungeonsItem> fill = [list](ActivityDungeonsItem &cell, const DungeonEntry &, int) { cell.setScroll(list); };
	list->as<commonAutoScrollList>()->updateScrollView(cellsOf<ActivityDungeonsItem>(child("nodeItem"), events, fill),
													   {.paddingTop = 10,
														.appearType = commonAutoScrollList::AppearAniType::FadeAppear,
														.moveTime = 0.2,
														.appearDelayTime = 0.03,
														.appearShiftScale = 0.4});
}

void ActivityDungeonsView::refreshCards(bool isNormalOnly)
{
	for (const Ref<Node> &cell : child<ScrollView>("scrollView")->as<commonAutoScrollList>()->getChildrenByUse())
		cell->as<ActivityDungeonsItem>()->refresh(isNormalOnly);
}

// Whoever has seen the list knows which dungeons have opened.
void ActivityDungeonsView::onDestroy(bool cleanup, bool byExit)
{
	topBarPanel::onDestroy(cleanup, byExit);
	auto &events = ctrl<ActivityChapterCtrl>();
	for (auto &list : {events.getActivitySeasonList(), events.getActivityChapterList()})
		for (const ActivityCard &card : list)
			if (card.stageCurrent == gActivityChapterStage::OPEN)
				events.setIsActivityUnCheck(card.activityID, false);
}

// --- ways in from elsewhere

static const char *sectionScreen(const Activity &event)
{
	return ActivityChapterCtrl::isSeason(event.activityType) ? "ActivitySeasonSectionView"
		   : event.id == ActivityChapterCtrl::recruitUp      ? "RecriuitUpSectionView"
															 : "ActivitySectionList";
}

void ActivityDungeonsView::showSection(int chapterID)
{
	auto &events = ctrl<ActivityChapterCtrl>();
	Activity event = events.getActivityChapterByID(chapterID);
	if (!event || !events.isOpen(event)) // a battle may have outlasted it
		return;
	UIMgrAux::showPage(sectionScreen(event), Value::table({{"activityID", event.id}})); // it may be open below
}

void ActivityDungeonsView::startChallenge(int chapterID, int sectionID)
{
	Activity event = ctrl<ActivityChapterCtrl>().getActivityChapterByID(chapterID);
	if (!event)
		return;
	auto open = gUIMgr->getByName(sectionScreen(event));
	if (auto stages = dynamic_cast<EventSectionScreen *>(open.get()))
		stages->startChallenge(chapterID, sectionID);
}

} // namespace game
