/*
 * Tries masks and colour shifts on pictures, texts, buttons and figures. The base for most screens
 * puts content into container_, which a finger drags, and puts masks beside it in the panel, so
 * they stay where they are. The largest screen holds seven scenes: a button first clears the old
 * scene and then builds the new one, which relies on the names given to masks and control buttons.
 * HslWindow edits the colours of one chosen node while the program runs. The label screen at the
 * end stands apart and needs none of this.
 */
#include "app/common/ShaderUtil.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/developer/FigureScreen.h"
#include "app/game/developer/aids/aids.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/debug/DebugGui.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/alphaTexture.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <cmath>
#include <imgui/imgui.h>

// Masks that stand still while a finger moves what is behind them, and colours that are shifted: for one node, for all below it,
// and for those that are drawn elsewhere.
namespace game::developer {

namespace {

// A window with the three shifts of a node's colours.
class HslWindow {
public:
	// Shows the window for a node, starting from the shift the node has now, so shift() has to be
	// called before. The drawing callback keeps this object's address; both screens that use it
	// hold it as a field and pass themselves as the owner.
	void open(const Owner &owner, const char *key, const Ref<Node> &node)
	{
		node_ = node;
		Hsl now = node->look().hsl;
		values_ = {now.hue, now.saturation, now.lightness};
		addDebugWindow(owner, key, [this, key = std::string(key)] {
			ImGui::SetNextWindowSize({400, 300}, ImGuiCond_FirstUseEver);
			ImGui::SetNextWindowPos({120, 100}, ImGuiCond_FirstUseEver);
			// ImGui takes the window's identity from what follows ###, so it depends on the key
			// and not on the title.
			if (ImGui::Begin(("色相/饱和度/明度(参数和PS一致)###" + key).c_str())) {
				// The results are joined with |= and not ||, because a short circuit would leave
				// out the later sliders in a frame where an earlier one changes.
				bool isChanged = ImGui::DragInt("色相(-180,180)", &values_[0], 1, -180, 180);
				isChanged |= ImGui::DragInt("饱和度(-100,100)", &values_[1], 1, -100, 100);
				isChanged |= ImGui::DragInt("明度(-100,100)", &values_[2], 1, -100, 100);
				if (isChanged && node_)
					node_->setHsl(values_[0], values_[1], values_[2]);
			}
			// ImGui wants End() also when Begin() has returned false for a collapsed window.
			ImGui::End();
		});
	}

private:
	// Keeps the node alive until another one is opened or this object goes, even if its scene has
	// been cleared.
	Ref<Node> node_;
	std::array<int, 3> values_{};
};

void shift(Node &node, int hue, int saturation, int lightness)
{
	node.setGray(true);
	node.setHsl(hue, saturation, lightness);
}

// Also when the gray comes from above.
bool isShownGray(Node &node)
{
	bool isGray = node.isGray();
	// Climbs only as long as each ancestor passes its gray on. A title in a button that cascades,
	// under a gray holder that cascades, counts as gray; if the button does not cascade, the
	// holder is never asked.
	for (Node *above = node.getParent(); above && !isGray && above->look().cascadeGray; above = above->getParent())
		isGray = above->isGray();
	return isGray;
}

class sceneBehindMask : public FigureScreen {
protected:
	explicit sceneBehindMask(Node &layout) : FigureScreen(layout), container_(make<Node>())
	{
		Ref<Node> back = child("btnBack"); // above all that is shown
		// The Ref keeps the button alive while it has no parent. It returns at 1000, just above
		// the container at 999.
		back->removeFromParent(false);
		node.addChild(back, 1000, "btnBack");
		node.addChild(container_, 999);
		dragWith(child("touchNode"), container_, [](const Touch &touch) {
			log("distance ----- = " + Value(touch.travel()).toText());
			log(Value(director().screen().contentScaleFactor).toText());
		});
	}

	// Masks go into the panel and not into container_, so dragging does not move them. The anchor
	// at the lower left makes the given point that corner. clear() finds them again by the name
	// maskSprite4, so the name must stay the same in both places.
	Ref<Sprite> addMask(const char *picture, const Rect &middle, Size size, Point at, bool isShown = true)
	{
		auto mask = make<Sprite>(picture);
		mask->setMiddle(middle);
		mask->setContentSize(size);
		mask->setAnchorPoint({0, 0});
		mask->setPosition(at);
		mask->setVisible(isShown);
		node.addChild(mask, 998, "maskSprite4");
		return mask;
	}
	Ref<Node> addHolder(Point at, const Ref<Node> &mask = nullptr)
	{
		auto holder = make<Node>();
		holder->setContentSize(10, 10);
		holder->setPosition(at);
		container_->addChild(holder, 0, "ContentNode");
		ZadaDShowBoundingbox(*holder);
		if (mask) {
			holder->setMask(mask);
			holder->setMaskCascadeEx(true, true);
		}
		return holder;
	}
	static Ref<Sprite> addPicture(Node &to, const char *picture, Point at, const char *name = "hero4")
	{
		auto sprite = make<Sprite>(picture);
		sprite->setPosition(at);
		to.addChild(sprite, 0, name);
		return sprite;
	}
	static Ref<Label> addText(Node &to, const char *text, Point at)
	{
		auto label = make<Label>(text, 28.0);
		label->setTextColor({255, 255, 255});
		label->setPosition(at);
		to.addChild(label, 9999);
		return label;
	}
	static Ref<Button> addTitled(Node &to, const char *picture, const char *title, Point at, Color color = {255, 255, 255, 255})
	{
		auto button = make<Button>(picture);
		button->setContentSize(150, 50);
		button->setAnchorPoint({0.5, 0.5});
		button->getTitleRenderer()->setFontSize(20);
		button->getTitleRenderer()->setTextColor(color);
		button->setTitleText(title);
		button->setPosition(at);
		to.addChild(button, 9999);
		return button;
	}
	static Ref<Node> addFigure(Node &to, int avatarID, Point at)
	{
		auto view = gameUnitViewsUtils::createAvatarPalaceView(avatarID);
		view->node.setPosition(at);
		to.addChild(view->getNode(), 0, "spineHero");
		return view->getNode();
	}

	Ref<Node> container_;
};

// Seven scenes; the buttons at the lower edge change them.
class test9GridMask : public sceneBehindMask {
public:
	explicit test9GridMask(Node &layout) : sceneBehindMask(layout)
	{
		setIsHidePrePanel(true);
		using Build = void (test9GridMask::*)();
		const std::pair<const char *, Build> scenes[] = {
			{"伴侣", &test9GridMask::testNativeMaskPartner}, {"9宫格", &test9GridMask::testNativeMask9},
			{"移动", &test9GridMask::testNativeMask},        {"shader", &test9GridMask::testPexMask},
			{"变灰", &test9GridMask::testNoramlGray},        {"级联", &test9GridMask::testCascadeGray},
			{"合批", &test9GridMask::testBatchGray}};
		int place = 0;
		for (auto [title, build] : scenes)
			addButton(
				{48 + 90.0 * place++, 36}, {86, 56}, title,
				[this, build = build] {
					// Clearing comes first, so what the last scene left in the panel does not pile
					// up. The scene built on opening needs no clearing.
					clear();
					(this->*build)();
				},
				1001);
		testNativeMaskPartner();
	}

private:
	static constexpr Color red{255, 0, 0}, green{0, 255, 0};
	static double width() { return screenSize().width; }

	// Takes away what a scene has built, wherever it was put. The window goes too, since it edits
	// a node of the old scene, and the container returns to the origin in case it was dragged.
	// Masks and control buttons are children of the panel itself, next to the scene buttons that
	// must stay, so they are picked out by name, from a copy of the list that removal cannot
	// disturb.
	void clear()
	{
		removeDebugWindow("test9GridMask");
		container_->removeAllChildren();
		container_->setPosition(0, 0);
		for (const Ref<Node> &child : NodeList(node.getChildren()))
			if (child->getName() == "maskSprite4" || child->getName() == "control")
				child->removeFromParent();
	}

	void testNativeMaskPartner()
	{
		gResMgr->setImageLODList({"spine/action_partner_42009.png"}, true);
		auto mask = addMask("maskPartner.png", {40, 60, 120, 80}, {686, 879}, {0, 200});
		auto holder = addHolder({width() / 2 - 200, 300}, mask);
		auto avatarPalaceView = gameUnitViewsUtils::createAvatarPalaceView();
		holder->addChild(avatarPalaceView->getNode());
		// Set before the look is given on the next lines, so that this load already follows it.
		avatarPalaceView->setAsyncLoad(false);
		// Without a BeautyCtrl the look is an empty value, and the avatar falls back to 101000040.
		Value look = hasCtrl<BeautyCtrl>() ? ctrl<BeautyCtrl>().getBeautyAvatarCfg(860100002) : Value();
		gameUnitViewsUtils::updateAvatarPalaceView(*avatarPalaceView, look["avatarID"].toInt(101000040));
		avatarPalaceView->enableMask(mask);
	}

	void testNativeMask9()
	{
		// This mask is hidden and does the work; its visible twin stands 400 further right and is
		// given to no holder.
		auto mask = addMask("maskScroll_lb.png", {}, {386, 1000}, {80, 200}, false);
		addMask("maskScroll_lb.png", {}, {386, 1000}, {480, 200}); // what the hidden one looks like
		addPicture(*addHolder({width() / 2 - 200, 300}, mask), "Avatar_full_hero_10047.png", {});
	}

	void testNativeMask()
	{
		auto mask = addMask("maskScroll_lb.png", {}, {386, 1000}, {80, 200});
		// The two moves cancel each other, so the mask swings without drifting away.
		mask->run(forever(sequence({moveBy(1.5, {50, 100}), moveBy(1.5, {-50, -100})})));
		auto holder = addHolder({width() / 2 - 200, 300}, mask);
		auto button = addTitled(*holder, "btn_green_small_01.png", "文本测试", {300, 50});
		button->setCascadeGrayEnabledEx(true);
		// Changes the text after two seconds, when the button has long been set to pass gray on,
		// and logs beforehand how gray the title is by itself and through its ancestors.
		holder->run(sequence({delay(2), call([&button = *button] {
								  Node &title = *button.getTitleRenderer();
								  log(format("getGray = %s getDisplayGray = %s, isCascadeGrayEnabled = %s",
											 {title.isGray(), isShownGray(title), title.look().cascadeGray}));
								  button.setTitleText("文本测试2");
							  })}));
		addText(*holder, "文本测试3", {300, 200})->setCascadeGrayEnabledEx(true);
		auto hero = addPicture(*holder, "Avatar_full_hero_10047.png", {});
		addFigure(*holder, 101000040, {});
		holder->setMaskCascadeEx(true, true); // also for those that have come since

		auto effect = addPicture(*container_, "ef_seq_h10041_hit_01.png", {320, 150}, "testSp");
		effect->after(0.8, [&effect = *effect] { UIUtil::SetGray(effect, true); });
		addFrameControl(effect, 1);
		addControl("切换遮罩", 300, [mask, hero] {
			mask->setVisible(!mask->isVisible());
			hero->setSpriteFrame("Avatar_full_hero_10046.png");
		});
	}

	void addFrameControl(const Ref<Sprite> &effect, int shown)
	{
		addControl("切换纹理", 50, [effect, shown]() mutable {
			constexpr int last = 68;
			// Counts 1 to 68 and starts again: 1 goes to 2 and 68 back to 1. A start value of 0
			// makes the first press show frame 1. The count lives in the callback, which is why
			// that is mutable.
			shown = shown % last + 1;
			effect->setSpriteFrame(format("ef_seq_h10041_hit_%02d.png", {shown}));
		});
	}

	void addControl(const char *title, double fromTop, std::function<void()> act)
	{
		// The distance is measured from the top edge, so 300 means y = height - 300. The name lets
		// clear() remove the button with its scene.
		addButton({width() - 150, screenSize().height - fromTop}, {200, 84}, title, std::move(act), 1000)->setName("control");
	}

	// The same by a program, which knows where the mask lies and how it stretches.
	void drawMasked(Node &picture, const char *mask, const Rect &middle, const Ref<Sprite> &place)
	{
		auto *sprite = dynamic_cast<Sprite *>(&picture);
		Ref<Texture> alpha = alphaTextureOf(sprite ? sprite->getTexture() : Ref<Texture>());
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("sprite9WGM"));
		// The box comes from two opposite corners: a place of 640 by 200 at (0, 100), with nothing
		// above it moved or scaled, gives (0, 100, 640, 200).
		Point low = place->toWorld({0, 0}),
			  high = place->toWorld({place->getContentSize().width, place->getContentSize().height});
		auto four = [](double x, double y, double z, double w) { return Value::list({x, y, z, w}); };
		// This is the size of the picture, not the stretched size of the node; the program gets it
		// together with the middle part.
		Size size = place->getPictureSize();
		ZadaDSetProgramStateParam(
			state,
			Value::list(
				{Value::table({{"attr", "texture"}, {"name", "_Mask"}, {"value", mask}}),
				 Value::table(
					 {{"attr", "vec4"}, {"name", "_maskBox"}, {"value", four(low.x, low.y, high.x - low.x, high.y - low.y)}}),
				 Value::table(
					 {{"attr", "vec4"}, {"name", "_gridBox"}, {"value", four(middle.x, middle.y, middle.width, middle.height)}}),
				 Value::table({{"attr", "vec2"}, {"name", "_gridSize"}, {"value", Value::list({size.width, size.height})}}),
				 Value::table({{"attr", "float"}, {"name", "_isUsePkm"}, {"value", alpha ? 10 : 0}})}));
		if (alpha)
			log("maskTexture:getName() = " + alpha->name());
		// A sprite without a separate alpha texture passes its own, so the slot is filled either
		// way, and the number set above tells the two cases apart.
		if (sprite)
			state->set("mask_texture", alpha ? alpha : sprite->getTexture());
		if (sprite || dynamic_cast<Label *>(&picture))
			picture.setProgramState(state);
	}

	void testPexMask()
	{
		const struct {
			const char *mask, *hero;
			Rect middle;
			Size size;
			Point at, heroAt;
		} masks[] = {
			{"maskScroll_a.png",
			 "Avatar_full_hero_10045.png",
			 {20, 40, 160, 120},
			 {640, 200},
			 {0, 100},
			 {width() / 2 - 300, 300}},
			{"maskScroll_v.png",
			 "Avatar_full_hero_10046.png",
			 {20, 40, 160, 120},
			 {640, 200},
			 {0, 350},
			 {width() / 2 - 200, 500}},
			{"maskScroll_h.png", "Avatar_full_hero_10047.png", {40, 20, 120, 160}, {340, 200}, {150, 600}, {width() / 2, 700}}};
		double fromTop = 450;
		for (auto &[mask, hero, middle, size, at, heroAt] : masks) {
			auto place = addMask(mask, middle, size, at);
			// The mask is drawn faintly to show where it lies; the masking itself is done in
			// drawMasked().
			place->setOpacity(60);
			ZadaDShowBoundingbox(*place); // its edges are soft
			drawMasked(*addPicture(*container_, hero, heroAt), mask, middle, place);
			// True for the first mask only, which also covers a button and an animated effect. The
			// controls of the three masks then stand at 450, 300 and 150 from the top.
			if (fromTop == 450) {
				auto button = addTitled(*container_, "btn_public_02.png", "按钮遮罩测试", {320, 100});
				// A button draws each of its states with a renderer of its own and the title with
				// another, so each one needs the program.
				for (auto part : {Button::normal, Button::pressed, Button::disabled})
					drawMasked(*button->getRenderer(part), mask, middle, place);
				drawMasked(*button->getTitleRenderer(), mask, middle, place);
				auto effect = addPicture(*container_, "ef_seq_kingsroad_payreward_receive_01_01.png", {320, 150}, "effect");
				drawMasked(*effect, mask, middle, place);
				effect->schedule([&effect = *effect, passed = 0.0](double seconds) mutable {
					constexpr double frameSeconds = 0.0625;
					constexpr int frames = 20;
					// One round lasts 20 * 0.0625 = 1.25 seconds. At 0.2 seconds the quotient is
					// 3.2, which gives frame 4. The remainder keeps the time small, and the second
					// % keeps the index within 0 to 19.
					passed = std::fmod(passed + seconds, frames * frameSeconds);
					effect.setSpriteFrame(
						format("ef_seq_kingsroad_payreward_receive_01_%02d.png", {int(passed / frameSeconds) % frames + 1}));
				});
			}
			// Hides just the faint picture; the program keeps the box it was given.
			addControl("切换遮罩", fromTop, [place] { place->setVisible(!place->isVisible()); });
			fromTop -= 150;
		}
		addFrameControl(addPicture(*container_, "ef_seq_gem1003_01_00.png", {width() / 2 + 200, 650}, "testSp"), 0);
	}

	void testNoramlGray()
	{
		auto holder = addHolder({width() / 2 - 320, 50});
		// Only to be looked at: no holder in this scene uses it as a mask.
		addMask("maskScroll_a.png", {20, 40, 160, 120}, {640, 200}, {80, 200});
		shift(*addPicture(*holder, "ef_1009_nature.png", {320, 300}), 0, 0, 0);
		auto label = addText(*holder, "文本测试3", {100, 200});
		shift(*label, 50, 0, 0);
		label->enableGradient(red, green);
		auto button = addTitled(*holder, "btn_public_02.png", "文本测试", {100, 100}, {0, 255, 0, 255});
		shift(*button, 50, 0, 0);
		// The button was shifted by a hue of 50 above, so the window opens with 50, 0 and 0.
		window_.open(*this, "test9GridMask", button);
	}

	void testCascadeGray()
	{
		auto all = make<Node>();
		all->setContentSize(10, 10);
		all->setPosition(width() / 2 - 320, 50);
		addHolder({width() / 2 - 320, 50})->addChild(all, 9999, "node_c1");
		ZadaDShowBoundingbox(*all);
		addText(*all, "级联", {280, 200})->enableGradient(red, green);
		addTitled(*all, "btn_public_02.png", "", {280, 100});
		shift(*all, 50, 0, 0);
		all->setCascadeGrayEnabledEx(true);
		addTitled(*all, "btn_public_02.png", "", {280, 0}); // it has come too late for that
		window_.open(*this, "test9GridMask", all);
	}

	void testBatchGray()
	{
		constexpr int group = 9999;
		auto holder = addHolder({width() / 2 - 320, 50});
		auto all = make<Node>(), place = make<Node>();
		all->setContentSize(10, 10);
		all->setPosition(width() / 2 - 320, 50);
		holder->addChild(all, 9999, "node_c1");
		ZadaDShowBoundingbox(*all);
		holder->addChild(place, 9999, "btnGroup");
		// The true makes this node the place where the group is drawn. The members stay children
		// of all, so they must take their gray from there although they are drawn elsewhere.
		place->setGroupID(group, true);
		addText(*all, "级联", {280, 200})->enableGradient(red, green);
		addFigure(*all, 101000045, {200, 200});
		auto second = addTitled(*all, "btn_public_02.png", "", {280, 0});
		second->setCascadeGrayEnabled(true);
		// The element type is spelled out because buttons and sprites are mixed in the list and
		// share only the base Node.
		for (const Ref<Node> &member :
			 std::initializer_list<Ref<Node>>{addTitled(*all, "btn_public_02.png", "", {280, 100}), second,
											  addPicture(*all, "btn_public_31.png", {380, 300}, "sp1"),
											  addPicture(*all, "btn_public_08.png", {380, 400}, "sp2")})
			member->setGroupID(group);
		shift(*all, 0, 0, 0);
		// Called after the last child has been added, so the gray reaches the whole scene, unlike
		// the late button in testCascadeGray().
		all->setCascadeGrayEnabledEx(true);
		addMask("maskScroll_a.png", {20, 40, 160, 120}, {640, 200}, {80, 200});
		window_.open(*this, "test9GridMask", all);
	}

	HslWindow window_;
};

// Who is dragged under the turned mask fades as it does. The figure waits beyond the right edge.
class testGradientMask : public sceneBehindMask {
public:
	explicit testGradientMask(Node &layout) : sceneBehindMask(layout)
	{
		auto mask = make<Sprite>("maskTest_02.png", Size{640, 260});
		mask->setPosition(200, 500);
		mask->setRotation(50);
		node.addChild(mask, 1);
		auto figure = gameUnitViewsUtils::createAvatarPalaceView(101000035);
		// At a width of 640 this is x = 920, 280 beyond the edge; a drag to the left brings the
		// figure to the mask.
		figure->node.setPosition(screenSize().width / 2 + 600, 300);
		container_->addChild(figure->getNode());
		figure->enableMask(mask);
		gameUnitViewsUtils::setDebug(figure->node, true);
	}
};

class testGray : public sceneBehindMask {
public:
	explicit testGray(Node &layout) : sceneBehindMask(layout)
	{
		double x = screenSize().width / 2;
		// The same picture without a shift, 100 above the tested one, for comparison.
		addPicture(*container_, "btn_public_02.png", {x, 600});
		auto tested = addPicture(*container_, "btn_public_02.png", {x, 500}, "testSp");
		addPicture(*container_, "btn_public_03.png", {x, 400});
		addPicture(*container_, "btn_public_04.png", {x, 300});
		shift(*tested, 0, 0, 0);
		window_.open(*this, "testGray", tested);
	}

private:
	HslWindow window_;
};

// One label is drawn with others of its group. Gray ones stay gray when their text changes.
class testLabelGray : public testPanel {
public:
	explicit testLabelGray(Node &layout) : testPanel(layout)
	{
		child<Button>("btnGray")->setTitleText("gray");
		child<Button>("btnChange")->setTitleText("change");
		on("btnGray", [this] {
			// Gray is set here and nowhere else; updateLabelShow() changes the text alone, so
			// pressing the other button afterwards shows whether the gray lasts.
			for (const char *name : {"label", "labelGroup"})
				UIUtil::SetGray(*child(name), true);
		});
		on("btnChange", [this] {
			curNum_++;
			updateLabelShow();
		});
		updateLabelShow();
	}

private:
	void updateLabelShow()
	{
		for (const char *name : {"label", "labelGroup"})
			child<Label>(name)->setString(std::to_string(curNum_));
	}
	int curNum_ = 1;
};

const Screen<test9GridMask> grid{"test9GridMask", "testFigure"};
const Screen<testGradientMask> gradient{"testGradientMask", "testFigure"};
const Screen<testGray> gray{"testGray", "testFigure"};
const Screen<testLabelGray> labels{"testLabelGray"};

} // namespace

} // namespace game::developer
