/*
 * Counts the opened dungeons and seasons that still wait for a first visit. One hint goes through
 * both lists of cards and names the messages after which its count may differ; the other has no
 * count of its own and sums up the first.
 */
#include "app/constdef/ActivityDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"

namespace game {

namespace {

const std::vector<const char *> changes{"MESSAGE_ACTIVITY_CHAPTER_SYNC", "MESSAGE_ACTIVITY_CHAPTER_INIT",
										"MESSAGE_SERVER_ACTIVITY_CHECK_UPDATE"};

bool isNew(const ActivityChapterCtrl::Card &card)
{
	return card.stageCurrent == gActivityChapterStage::OPEN && ctrl<ActivityChapterCtrl>().getIsActivityUnCheck(card.activityID);
}

// A dungeon or season has opened, and the player hasn't been there.
const Hint chapter{gHintType::ACTIVITY_CHAPTER,
				   [](const Value &chapterID) {
					   auto &events = ctrl<ActivityChapterCtrl>();
					   int count = 0;
					   // A null chapterID lets every card through to isNew(), another value just
					   // the cards of that chapter.
					   for (auto &list : {events.getActivitySeasonList(), events.getActivityChapterList()})
						   for (const auto &card : list)
							   count += (!chapterID || chapterID == card.chapterID) && isNew(card);
					   return count;
				   },
				   changes};
const HintSum all{gHintType::ACTIVITY_INSTANCE, [] { return std::vector<int>{gHintType::ACTIVITY_CHAPTER}; }};

} // namespace

} // namespace game
