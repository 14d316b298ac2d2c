#pragma once

#include "app/common/tabMachine/Tab.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"
#include "engine/widget/Widget.h"

#include <functional>
#include <optional>

// Bars that move to a new value, and the look of a press. They run under a name, by which a screen stops them; a stopped
// one shows the end at once. Callbacks end with the bar.
namespace game::UIUtil {

// --- to another percentage. Those of one key run side by side; the one without a key ends when any other begins.
struct BarIncrease {
	Ref<ProgressBar> bar;
	std::optional<double> startPercent = {}; // where it stands
	double toPercent = 0;
	std::optional<double> time = {}; // a second for all of the bar
	double speed = 1;
	std::function<void()> finishCallback = {};
};
using PercentUpdate = std::function<void(double percent)>; // each that is shown
inline constexpr const char *barIncreaseTask = "UIUtil.playBarIncreaseAction", *barChangeTask = "UIUtil.playBarChangeAction";
void playBarIncreaseAction(const BarIncrease &info, PercentUpdate update = {}, const std::string &key = barIncreaseTask);
void stopBarIncreaseAction(const std::string &key = barIncreaseTask);
Tab tabBarIncreaseAction(const BarIncrease &info, PercentUpdate update = {});

// --- up or down over several levels, for experience, favour, prosperity:
//
//	UIUtil::playBarChangeAction({.bar = bar, .startLevel = 1, .startValue = 50, .toLevel = 3, .toValue = 150,
//								 .levelValue = [](int level) { return read::needOf(level); }, .maxLevel = 10});
struct BarChange {
	Ref<ProgressBar> bar;
	int startLevel = 1;
	double startValue = 0; // within that level
	int toLevel = 1;
	double toValue = 0;
	std::function<double(int level)> levelValue; // what fills the bar at that level
	int maxLevel = 1;
	double minTime = 0, maxTime = 2; // of a level, which takes a second if it is passed whole
	bool isLevelBarFull = false;     // an empty bar above the lowest level is drawn full
	int minLevel = 1;
};
using LevelUpdate = std::function<void(double value, double full, int level)>;
void playBarChangeAction(const BarChange &info, LevelUpdate update = {}, std::function<void()> finished = {},
						 const std::string &key = barChangeTask);
void stopBarChangeAction(const std::string &key = barChangeTask);
Tab tabBarChangeAction(const BarChange &info, LevelUpdate update = {}, std::function<void()> finished = {});

// --- a label counts up to a number, which may be short: "1500K". ZadaDCreateScoreLabel rolls along a curve, and down as well.
struct LabelRoll {
	Ref<Label> labNode;
	double num = 0, numTo = 0, rollTime = 100; // seconds
	bool isIndentation = false;
	std::function<void(double num)> showNumFunc = {}; // instead of the label's text
	std::function<void()> finishFunc = {};
};
struct RolledNumber : View { // on such a label: the number that it shows, never short
	using View::View;
	double curRealNum = 0;
};
inline constexpr const char *labelAddTask = "UIUtil.playLabelAddAction";
void playLabelAddAction(const LabelRoll &info, const std::string &key = labelAddTask);
void stopLabelAddAction(const std::string &key = labelAddTask);
Tab tabLabelNumRollAction(const LabelRoll &info);

// --- any widget gives way under the finger, as buttons do by themselves
struct PressAction {
	double defaultScale = 1, scaleValue = 0.85; // at rest; pressed, as a share of it
	double downTime = 0.02, upTime = 0.03;
	std::function<void()> callBack = {};
};
void playButtonAction(const Ref<Node> &node, TouchPhase phase, const PressAction &options = {});

} // namespace game::UIUtil
