#include "app/common/helpers/animations.h"
#include "app/common/localized/i18n.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/layout/Panel.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

// Buttons: how large they are when their pictures change, what they hear of touches, and effects on them.
namespace game::developer {

namespace {

// Two buttons that change their pictures with every tap, each with its box: the layout's is as large as the picture, the one
// that is made here keeps its size.
class testBtnWidthAndHeight : public testPanel {
public:
	explicit testBtnWidthAndHeight(Node &layout) : testPanel(layout)
	{
		auto made = make<Button>(pictures[0]);
		Size screen = director().screen().size;
		made->setPosition(screen.width / 2, screen.height / 2 - 200);
		layout.addChild(made, 1000);
		tryOut(child<Button>("btnTest"), true);
		tryOut(made, false);
	}

private:
	static constexpr const char *pictures[] = {"btn_public_20", "btn_public_21"};

	static void tryOut(const Ref<Button> &button, bool isAdapted)
	{
		button->loadTextures(pictures[0], pictures[0], pictures[0]);
		button->setContentSize(119, 56);
		button->setAdapted(isAdapted);
		button->setAnchorPoint({0.5, 1});
		button->enableClickAction(false);
		button->setClickCallback([button = button.get(), taps = std::make_shared<int>()] {
			const char *picture = pictures[++*taps % 2];
			button->loadTextures(picture, picture, picture);
			showBox(*button);
		});
	}

	static void showBox(Node &of)
	{
		Rect box = of.box();
		log("box: " + std::to_string(box.width) + " x " + std::to_string(box.height));
		Node &parent = *of.getParent();
		std::string name = "box of " + of.getName();
		if (Ref<Node> before = parent.childByName(name))
			before->removeFromParent();
		auto frame = make<Panel>(Size{box.width, box.height});
		frame->setBackGround(90, {255, 0, 255});
		frame->setAnchorPoint({0, 0});
		frame->setPosition(box.x, box.y);
		auto corner = make<Panel>(Size{8, 8}); // where the box begins
		corner->setBackGround(255, {255, 0, 0});
		corner->setAnchorPoint({0, 0});
		frame->addChild(corner);
		parent.addChild(frame, of.getLocalZOrder() + 1, name);
	}
};
const Screen<testBtnWidthAndHeight> sizes{"testBtnWidthAndHeight"};

class testBtns : public testPanel {
public:
	explicit testBtns(Node &layout) : testPanel(layout)
	{
		child<Button>("btnInfo")->setTitleText("点我测试");
		on("btnInfo", [] { log("这个是测试-------"); });
		child<Label>("labCrash")->setString(i18n("奔溃测试"));
	}
};
const Screen<testBtns> touches{"testBtns"};

// An effect that was drawn for one size of button, on buttons of all sizes. A tap puts it there.
class testButtonTipAni : public testPanel {
public:
	explicit testButtonTipAni(Node &layout) : testPanel(layout, true)
	{
		for (int i = 1; i <= 16; i++)
			on(("btnTest" + std::to_string(i)).c_str(), [this, i] { shine(child<Button>("btnTest" + std::to_string(i))); });
	}

private:
	void shine(const Ref<Button> &button)
	{
		constexpr Size drawnFor{193, 54};
		auto anim = ZadaDPlayCreatorAnim(
			*this, {.layout = "effect_ui_button_tips", .addToObj = button, .addCheck = true, .speed = 0.7, .loop = true});
		if (!anim.node) // it has one
			return;
		Size size = button->getContentSize();
		anim.node->setPosition(size.width / 2, size.height / 2);
		anim.node->setScale(size.width / drawnFor.width, size.height / drawnFor.height);
	}
};
const Screen<testButtonTipAni> tips{"testButtonTipAni"};

// A burst wherever a finger lands, and a ring that follows it once it has stayed half a second. What lies below is touched, too.
class testGlobalClick : public testPanel {
public:
	explicit testGlobalClick(Node &layout) : testPanel(layout)
	{
		child<Widget>("touchNode")->setSwallowTouches(false);
		child<Widget>("touchNode")->addTouchEventListener([this](Widget &touched, TouchPhase phase) { onTouch(touched, phase); });
	}

private:
	void onTouch(Widget &touched, TouchPhase phase)
	{
		constexpr double holdAfter = 0.5;
		if (phase == TouchPhase::began) {
			at_ = touched.getTouchBeganPosition();
			play(click_, {.layout = "nodeGlobalClick", .animName = "effect_ui_collect_flag_glod_click", .isAutoRemove = true},
				 0.6);
			node.unschedule(hold_);
			hold_ = node.after(holdAfter, [this] {
				play(loop_,
					 {.layout = "nodeGlobalLoop", .animName = "effect_ui_collect_flag_soldier_click", .speed = 4, .loop = true},
					 0.3);
			});
		} else if (phase == TouchPhase::moved) {
			at_ = touched.getTouchMovePosition();
			if (loop_)
				loop_->setPosition(child("nodeMain")->toNode(at_));
		} else {
			node.unschedule(hold_);
			stop(loop_);
		}
	}

	void play(Ref<Node> &effect, CreatorAnim look, double scale)
	{
		stop(effect);
		look.addToObj = child("nodeMain");
		effect = ZadaDPlayCreatorAnim(*this, std::move(look)).node;
		if (!effect)
			return;
		effect->setLocalZOrder(10);
		effect->setScale(scale);
		effect->setPosition(child("nodeMain")->toNode(at_));
	}

	static void stop(Ref<Node> &effect)
	{
		if (effect)
			effect->removeFromParent();
		effect = nullptr;
	}

	Point at_; // of the finger, in the world
	Ref<Node> click_, loop_;
	Scheduler::Handle hold_ = 0;
};
const Screen<testGlobalClick> globalClick{"testGlobalClick"};

} // namespace

} // namespace game::developer
