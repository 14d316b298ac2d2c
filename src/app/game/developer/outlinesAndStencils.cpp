/*
 * Tries out drawing effects, each on a test screen of its own that runs without the others. Shader
 * effects go through a ProgramState that is filled with parameters and set on a sprite, while the
 * stencil effects swap the picture of a clipping node's stencil. What moves by a scheduled step
 * keeps its progress in the callback, in a member or in the moved node itself. The restartable
 * runs on a panel's node first unschedule their old handle, so that two runs never drive the same
 * picture at once.
 */
#include "app/common/ShaderUtil.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/ClippingNode.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/GridNode.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/alphaTexture.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

// Pictures with an outline, behind stencils that change, under a mask that sweeps over them, and blended in several ways.
namespace game::developer {

namespace {

Ref<Sprite> add(Node &to, const char *picture, Point at, int z = 0)
{
	auto sprite = make<Sprite>(picture);
	sprite->setPosition(at);
	to.addChild(sprite, z);
	return sprite;
}

class testOutlineShader : public testPanel {
public:
	explicit testOutlineShader(Node &layout) : testPanel(layout)
	{
		Size screen = director().screen().size;
		setShader(*add(node, "Avatar_full_partner_42014.png", {screen.width / 2, screen.height / 2 - 100}, 1));
	}

private:
	static void setShader(Sprite &sprite)
	{
		// If ownTexture gives nothing, the sprite keeps the texture it has.
		if (auto whole =
				director().pictures().ownTexture("Avatar_full_partner_42014.png")) // its neighbours in a sheet would be seen
			sprite.setTexture(whole, false);
		Size size = sprite.getContentSize();
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("GAME_SHADER_OUTLINE"));
		ZadaDSetProgramStateParam(
			state,
			Value::list(
				{Value::table({{"attr", "float"}, {"name", "outSize"}, {"value", 2}}),
				 Value::table({{"attr", "vec4"}, {"name", "outColor"}, {"value", Value::list({0, 0, 0, 1})}}),
				 Value::table({{"attr", "vec2"}, {"name", "texSize"}, {"value", Value::list({size.width, size.height})}})}));
		sprite.setProgramState(state);
	}
};

// What stands behind the stencil comes into view as its pictures go on. The buttons try two other ways.
class testShaderView : public testPanel {
public:
	explicit testShaderView(Node &layout) : testPanel(layout, true)
	{
		child<Sprite>("spTestPng")->setSpriteFrame("dissolution_mask_00.png");
		on("btnAgain", [this] { testClippingNode(); });
		on("btnSimple", [this] { testSimpleShader(); });
		on("btnFrames", [this] { showTestAni(); });
		testClippingNode();
	}

private:
	void testClippingNode()
	{
		// Built once and kept for later presses. The clip takes over the position of node_has,
		// which then moves to the clip's origin, so its content keeps its place. The Ref holds
		// node_has alive while it has no parent.
		if (!stencil_) {
			stencil_ = make<Sprite>("dissolution_mask_00.png");
			stencil_->setScale(2);
			auto clip = make<ClippingNode>(stencil_);
			// The content shows only where the stencil's alpha is above 0.8.
			clip->setAlphaThreshold(0.8);
			child("nodeMain")->addChild(clip, 1, "cliperNode");
			Ref<Node> has = child("node_has");
			clip->setPosition(has->getPosition());
			has->removeFromParent(false);
			has->setPosition(0, 0);
			clip->addChild(has);
		}
		node.unschedule(dissolving_);
		dissolving_ = node.schedule([this, passed = 0.0, shown = 0](double seconds) mutable {
			constexpr int last = 33;
			constexpr double duration = 1.14;
			passed += seconds;
			// The picture follows the time, not the count of frames: at 0.57 s half the duration
			// has passed and 16.5 is cut to 16. A slow frame may skip pictures, and min holds the
			// end at 33.
			int number = std::min(last, int(passed / duration * last));
			log("testShaderView:testClippingNode " + std::to_string(number));
			if (number <= shown)
				return;
			shown = number;
			std::string frame = format("dissolution5star_%02d.png", {number});
			log("testShaderView:testClippingNode===" + frame);
			stencil_->setSpriteFrame(frame);
			if (number == last)
				node.unschedule(dissolving_);
		});
	}

	void testSimpleShader()
	{
		auto main = child("nodeMain");
		auto picture = add(*main, "frame_public_hero_fire_test.png", {320, 300}, 2),
			 mask = add(*main, "dissolution_mask_test.png", {520, 300}, 2);
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("testShader"));
		log("testShaderView:testSimpleShader");
		// The shader reads the mask's texture directly; the mask sprite itself stands beside the
		// picture, at 520 against 320.
		state->set("_MaskTex", mask->getTexture());
		picture->setProgramState(state);
	}

	// One picture after another, however slow the frames are.
	void showTestAni()
	{
		log("testShaderView:showTestAni");
		if (!maskAni_) {
			maskAni_ = make<Sprite>("dissolution_mask_00.png");
			auto clip = make<ClippingNode>(maskAni_);
			clip->setAlphaThreshold(0.8);
			child("nodeMaskAni")->addChild(clip);
			add(*clip, "bg_public_29.png", {})->setContentSize(200, 200);
		}
		node.unschedule(stepping_);
		// A long frame still counts for one step, because waited goes back to 0 and carries no
		// rest over. With frames of 0.02 s every second one changes the picture.
		stepping_ = node.schedule([this, waited = 0.0, number = 0](double seconds) mutable {
			constexpr double shortest = 0.03;
			constexpr int last = 13;
			waited += seconds;
			if (waited < shortest)
				return;
			waited = 0;
			maskAni_->setSpriteFrame(format("dissolution_mask_%02d.png", {++number}));
			if (number == last)
				node.unschedule(stepping_);
		});
	}

	Ref<Sprite> stencil_, maskAni_;
	// 0 stands for nothing scheduled; the first start passes it to unschedule.
	Scheduler::Handle dissolving_ = 0, stepping_ = 0;
};

// A strip of light goes down the hero: only there he is seen.
class testMaskAni : public testPanel {
public:
	explicit testMaskAni(Node &layout)
		: testPanel(layout), state_(make<ProgramState>(ShaderUtil::getOrCreateProgram("spriteWGM")))
	{
		setIsHidePrePanel(false);
		auto hero = add(*child("nodeAni"), "Avatar_full_hero_10048.png", {director().screen().size.width / 2 - 300, 0});
		hero->setProgramState(state_);
		Ref<Texture> alpha = alphaTextureOf(hero->getTexture());
		if (alpha)
			log("maskTexture:getName() = " + alpha->name());
		state_->set("_isUsePkm", alpha ? 10.f : 0.f);
		// Without a separate alpha texture the hero's own goes in, so mask_texture is set in both
		// cases.
		state_->set("mask_texture", alpha ? alpha : hero->getTexture());
		on("btnAgain", [this] { startAni(); });
		startAni();
	}

private:
	void startAni()
	{
		node.unschedule(sweeping_);
		maskH_ = 1000;
		sweeping_ = node.schedule([this](double) { updateH(); });
	}
	void updateH()
	{
		// The step is per frame, not per second: the first call gives 990, and the 101st reaches
		// -10 and ends the run.
		maskH_ -= 10;
		// The box is passed in world coordinates as x, y, width and height. Converting both
		// corners takes the node's scale into account; for an unscaled node at the origin the
		// first box is 0, 990, 640, 125.
		Point low = node.toWorld({0, maskH_}), high = node.toWorld({640, maskH_ + 125});
		ZadaDSetProgramStateParam(
			state_, Value::list({Value::table({{"attr", "texture"}, {"name", "_Mask"}, {"value", "maskTest.png"}}),
								 Value::table({{"attr", "vec4"},
											   {"name", "_maskBox"},
											   {"value", Value::list({low.x, low.y, high.x - low.x, high.y - low.y})}})}));
		if (maskH_ < 0)
			node.unschedule(sweeping_);
	}

	Ref<ProgramState> state_;
	double maskH_ = 1000;
	Scheduler::Handle sweeping_ = 0;
};

class testMaskScroll : public testPanel {
public:
	explicit testMaskScroll(Node &layout) : testPanel(layout)
	{
		child<Button>("btn_back")->setClickCallback([this] { closePanel(); });
		child<Sprite>("Avatar_hero_full_0004")->setSpriteFrame("Avatar_monster_full_12010.png");
	}
};

// A bar that goes on into the next level, and a mask that runs over a picture.
class testBlankView : public testPanel {
public:
	explicit testBlankView(Node &layout) : testPanel(layout, true), bar_(child<ProgressBar>("prosperProgressBar"))
	{
		bar_->setPercent(0);
		// 240 of the 360 listed for level 8, about 66.7 percent, so the bar already stands where
		// testChangeAction begins.
		bar_->setPercent(240 / 3.6);
		on("btnTest", [this] {
			log("testBlankView:onBtnTestClick");
			testChangeAction();
		});
		on("btnShader", [this] { testShader(); });
	}

private:
	void testChangeAction()
	{
		// Indexed by level - 1 after a clamp to 1 to 10, so level 9 gives 400. Being static, the
		// table can be used by the lambda without a capture, even after this method has returned.
		static constexpr double levelValues[] = {80, 120, 160, 200, 240, 280, 320, 360, 400, 0};
		UIUtil::playBarChangeAction(
			{.bar = bar_,
			 .startLevel = 8,
			 .startValue = 240,
			 .toLevel = 9,
			 .toValue = 280,
			 .levelValue = [](int level) { return levelValues[std::clamp(level, 1, 10) - 1]; },
			 .maxLevel = 10},
			[](double value, double full, int level) {
				log(format("testBlankView:testChangeAction-updateFunc %s %s %s", {value, full, level}));
			},
			{}, "PathProperityUpdateProsperData");
	}

	void testShader()
	{
		auto place = child("nodeTest");
		place->removeAllChildren();
		auto mask = add(*place, "maskTest.png", {-212, 0});
		mask->setRotation(-90);
		mask->setVisible(false);
		auto picture = add(*place, "bg_public_29.png", {});
		picture->setMask(mask);
		picture->setMaskCascadeEx(true, true);
		// 43 steps of 10 take the mask from -212 to 218, where it stays. The callback holds a
		// plain reference, since a Ref would make the mask keep itself alive.
		mask->schedule([&mask = *mask](double) {
			if (mask.getPositionX() <= 212)
				mask.setPositionX(mask.getPositionX() + 10);
		});
	}

	Ref<ProgressBar> bar_;
};

// Five ways to lay one picture over another. The last of them are drawn as one picture with what stands behind.
class testBlend : public testPanel {
public:
	explicit testBlend(Node &layout) : testPanel(layout)
	{
		constexpr int group = 10086;
		auto grid = make<GridNode>();
		Size screen = director().screen().realSize;
		grid->setGridRect({0, 0, screen.width, screen.height});
		node.addChild(grid, 100, "Grid2"); // before the ground
		Ref<Node> screenLayer = child("screen_layer_group");
		screenLayer->setGroupID(group, true);
		screenLayer->moveTo(*grid);
		for (const char *member : {"group_hit_1", "group_hit_2", "group_cast"})
			child(member)->setGroupID(group);
		// These factors give source + ground * (1 - source): 0.5 over 0.5 becomes 0.75, so the
		// result lightens without passing 1.
		for (const char *lit : {"c2", "d1", "d2", "group_hit_1", "group_hit_2", "group_cast"})
			child(lit)->setBlendFunc({Blend::one, Blend::oneMinusSrcColor});
		const char *captions[] = {"正常(one, one_minus_src_alpha)", "叠加(one, one)",
								  "一个正常，一个屏幕(Screen:one, one_minus_src_color)",
								  "两个都是基于屏幕(Screen:one, one_minus_src_color)",
								  "两个都是基于屏幕(Screen:one, one_minus_src_color)\n同时加了后处理效果"};
		// A label that the layout lacks is passed over.
		for (int i = 0; i < 5; i++)
			if (auto label = node.find<Label>("labBlend" + std::to_string(i + 1)))
				label->setString(captions[i]);
	}
};

const Screen<testOutlineShader> outline{"testOutlineShader"};
const Screen<testShaderView> dissolving{"testShaderView"};
const Screen<testMaskAni> sweep{"testMaskAni"};
const Screen<testMaskScroll> scrolled{"testMaskScroll"};
const Screen<testBlankView> bars{"testBlankView"};
const Screen<testBlend> blends{"testBlend"};

} // namespace

} // namespace game::developer
