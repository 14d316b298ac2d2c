#pragma once

#include "app/common/tabMachine/Flow.h"

// How heroes and partners tell their stories: parts of a sequence, as those of commonView/reward/gameUtil.h.
//
//	gUIContext->call("story", gameUtil::tabStoryAni(Value::table({{"roleID", heroID}, {"roleType", int(PlotRoleTypeEnum::HERO)},
//																  {"plotOrder", 1}, {"plotID", id}})));
namespace game::gameUtil {

// Its title, the story, and its reward if isGet. {roleID, roleType, plotOrder, plotID, sex of a partner, pattern, isGet}
Tab tabStoryAni(const Value &request);
Tab tabStoryBeginAni(const Value &request); // the title alone: {plotID, sex}
Tab tabStoryOverAni(const Value &request);  // the end, with what it has brought: {plotID}
Tab tabRequestPlotReward(const Value &request);
Tab tabHeroStoryListAni(const Value &request); // each hero of heroShowList [{heroID}] appears and tells the first story
Tab tabCharacterPlot(const Value &plot, int sex, const Value &pattern = {}); // a row of characterPlotRead: the story alone

} // namespace game::gameUtil
