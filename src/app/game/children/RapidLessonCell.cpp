/*
 * Shows one child's result in two stages. init puts up the talent gains at once but leaves level
 * and bar at their old state; runAnimation then carries these to the new state, so it needs init
 * first. The bar's animation runs under a name made from the child's ID, by which the destructor
 * finds it.
 */
#include "app/game/children/RapidLessonCell.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/children/childLooks.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

namespace game {

RapidLessonCell::~RapidLessonCell()
{
	// The animation's callbacks hold this, so it must not outlive the cell.
	UIUtil::stopBarChangeAction(task());
}

void RapidLessonCell::init(const Record &record)
{
	record_ = record;
	const Child &child = record.child, &old = record.oldChild;
	children::showHead(*this, child);
	View::child<Label>("labName")->setString(child.name);
	View::child("nodeMiracle")->setVisible(record.isMiracle);
	View::child("iconState")->setVisible(ChildCtrl::getChildState(child) == ChildCtrl::childState::useTroops);
	constexpr const char *gains[] = {"labPhysique", "labWisdom", "labCommand"};
	for (size_t i = 0; i < 3; i++)
		setLocalString(View::child<Label>(gains[i]), i18nt(220003, {{"value", child.talent[i] - old.talent[i]}}));
	showLevel(old.level);
	// Where the level needs no experience the bar is full, which also avoids dividing by zero; 50
	// of 200 gives 25.
	int64_t need = ChildCtrl::getExpNeed(old);
	View::child<ProgressBar>("progressExp")->setPercent(need ? 100.0 * double(old.exp) / double(need) : 100);
}

void RapidLessonCell::showLevel(int level)
{
	setLocalString(child<Label>("labLevel"), i18nt(381043, {{"num", level}}));
}

void RapidLessonCell::runAnimation()
{
	// Only the scale is animated here; whether the badge and the icon are seen at all was settled
	// in init.
	child("nodeMiracle")->setScale(0);
	child("nodeMiracle")->run(scaleTo(0.3, 1));
	child("iconState")->setScale(0); // it comes with the last level
	UIUtil::playBarChangeAction(
		{.bar = child<ProgressBar>("progressExp"),
		 .startLevel = record_.oldChild.level,
		 .startValue = double(record_.oldChild.exp),
		 .toLevel = record_.child.level,
		 .toValue = double(record_.child.exp),
		 .levelValue = [](int level) { return double(ChildCtrl::getExpNeed(level)); },
		 .maxLevel = ChildCtrl::getMaxLevel(),
		 .maxTime = 1.0 / 3},
		[this, shown = record_.oldChild.level](double, double, int level) mutable {
			// Plays the effect once, on first leaving the old level: from 3 to 5 it comes with 4,
			// and at 5 shown is already 4.
			showLevel(level);
			if (std::exchange(shown, level) == record_.oldChild.level && level > record_.oldChild.level)
				ZadaDPlayCreatorAnim(
					*this,
					{.layout = "effect_ui_child_rapidCultivation", .addToObj = child("nodeLearntAni"), .isAutoRemove = true});
		},
		[this] { child("iconState")->run(scaleTo(0.2, 1)); }, task());
}

} // namespace game
