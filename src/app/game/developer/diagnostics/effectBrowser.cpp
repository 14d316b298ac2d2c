/*
 * Lists the layouts whose names start like effects, narrows them by a search and plays the one
 * that is tapped. showEffect replaces what stands under effectNode, times its creation and fills
 * left_ with the names of its timelines; playNext takes one from there and is called again at the
 * last frame of each. A scheduled callback adds to playTime_ while isPlaying_ is set, and events
 * are noted with that time. Clones stand beside the shown effect until the next one is chosen.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ShaderUtil.h"
#include "app/common/helpers/animations.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Format.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/Log.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <chrono>

namespace game::developer {

namespace {

// Runs the work once, before it returns, so what the work assigns through references is ready when
// the text is there.
std::string milliseconds(const std::function<void()> &work)
{
	auto begun = std::chrono::steady_clock::now();
	work();
	return format("%.4f ms", {std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count()});
}

class effectCell : public View {
public:
	using Record = std::string;
	explicit effectCell(Node &cell) : View(cell) {}
	void init(const std::string &name, int) { child<Label>("titleLabel")->setString(name); }
};

// All layouts that move: each plays its timelines one after another, and tells what it costs and when its events come.
class testEffect : public testPanel {
public:
	explicit testEffect(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		setIsHidePrePanel(false);
		for (const std::string &name : layouts().names())
			if (name.starts_with("effect_") || name.starts_with("vfx_") || name.starts_with("fx") || name.starts_with("ef_"))
				names_.push_back(name);
		child<EditBox>("searchBox")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				updateShowList(box.getString());
		});
		on("btnClone", [this] { clone(); });
		director().touches().listen(*child("touchNode"),
									{.began = [](const Touch &) { return true; },
									 .moved =
										 [effects = child("characterNode")](const Touch &touch) {
											 // Moves by the step between two touch points, so the
											 // node does not jump to the finger.
											 effects->setPosition(effects->getPosition() + touch.current - touch.previous);
										 }});
		gameUnitViewsUtils::setDebug(*child("characterNode"), true);
		updateShowList("");
		// playTime_ is a sum of frame times, so events that come within one frame can be noted
		// with the same time.
		node.schedule([this](double seconds) {
			if (isPlaying_)
				playTime_ += seconds;
			child<Label>("labPlayTime")->setString(format("播放时间:%.4f", {playTime_}));
		});
	}

private:
	void updateShowList(const std::string &pattern) // the best first
	{
		std::vector<std::pair<int, std::string>> fitting;
		// Without a pattern every name fits with a score of 0, and the stable sort below keeps
		// their order.
		for (const std::string &name : names_)
			if (auto score = pattern.empty() ? std::optional(0) : fuzzyMatch(pattern, name))
				fitting.emplace_back(*score, name);
		std::ranges::stable_sort(fitting, std::greater(), &std::pair<int, std::string>::first);
		std::vector<std::string> shown;
		// A whole layout name without one of the prefixes can be typed too; it goes to the head of
		// the list.
		if (!std::ranges::count(names_, pattern) && !layouts().path(pattern).empty()) // others by their whole name
			shown.push_back(pattern);
		for (auto &[score, name] : fitting)
			shown.push_back(name);
		auto list = child<ScrollView>("caseScrollView")->as<commonAutoScrollList>();
		list->updateScrollView(
			cellsOf<effectCell>(child("rowEffect"), shown, [this](effectCell &cell, const std::string &name, int) {
				auto touch = cell.child<Button>("btnTouch");
				touch->passDrags();
				// The name is copied, since shown ends with this call while the button may be
				// tapped much later.
				touch->setClickCallback([this, name] { showEffect(name); });
			}));
		list->_jumpIndexToTop();
	}

	void showEffect(const std::string &name)
	{
		isPlaying_ = false;
		log(name + " " + layouts().path(name));
		child("effectNode")->removeAllChildren();
		child<Label>("labCloneTime")->setString("");
		child<Label>("labFindTime")->setString("路径查找时间：" + milliseconds([&] { getCCSPath(name); }));
		Ref<Node> effect;
		child<Label>("labCreateTime")->setString("创建时间：" + milliseconds([&] { effect = ZadaDCreateCreatorNode(name); }));
		if (!effect)
			return tell(name + "没有可播放动画");
		setStreaks(*effect);
		child("effectNode")->addChild(effect);
		auto manager = effect->find<AnimationManager>("_animationManager");
		left_ = manager ? manager->getAnimationNames() : std::vector<std::string>();
		if (left_.empty())
			return tell(name + "没有可播放动画");
		// playNext takes from the back: a, b, c is turned to c, b, a so that a plays first.
		std::ranges::reverse(left_);
		playNext(effect);
	}

	// Each streak gets a program state of its own, as its parameters come from a row of its own;
	// names that the effect lacks are passed over.
	static void setStreaks(const Node &effect)
	{
		constexpr std::pair<const char *, const char *> params[] = {{"ef_h10010_tw3", "1009_2_03_param"},
																	{"ef_h10010_tw3_1", "1009_2_05_param"},
																	{"ef_h10010_tw3_lizi", "1009_2_04_param"}};
		for (auto [name, param] : params) {
			auto streak = effect.find<MotionStreak>(name);
			if (!streak)
				continue;
			streak->setPicture(
				frameOf(director().pictures().ownTexture("fx_beam_fire"))); // in a sheet its neighbours would run past
			auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("ShaderPositionTextureAlphaUV"));
			ZadaDSetProgramStateParam(state, gConfig->getCustomTable("shader_param")[param]["param"]);
			streak->setProgramState(state);
		}
	}

	void playNext(const Ref<Node> &effect)
	{
		isPlaying_ = false;
		// An effect that showEffect has removed has no parent; its late callback must not take
		// names that now belong to the next effect.
		if (left_.empty() || !effect->getParent())
			return;
		std::string animation = left_.back();
		left_.pop_back();
		// Times count from the start of each animation, not of the whole effect.
		events_.clear();
		playTime_ = 0;
		showEvents();
		auto playing = ZadaDPlayCreatorAnim(
			*this, {.target = effect, .animName = animation, .frameCallFunc = [this](const std::string &event) {
						events_ += "{" + event + ": " + Value(playTime_).toText() + "}\n";
						showEvents();
					}});
		// Ends the row: the next name is taken only by the last-frame callback, which is not set
		// in this case.
		if (!playing.action)
			return tell(animation + "无效的动画名");
		isPlaying_ = true;
		tell("播放" + animation);
		playing.action->setLastFrameCallback(*this, [this, effect] { playNext(effect); });
	}

	void clone()
	{
		const NodeList &shown = child("effectNode")->getChildren();
		if (shown.empty())
			return ZadaDShowMsgTip("没有克隆对象");
		Ref<Node> copy;
		std::string text = "克隆时间：" + milliseconds([&] {
							   copy = shown.front()->clone();
							   // Counted before the copy is added: the first copy stands at 100,
							   // the second at 200.
							   copy->setPosition(100.0 * double(shown.size()), 0);
							   child("effectNode")->addChild(copy);
						   });
		text += "\n播放时间：" + milliseconds([&] { ZadaDPlayCreatorAnim(*this, {.target = copy}); });
		child<Label>("labCloneTime")->setString(text);
	}

	void tell(const std::string &message) { child<Label>("labPrompt")->setString("提示信息:" + message); }
	void showEvents() { child<Label>("labEventTime")->setString(events_); }

	std::vector<std::string> names_, left_; // left_: to be played, the next one last
	std::string events_;
	double playTime_ = 0;
	bool isPlaying_ = false;
};
const Screen<testEffect> testEffectScreen{"testEffect"};

} // namespace

} // namespace game::developer
