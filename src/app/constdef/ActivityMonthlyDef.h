/*
 * Ties the id of each themed month to a task type and the names of its views, so that a screen can
 * be chosen by the id.
 */
#pragma once

#include "engine/base/Enum.h"

// The themed monthly events.
namespace game::ActivityMonthlyDef {

// The rest count on from the first: WEREWOLF is 920100501, MALEFICENT 920100504. One put in
// between would shift those after it.
ENUM(TypeID, VAMPIRE = 920100500, WEREWOLF, WITCHER, ALICE, MALEFICENT);
ENUM(ActivityStage, NOTICE = 1, BEGIN, SETTLE, END);

struct Theme {
	int TaskType = 0;
	const char *tipViewName = "", *mainViewName = "", *entranceName = "", *sevendayViewName = "";
};
// Task types run from 1 to 5 in the order of the ids. WITCHER alone has its own seven-day view;
// the others share one.
inline constexpr auto themes = lookup<int, Theme>({
	{TypeID::VAMPIRE,
	 {1, "MonthlyVampireTipView", "MonthlyVampireMainView", "MonthlyVampireEntranceNode", "ActivitySevendaysView"}},
	{TypeID::WEREWOLF,
	 {2, "MonthlyWerewolfTipView", "MonthlyWerewolfMainView", "MonthlyWerewolfEntranceNode", "ActivitySevendaysView"}},
	{TypeID::WITCHER,
	 {3, "MonthlyWitcherTipView", "MonthlyWitcherMainView", "MonthlyWitcherEntranceNode", "MonthlyWitcherSevendaysView"}},
	{TypeID::ALICE, {4, "MonthlyAliceTipView", "MonthlyAliceMainView", "MonthlyAliceEntranceNode", "ActivitySevendaysView"}},
	{TypeID::MALEFICENT,
	 {5, "MonthlyMaleficentTipView", "MonthlyMaleficentMainView", "MonthlyMaleficentEntranceNode", "ActivitySevendaysView"}},
});

} // namespace game::ActivityMonthlyDef

namespace game {

// Whether an activity of that kind belongs to a themed month; an absent kind doesn't.
bool gIsTopicMonthActivity(std::optional<int> activityType);

} // namespace game
