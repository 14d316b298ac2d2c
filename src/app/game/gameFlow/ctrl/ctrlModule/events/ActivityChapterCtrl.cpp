/*
 * Joins two sources: the inherited activityList, which knows each event's stage and times, and
 * progress_, which the server pushes to say which chapter belongs to which event and round and how
 * many of its stages are won. Most lookups start from a chapter's progress entry and go on to its
 * event or to the configured stage list, where a stage's position is compared with the number won.
 * Progress from another round than the event's current one doesn't make a chapter count as on.
 * Which events have been looked at is kept apart from this, in the player's settings.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/read/activityRead.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "server/ActivityEnum.h"

#include <algorithm>
#include <tuple>

namespace game {

const Controller<ActivityChapterCtrl> activityChapterCtrlEntry{"ActivityChapterCtrl", Stage::EARLY};

using ChapterStage = gActivityChapterStage;

// Gives 0 when the battle may start, else an error code. The event is asked first because
// isNextSection looks at progress alone and would still accept a stage whose event has moved on to
// another round.
static int refusalOf(const Value &chapterData)
{
	auto &events = ctrl<ActivityChapterCtrl>();
	int chapterID = chapterData["chapterID"].toInt();
	if (!events.getActivityChapterByID(chapterID))
		return 450010;
	return events.isNextSection(chapterID, chapterData["sectionID"].toInt()) ? 0 : 131002;
}
// The hooks fetch the controller when they are called, so building this constant at start-up
// doesn't need it yet.
const ChapterKind kind{
	{.chapterType = ChapterDef::ChapterType::ACTIVITY,
	 .isFinishChapter = [](int chapterID) { return ctrl<ActivityChapterCtrl>().isFinishChapter(chapterID); },
	 .isFinishSection = [](int chapterID,
						   int sectionID) { return ctrl<ActivityChapterCtrl>().isFinishSection(chapterID, sectionID); },
	 .getRefusal = refusalOf}};

constexpr const char *lookedAt = "Game:ActivityChapterCtrl:lookedAt-table"; // {event: its round}

bool ActivityChapterCtrl::isSeason(int activityType)
{
	return activityType == ActivityTypeEnum::SEASON_BATTLE || activityType == ActivityTypeEnum::TOPIC_SEASON;
}

// Seasons are taken in as well; getActivityChapterList leaves them out again and
// getActivitySeasonList picks them.
bool ActivityChapterCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::CHAPTER || activity.activityType == ActivityTypeEnum::RECRUIT_UP ||
		   isSeason(activity.activityType);
}

void ActivityChapterCtrl::onMessageRegister()
{
	ActivityBaseCtrl::onMessageRegister();
	// The pushed list replaces the old one whole: a chapter that is missing from it has no
	// progress any more. The message goes out afterwards, so listeners read the new state.
	push("activityChapterSync", [this](const Value &content) {
		progress_ = engine::fromRecord<std::vector<Progress>>(content["chapters"]);
		send("MESSAGE_ACTIVITY_CHAPTER_INIT");
	});
}

void ActivityChapterCtrl::resetData(bool backToLogin)
{
	ActivityBaseCtrl::resetData(backToLogin);
	// Cleared whatever backToLogin says; until the next push every chapter counts as unknown.
	progress_.clear();
}

void ActivityChapterCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	send("MESSAGE_ACTIVITY_CHAPTER_SYNC");
}
void ActivityChapterCtrl::onActivityChange(const Activity &, std::string_view)
{
	send("MESSAGE_ACTIVITY_CHAPTER_SYNC");
}

// --- events

// The recruits' event isn't announced, so its stages are one ahead.
static int stageOf(const Activity &activity)
{
	return activity.activityType == ActivityTypeEnum::RECRUIT_UP ? activity.stageCurrent + 1 : activity.stageCurrent;
}

std::optional<ActivityChapterCtrl::Card> ActivityChapterCtrl::cardOf(const Activity &activity) const
{
	// The round must match too, or stages won in an earlier run would show up on the new one's
	// card. If an event has several chapters, the first entry gives the card.
	for (const Progress &one : progress_)
		if (one.activityID == activity.id && one.round == activity.round && !activity.isEnd())
			return Card{.activityID = activity.id,
						.chapterID = one.chapterID,
						.stageCurrent = stageOf(activity),
						.endTime = activity.getNextTimestamp(),
						.sectionCount = int(activityChapterRead::getSections(one.chapterID).size()),
						.sectionIndex = one.passed};
	return {};
}

std::vector<ActivityChapterCtrl::Card> ActivityChapterCtrl::getActivityChapterList() const
{
	std::vector<Card> cards;
	for (auto &[id, activity] : activityList)
		if (auto card = cardOf(activity); card && !isSeason(activity.activityType) && card->stageCurrent < ChapterStage::FINISH)
			cards.push_back(*card);
	// Stage is compared with a and b swapped, so higher stages come first; then the earlier end,
	// then the lower ID, which keeps the order fixed. Stages 2, 1, 2 ending at 500, 100, 300 come
	// out as 2/300, 2/500, 1/100.
	std::sort(cards.begin(), cards.end(), [](const Card &a, const Card &b) {
		return std::tuple(b.stageCurrent, a.endTime, a.activityID) < std::tuple(a.stageCurrent, b.endTime, b.activityID);
	});
	return cards;
}

std::vector<ActivityChapterCtrl::Card> ActivityChapterCtrl::getActivitySeasonList() const
{
	std::vector<Card> cards;
	// Built from the event alone, so a season has a card before any progress has come. Its chapter
	// is that of level 1, and the stage counts stay 0.
	for (auto &[id, activity] : activityList)
		if (isSeason(activity.activityType) && !activity.isEnd())
			cards.push_back({.activityID = id,
							 .chapterID = getActivityChapterID(id, 1),
							 .stageCurrent = activity.stageCurrent,
							 .endTime = activity.getNextTimestamp()});
	return cards;
}

std::optional<ActivityChapterCtrl::Card> ActivityChapterCtrl::getActivityChapterData(int activityID) const
{
	return cardOf(getActivity(activityID));
}

// The pointer leads into progress_ and is good only until the next push or reset; use it at once
// and don't keep it. Null means that the server hasn't named this chapter.
const ActivityChapterCtrl::Progress *ActivityChapterCtrl::progress(int chapterID) const
{
	for (const Progress &one : progress_)
		if (one.chapterID == chapterID)
			return &one;
	return nullptr;
}

Activity ActivityChapterCtrl::getActivityChapterByID(int chapterID) const
{
	const Progress *one = progress(chapterID);
	Activity activity = one ? getActivity(one->activityID) : Activity();
	// An empty activity stops the test before one is read, which matters because one is null for
	// an unknown chapter.
	return activity && activity.round == one->round ? activity : Activity();
}

bool ActivityChapterCtrl::isOpen(const Activity &activity) const
{
	return !activity.isEnd() && stageOf(activity) == ChapterStage::OPEN;
}

int ActivityChapterCtrl::getActivityChapterID(int activityID, int level) const
{
	// Levels count from 1, the list from 0: with chapters {701, 702, 703}, level 2 gives 702,
	// while levels 0 and 4 give 0.
	auto chapters = activitySeasonRead::getChapters(activityID);
	return level >= 1 && level <= int(chapters.size()) ? chapters[size_t(level) - 1] : 0;
}

int ActivityChapterCtrl::getRecentlyOpenChapterID() const
{
	int64_t latest = 0;
	int chapterID = 0;
	// The start is looked up with the event's own stageCurrent, not the card's, which is one ahead
	// for the recruits' event. A missing start reads as 0 and can't win against latest; of equal
	// starts the first in the list stays.
	for (const Card &card : getActivityChapterList())
		if (int64_t begin = getActivity(card.activityID).getTimestamp(getActivity(card.activityID).stageCurrent).value_or(0);
			card.stageCurrent == ChapterStage::OPEN && begin > latest)
			latest = begin, chapterID = card.chapterID;
	return chapterID;
}

int ActivityChapterCtrl::getOpenChapterWith(int64_t thingID) const
{
	// Counts every stage that isn't won yet, locked ones included. Chapters are tried in card
	// order, so of two open ones that bring the thing, the one that ends sooner is returned.
	for (const Card &card : getActivityChapterList())
		for (const Section &section : getActivitySectionList(card.chapterID))
			if (card.stageCurrent == ChapterStage::OPEN && section.index > card.sectionIndex &&
				std::ranges::count(activitySectionRead::getRewardShow(section.sectionID), thingID, &ItemInfo::id) > 0)
				return card.chapterID;
	return 0;
}

// --- stages

int ActivityChapterCtrl::getPassedSectionIndex(int chapterID) const
{
	// 0 means either no progress entry or nothing won yet. Callers that must tell these apart ask
	// progress() as well.
	const Progress *one = progress(chapterID);
	return one ? one->passed : 0;
}

std::vector<ActivityChapterCtrl::Section> ActivityChapterCtrl::getActivitySectionList(int chapterID) const
{
	std::vector<Section> sections;
	if (!progress(chapterID))
		return sections;
	// The position in the configured list is the stage's index. With 2 stages won, indexes 1 to 3
	// are unlocked and 4 isn't.
	for (int sectionID : activityChapterRead::getSections(chapterID)) {
		int index = int(sections.size()) + 1;
		sections.push_back({sectionID, chapterID, index, index <= getPassedSectionIndex(chapterID) + 1});
	}
	return sections;
}

bool ActivityChapterCtrl::isNextSection(int chapterID, int sectionID) const
{
	// Without the test for progress, an unknown chapter would count as 0 won and its first stage
	// would pass as the next one.
	return progress(chapterID) &&
		   activityChapterRead::getSectionIDByIndex(chapterID, getPassedSectionIndex(chapterID) + 1) == sectionID;
}

bool ActivityChapterCtrl::isFinishSection(int chapterID, int sectionID) const
{
	// A stage that isn't in this chapter's list is not finished, nor is any stage of a chapter
	// without progress.
	for (const Section &section : getActivitySectionList(chapterID))
		if (section.sectionID == sectionID)
			return section.index <= getPassedSectionIndex(chapterID);
	return false;
}

bool ActivityChapterCtrl::isFinishChapter(int chapterID) const
{
	// The test for progress keeps an unknown chapter with no configured stages from passing as
	// finished by 0 >= 0.
	return progress(chapterID) && getPassedSectionIndex(chapterID) >= int(activityChapterRead::getSections(chapterID).size());
}

bool ActivityChapterCtrl::isFinishActivityChapters(int activityID) const
{
	auto isOfIt = [&](const Progress &one) { return one.activityID == activityID; };
	// any_of is needed because all_of also holds when no entry belongs to the event. Entries of
	// other events are let through, so an unfinished chapter elsewhere doesn't count against this
	// one.
	return std::any_of(progress_.begin(), progress_.end(), isOfIt) &&
		   std::all_of(progress_.begin(), progress_.end(),
					   [&](const Progress &one) { return !isOfIt(one) || isFinishChapter(one.chapterID); });
}

std::vector<int> ActivityChapterCtrl::getChapterHeroUnable(int chapterID) const
{
	return engine::fromRecord<std::vector<int>>(activityChapterRead::getCfg(chapterID)["heroUnable"]);
}

bool ActivityChapterCtrl::getHasChapterData(int chapterID) const
{
	return progress(chapterID);
}

// --- what is new

bool ActivityChapterCtrl::getIsActivityUnCheck(int activityID) const
{
	Activity activity = getActivity(activityID);
	// The round is stored rather than a flag, so a new round makes the event new again without
	// anything being cleared. Looked at in round 3, it is unchecked once round 4 runs.
	return activity && ZadaDConfigGet(lookedAt, {.byUID = true})[std::to_string(activityID)].toInt() != activity.round;
}

void ActivityChapterCtrl::setIsActivityUnCheck(int activityID, bool isUnCheck)
{
	// Nothing is written or sent when the state is already as wanted.
	if (getIsActivityUnCheck(activityID) == isUnCheck)
		return;
	Value looked = ZadaDConfigGet(lookedAt, {.byUID = true}).clone();
	looked.set(std::to_string(activityID), isUnCheck ? 0 : getActivity(activityID).round);
	ZadaDConfigSet(lookedAt, looked, {.byUID = true});
	send("MESSAGE_SERVER_ACTIVITY_CHECK_UPDATE");
}

void ActivityChapterCtrl::resetIsActivityUnCheckList()
{
	Value looked = Value::table();
	// Keeps just the entries whose event getActivity still finds. It must run after the events
	// have arrived: with none held, every entry would be dropped and events already looked at
	// would count as new.
	for (auto [id, round] : ZadaDConfigGet(lookedAt, {.byUID = true}).entries())
		if (getActivity(id.toInt()))
			looked.set(id, round);
	ZadaDConfigSet(lookedAt, looked, {.byUID = true});
}

} // namespace game
