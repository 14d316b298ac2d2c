#pragma once

#include "app/common/Cd/TimeText.h"
#include "app/common/gameTimerManager.h"
#include "app/common/helpers/geometry.h"
#include "app/common/math/Color.h"
#include "engine/base/Value.h"
#include "engine/draw/DrawState.h"
#include "engine/widget/Button.h"

#include <cmath>
#include <optional>

// Kept whole: an agreed set of names, whoever calls them here. The engine or a newer helper says each of them in a word, and new
// code takes that.
namespace game {

// --- points and colours
inline bool ZadaDIsEqualPoints(Point a, Point b)
{
	return a == b;
}
bool ZadaDIsEqualColors(Color a, Color b); // whatever their alpha
inline double ZadaDGetAngleByPos1(Point p1, Point p2)
{
	return ZadaDGetAngleByPos(p1, p2);
}
inline double ZadaDGetRectMaxX(const Rect &rect)
{
	return rect.right();
}
inline double ZadaDGetRectMaxY(const Rect &rect)
{
	return rect.top();
}
inline Rect ZadaDRectMerge(const Rect &r1, const Rect &r2)
{
	return r1.unite(r2);
}
inline std::string VellDRGB2HtmlColor(Color color)
{
	return math::RGB2HtmlColor(color);
}
math::Color ZadaDHtmlColor2RGB(std::string_view text); // white, and a line, when there is none in it
Size ZadaDGetWinSize();                                // in pixels
double ZadaDGetCurrentTime();                          // seconds of frames drawn, by the usual time of one
bool ZadaDGetIsWindows();

// --- texts and lists
std::vector<std::string> ZadaDStringSplit(std::string_view text, std::string_view pattern);
std::optional<std::vector<std::string>> ZadaDStringsSplit(std::string_view text, std::string_view delimiter); // no pattern
std::vector<std::string> ZadaDConvertStringToArray(std::string_view text);                                    // characters
inline std::string ZadaDCheckPNG(std::string file, const std::string & /*otherwise*/ = {}, bool /*isSingle*/ = false)
{
	return file; // whoever shows it reports a missing one
}
Value ZadaDValToKey(const Value &table, const Value &value); // a key that has this value
template <class T> std::vector<T> ZadaDRemoveTableEx(std::vector<T> list, std::optional<size_t> position = {}) // from 1; the last
{
	size_t at = position.value_or(list.size());
	if (at >= 1 && at <= list.size())
		list.erase(list.begin() + ptrdiff_t(at) - 1);
	return list;
}
size_t ZadaDRandomItem(const std::vector<double> &weights); // the place of one, from 1
// So many whole numbers from low to high, or without a high one parts of low; with a fraction all get the same one added.
std::vector<double> ZadaDGetRandNum(int count, double low, std::optional<double> high = {}, bool withFraction = false);

// --- nodes
void ZadaDSetOpacityCascadeEnable(Node &node, bool enable, bool cascaded = false); // cascaded: and all below
void ZadaDSetColorCascadeEnable(Node &node, bool enable, bool cascaded = false);
void ZadaDSetMaskCascadeEnable(Node &node, bool enable, bool cascaded = false);
void ZadaDSetNodeArrayVisible(const NodeList &nodes, bool visible);
void ZadaDSetGroupID(Node &node, int groupID); // and of all below
void VellChangeButtonImage(Button &button, std::string_view frame);
Ref<Node> ZadaDCreateColorLayer(Size size, std::optional<Color> color = {}); // feels touches, and lets them through
void ZadaDCloseCommonTips();                                                 // the scene's "common_item_tips"
// A layout's first timeline, as ZadaDCreatAnimation() plays it, by a clock and actions of one's own. They are given to a node
// that is made here, and with bForceResetScheduler also to one that stands.
struct CreatAnimationParam {
	std::string cssFileName;
	Ref<Node> animationNode = {};
	bool loop = true;
	std::optional<double> speed = {}, startIndex = {}, endIndex = {}; // frames
	Ref<Scheduler> scheduler = {};
	Ref<ActionManager> actionManager = {};
	bool bForceResetScheduler = false;
};
Ref<Node> ZadaDCreatAnimationParam(const CreatAnimationParam &params);

// --- timers by a clock of one's own, which gTimers doesn't list
uint64_t ZadaDCreateTimerCustom(Scheduler &scheduler, const Owner &target, Scheduler::Tick fn, bool perFrame = false);
uint64_t ZadaDCreateTimerCustomEx(Scheduler &scheduler, const Owner &target, Scheduler::Tick fn, std::optional<double> time);
TimeText &ZadaDCreateTimerLabel(Label &label); // startCountdown(30) begins
void ZadaDSetNodeSchedulerAndManager(const Ref<Node> &node, const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions);
void ZadaDSetNodesSchedulerAndManager(const NodeList &nodes, const Ref<Scheduler> &scheduler, const Ref<ActionManager> &actions);

} // namespace game

// Bits of whole numbers from 0 on.
namespace game::mathBit {
constexpr int64_t andOp(int64_t a, int64_t b)
{
	return a & b;
}
constexpr int64_t orOp(int64_t a, int64_t b)
{
	return a | b;
}
constexpr int64_t xorOp(int64_t a, int64_t b)
{
	return a ^ b;
}
constexpr int64_t notOp(int64_t a)
{
	return ~a;
}
inline double lShiftOp(double a, int n)
{
	return std::ldexp(a, n);
}
inline double rShiftOp(double a, int n)
{
	return std::floor(std::ldexp(a, -n));
}
} // namespace game::mathBit
