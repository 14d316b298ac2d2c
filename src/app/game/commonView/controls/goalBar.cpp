/*
 * Fills a progress bar by the share of a goal that is reached and writes the text on it.
 */
#include "app/game/commonView/controls/goalBar.h"

#include "app/common/localized/LocalizedLabel.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

#include <algorithm>

namespace game {

void showGoal(Node &bar, const Goal &goal)
{
	// 7 of 10 fills 70 percent and 12 of 10 stays at 100; a goal of 0 or less counts as full and
	// is not divided by.
	double share = goal.goal > 0 ? double(goal.reached) / double(goal.goal) : 1;
	View::childOf<ProgressBar>(bar, "LoadingBar_progress")->setPercent(100 * std::clamp(share, 0.0, 1.0));
	setLocalString(View::childOf<Label>(bar, "Text_progress"), goal.text);
}

} // namespace game
