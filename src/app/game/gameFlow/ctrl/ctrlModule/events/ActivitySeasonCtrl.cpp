/*
 * Answers questions about seasons from the activities its base class holds, and tells the screens
 * when one changes. Incoming activities pass isMine first, then onActivityChange sends the
 * messages. The navigate flag is not kept in a member but in the player's settings, under a key
 * built from the season's ID and start stamp.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivitySeasonCtrl.h"

#include "app/common/helpers/settings.h"
#include "app/common/read/activityMonthlyRead.h"
#include "app/common/read/activityRead.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/ActivitySeasonDef.h"
#include "server/ActivityEnum.h"

namespace game {

const Controller<ActivitySeasonCtrl> activitySeasonCtrlEntry{"ActivitySeasonCtrl", Stage::EARLY};

bool ActivitySeasonCtrl::isMine(const Activity &activity) const
{
	return activity.activityType == ActivityTypeEnum::TOPIC_SEASON;
}

void ActivitySeasonCtrl::onActivityChange(const Activity &activity, std::string_view syncType)
{
	// A season that enters its notice stage may have a popup to show, so the main screen is asked
	// to check before the general sync goes out.
	if (syncType == gSyncType::STAGE_CHANGE && activity.isOpen(ActivitySeasonDef::ActivityStage::NOTICE))
		send("MESSAGE_MAIN_POPUP_CHECK");
	send("MESSAGE_ACTIVITY_SEASON_SYNC", {{"activityID", activity.id}});
}

bool ActivitySeasonCtrl::isAcitivtyLogicEnd(int activityID, int activityType, int logicType) const
{
	Activity activity = getActivity(activityID);
	// An ended season counts as over for every logicType; before that the template row for its
	// current stage decides.
	return activity.isEnd() || activityTemplateRead::isLogicEnd(activityType, activity.getStageCurrent(), logicType);
}

std::string ActivitySeasonCtrl::getEntranceNode(int activityID) const
{
	return activitySeasonRead::getSeasonEntranceName(activityID);
}

static std::string navigateSetting(const Activity &season)
{
	// Season 12 with first timestamp 1700000000 gives "...activityID12Round1700000000-bool", so a
	// rerun under the same ID but another start has a fresh flag.
	return "Game:ActivitySeasonCtrl:IsNavigateOpen_activityID" + std::to_string(season.id) + "Round" +
		   std::to_string(season.getTimestamp(1).value_or(0)) + "-bool";
}

void ActivitySeasonCtrl::setIsNavigateOpen(int activityID)
{
	// Without a first timestamp nothing is written, since the key would end in Round0 and be
	// shared by such rounds.
	if (Activity season = getActivity(activityID); season.getTimestamp(1))
		ZadaDConfigSet(navigateSetting(season), true, {.byUID = true});
}

bool ActivitySeasonCtrl::getIsNavigateOpen(int activityID) const
{
	Activity season = getActivity(activityID);
	return season.getTimestamp(1) && ZadaDConfigGet(navigateSetting(season), {.byUID = true}).toBool();
}

} // namespace game
