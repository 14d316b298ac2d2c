/*
 * Follows the CHALLENGE events and keeps the player's progress in one chapter at a time.
 * requestActivityChallengeSectionInfo loads that chapter; its answer fills the sections, records
 * and rewarded levels, and chapterID_ names the chapter they belong to. Questions about a level
 * join the configured list of sections with this progress. Final places come by a push, are shown
 * when there is room and are kept until setResultSeen. Rankings aren't kept but handed straight to
 * listeners.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChallengeCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/gameFlow/GameGuide.h"
#include "server/ActivityEnum.h"

#include <algorithm>

namespace game {

const Controller<ActivityChallengeCtrl> activityChallengeCtrlEntry{"ActivityChallengeCtrl", Stage::EARLY};

bool ActivityChallengeCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::CHALLENGE;
}

void ActivityChallengeCtrl::onMessageRegister()
{
	// Without this call activityList would stay empty and neither hook would run.
	ActivityBaseCtrl::onMessageRegister();
	push("challengeSectionChange", [this](const Value &content) {
		takeSection(content["section"]);
		send("MESSAGE_CHALLENGE_UPDATE_SECTIONINFO");
	});
	push("challengeResultSync", [this](const Value &content) {
		// Stored before anything is shown, since the condition given to showWhenIdle reads result_
		// again whenever it is called. A result that has been seen or reset by then no longer
		// counts.
		result_ = content["places"];
		send("MESSAGE_ACTIVITY_CHALLENGE_INIT");
		if (!result_.empty())
			showWhenIdle(*this, "ActivityChallengeRewardShowView", result_, [this] { return !result_.empty(); });
	});
}

void ActivityChallengeCtrl::resetData(bool backToLogin)
{
	// The base clears activityList; the rest is this class's own.
	ActivityBaseCtrl::resetData(backToLogin);
	chapterID_ = 0;
	sections_.clear();
	records_.clear();
	rewardedLevels_.clear();
	players_.clear();
	result_ = {};
}

void ActivityChallengeCtrl::onInitActivityInfo(const std::vector<Activity> &)
{
	send("MESSAGE_ACTIVITY_CHALLENGE_SYNC");
}

void ActivityChallengeCtrl::onActivityChange(const Activity &activity, std::string_view)
{
	// Only the mark is removed. The sections, records and rewarded levels stay in memory until the
	// next answer of challengeSectionInfo, or a reset, clears them.
	if (activity.isEnd() || activity.chapterID != chapterID_) // what is known is of another one
		chapterID_ = 0;
	send("MESSAGE_ACTIVITY_CHALLENGE_SYNC");
}

// --- the event

std::vector<ActivityChallengeCtrl::Card> ActivityChallengeCtrl::getActivityList() const
{
	// The endTime of a card is the end of the current stage, not of the event: with stages from
	// 100, 200 and 300, a card in stage 1 has 200. In the last stage it is endTimestamp.
	std::vector<Card> cards;
	for (auto &[id, activity] : activityList)
		if (!activity.isEnd())
			cards.push_back(
				{.chapterID = activity.chapterID, .stageCurrent = activity.stageCurrent, .endTime = activity.getNextTimestamp()});
	return cards;
}

Activity ActivityChallengeCtrl::getActivityChapterByID(int chapterID) const
{
	for (auto &[id, activity] : activityList)
		if (activity.chapterID == chapterID)
			return activity;
	return {};
}

void ActivityChallengeCtrl::enter(const Card &card, const Owner &from)
{
	// In PREPARE there is only a tip; neither plot nor view follows.
	if (card.stageCurrent == gActivityChallengeState::PREPARE)
		return ZadaDShowMsgTip(i18nt(781016));
	OwnedCall<> show{
		from, [chapter = Value::table({{"chapterID", card.chapterID}})] { gUIMgr->show("ActivityChallengeView", chapter); }};
	// The card is a snapshot, so the event is looked up again for its id and round. The round is
	// part of the key, so the plot can play anew when the same event returns: id 7 in round 2 ends
	// in "activityID7Round2-bool".
	Activity now = getActivityChapterByID(card.chapterID);
	std::string key = "Game:ActivityChallengeCtrl:IsShowedStartPlot_activityID" + std::to_string(now.id) + "Round" +
					  std::to_string(now.round) + "-bool";
	Value plot = plotRead::gender_getPlotID(activityChallengeRead::getPlotST(card.chapterID));
	// An event that has gone, a plot that can't be played or one already seen leads straight to
	// the view.
	if (!now || !gGameGuide->checkCanPlayPlot(plot) || ZadaDConfigGet(key, {.byUID = true}).toBool())
		return show();
	// The plot is marked as seen only if it reports a true value; otherwise it may play at the
	// next entry. The view opens either way.
	gGameGuide->startPlot(*this, plot, [show, key](const Value &told) {
		if (told)
			ZadaDConfigSet(key, true, {.byUID = true});
		show();
	});
}

// --- stages

void ActivityChallengeCtrl::takeSection(const Value &record)
{
	auto section = engine::fromRecord<Section>(record);
	// Replaces the whole entry, so a push must bring the full section.
	sections_[section.sectionID] = section;
}

void ActivityChallengeCtrl::requestActivityChallengeSectionInfo(int chapterID)
{
	request("challengeSectionInfo", Value::table({{"chapterID", chapterID}}), [this, chapterID](const Value &content) {
		// The old chapter's data is dropped only when the answer is here, so it can be read while
		// the request is under way. The mark and the data change together, before the message.
		chapterID_ = chapterID;
		sections_.clear();
		records_.clear();
		for (const Value &record : content["sections"].items())
			takeSection(record);
		for (const Value &record : content["records"].items())
			records_[record["sectionID"].toInt()] = record;
		rewardedLevels_ = engine::fromRecord<std::vector<int>>(content["rewardedLevels"]);
		send("MESSAGE_CHALLENGE_SECTION_INFO");
	});
}

std::vector<ActivityChallengeCtrl::Section> ActivityChallengeCtrl::getActivitySectionList(int chapterID, int level) const
{
	std::vector<Section> sections;
	// Configuration decides which sections there are and their order. One the server hasn't told
	// gets a default entry with its ID, so the list is complete even before any progress is
	// loaded.
	for (int sectionID : activityChallengeRead::getSections(chapterID, level)) {
		auto known = sections_.find(sectionID);
		Section &section = sections.emplace_back(known == sections_.end() ? Section{.sectionID = sectionID} : known->second);
		// The new entry is already in the list, so size() gives its position from 1. The reference
		// holds only until the next emplace_back.
		section.chapterID = chapterID, section.level = level, section.index = int(sections.size());
	}
	return sections;
}

int ActivityChallengeCtrl::getPassedSectionIndex(int chapterID, int level) const
{
	int passed = 0;
	// This counts the passed sections and doesn't look for the furthest one: pass counts of 2, 0
	// and 1 give 2.
	for (const Section &section : getActivitySectionList(chapterID, level))
		passed += section.passCount > 0;
	return passed;
}

bool ActivityChallengeCtrl::hasSectionPassed(int sectionID) const
{
	auto known = sections_.find(sectionID);
	// A section that hasn't been told counts as not passed.
	return known != sections_.end() && known->second.passCount > 0;
}

int64_t ActivityChallengeCtrl::getLevelScore(int chapterID, int level) const
{
	int64_t sum = 0;
	// Only the sections configured for this level are added up, not everything in sections_.
	for (const Section &section : getActivitySectionList(chapterID, level))
		sum += section.score;
	return sum;
}

// --- rewards and places

bool ActivityChallengeCtrl::isLevelRewarded(int level) const
{
	return std::find(rewardedLevels_.begin(), rewardedLevels_.end(), level) != rewardedLevels_.end();
}

bool ActivityChallengeCtrl::getPassedRewardAvailable(int chapterID, int level) const
{
	int count = int(activityChallengeRead::getSections(chapterID, level).size());
	// The cache must be of this chapter, or progress of another one would decide. Without count >
	// 0 a level with no sections would pass as complete, as 0 >= 0 holds. A level of 3 sections
	// needs all 3 passed.
	return hasCachedSectionInfo(chapterID) && !isLevelRewarded(level) && count > 0 &&
		   getPassedSectionIndex(chapterID, level) >= count;
}

void ActivityChallengeCtrl::requestChallengeLevelPassReward(int chapterID, int level)
{
	requestAlone("challengePassReward", Value::table({{"chapterID", chapterID}, {"level", level}}),
				 [this, level](const Value &content) {
					 // Entered only after the server's answer, and before the message, so
					 // getPassedRewardAvailable is already false for this level when listeners
					 // ask.
					 rewardedLevels_.push_back(level);
					 send("MESSAGE_CHALLENGE_LEVEL_PASSREWARD", {{"rewards", content["reward"]}});
				 });
}

void ActivityChallengeCtrl::requestChallengeRankingInfos(int level)
{
	request("challengeRankList", Value::table({{"level", level}}), [level](const Value &content) {
		// The level comes from the request, so a listener can tell which list has arrived.
		send("MESSAGE_RANK_CHALLENGE_LIST", {{"rankData", Value::table({{"level", level}, {"rankList", content["rankList"]}})}});
	});
}

void ActivityChallengeCtrl::requestSelfRankingInfo()
{
	request("challengeSelfRank", Value::table(),
			[](const Value &content) { send("MESSAGE_CHALLENGE_SELF_RANKINFO", {{"rankData", content}}); });
}

int ActivityChallengeCtrl::getActivityRangeGroupByChapterID(int chapterID) const
{
	return activityChallengeRead::getChapterCfg(chapterID)["rangeGroup"].toInt();
}

Value ActivityChallengeCtrl::getHighestData(int sectionID) const
{
	// Records come with the sections of the chapter loaded last; a section without one gives an
	// empty Value.
	auto found = records_.find(sectionID);
	return found == records_.end() ? Value() : found->second;
}

Value ActivityChallengeCtrl::getSectionHighestPlayer(int64_t uid) const
{
	auto found = players_.find(uid);
	return found == players_.end() ? Value() : found->second;
}

void ActivityChallengeCtrl::setResultSeen()
{
	// The exchange empties result_ before the check, so a second call sends nothing, and a view
	// still waiting to be shown finds its condition false.
	if (!std::exchange(result_, {}).empty())
		request("challengeResultSeen", Value::table());
}

} // namespace game
