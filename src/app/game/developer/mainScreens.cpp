/*
 * Gives developers a set of separate screens, most of which do their work in the constructor and
 * in the button callbacks set up there. The city and skin screens act on views that are open
 * elsewhere: they look them up by name in gUIMgr at the moment of a click and cope with their
 * absence. The others build or change nodes within their own layout, to try a map's movement,
 * resource animations, clipping, a looping clip and labels drawn in groups.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/ui/SkinMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/widgets/mapMoveOrZoomMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/constdef/SkinDef.h"
#include "app/game/commonView/effects/GlobalAniMgr.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/mainCity/MainCity.h"
#include "app/game/mainCity/MainCityView.h"
#include "engine/base/Format.h"
#include "engine/draw/ClippingNode.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/Groups.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Timeline.h"
#include "engine/media/FigurePages.h"
#include "engine/media/Skeleton.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

// What developers do to the main screens: the city's decorations one by one, its bars' looks; and some that try a map, a miracle,
// a clip.
namespace game::developer {

namespace {

// Takes away or makes anew what lives in the open city.
class testMainCity : public testPanel {
public:
	explicit testMainCity(Node &layout) : testPanel(layout)
	{
		// The panel below stays in view, so the effect of a button on the city can be seen.
		setIsHidePrePanel(false);
		using Operation = void (*)(MainCity &city);
		// The lambdas capture nothing and so convert to plain function pointers. Each is given the
		// city at the click, so none holds on to one that may have been closed.
		const std::pair<const char *, Operation> operations[] = {
			{"瀑布位置集中", [](MainCity &city) { placeWaterfalls(city, {300, 1100}, {300, 1100}); }},
			{"瀑布位置还原", [](MainCity &city) { placeWaterfalls(city, {1565, 656}, {100, 560}); }},
			{"瀑布移除",
			 [](MainCity &city) {
				 removeFrom(*city.child("nodeEffect"), [](auto &name) { return name.starts_with("vfx_mainCity_waterfall"); });
			 }},
			{"瀑布添加", [](MainCity &city) { city.initWaterfallVideo(); }},
			{"shader移除", removeShaders},
			{"shader添加",
			 [](MainCity &city) {
				 // What is there is removed first, so pressing this twice does not leave two sets.
				 removeShaders(city);
				 city.initWater();
				 city.initCloud();
				 city.initWaterfallShader();
			 }},
			{"船spine移除",
			 [](MainCity &city) {
				 removeFrom(*city.child("nodeEffect"), [](auto &name) { return name.find("nodeSpine") != name.npos; });
			 }},
			{"船spine添加", [](MainCity &city) { city.initBoats(); }},
			{"鸟移除",
			 [](MainCity &city) {
				 // The animator is reached through its own pointer, which may be null; the birds
				 // that are children of layer02 are found by a part of their name.
				 if (city.animator)
					 city.animator->removeFromParent();
				 removeFrom(*city.child("layer02"), [](auto &name) { return name.find("flying") != name.npos; });
			 }},
			{"鸟添加", [](MainCity &city) { city.initBirds(); }}};
		double y = director().screen().realSize.height - 170;
		for (auto [title, operation] : operations) {
			auto button = make<Button>("btn_public_29.png");
			button->setContentSize(200, 50);
			button->setTitleText(title);
			// The step is taken before the position is used: the first button is 224 below the
			// top, the tenth 710. At a height of 50 this leaves gaps of 4.
			button->setPosition(120, y -= 54);
			// The init capture copies the function pointer out of the structured binding, which
			// ends with the loop step.
			button->setClickCallback([operation = operation] {
				// A view that is not open and one of another class both end up as null here, and
				// the message is shown.
				auto city = dynamic_cast<MainCityView *>(gUIMgr->getByName("MainCityView").get());
				if (city)
					operation(*city->mainCity);
				else
					ZadaDShowMsgTip("主城未展示");
			});
			node.addChild(button, 1);
		}
	}

private:
	template <class Fits> static void removeFrom(Node &parent, Fits fits)
	{
		// The loop runs over a copy of the list, because removeFromParent() changes the parent's
		// own. The Refs in the copy also keep each child alive until the loop is over.
		for (const Ref<Node> &child : NodeList(parent.getChildren()))
			if (fits(child->getName()))
				child->removeFromParent();
	}
	static void removeShaders(MainCity &city)
	{
		// Children of nodeEffect without a name are what this takes away, so a node added there
		// must be named if it is to survive.
		removeFrom(*city.child("nodeEffect"), [](auto &name) { return name.empty(); });
		city.child("nodeSky")->removeAllChildren();
	}
	static void placeWaterfalls(const MainCity &city, Point first, Point second)
	{
		// A waterfall that is not in the city at the moment is skipped.
		for (auto [name, at] : {std::pair("vfx_mainCity_waterfall01", first), std::pair("vfx_mainCity_waterfall02", second)})
			if (auto fall = city.node.find(name))
				fall->setPosition(at);
	}
};

class testMainSkin : public testPanel {
public:
	explicit testMainSkin(Node &layout) : testPanel(layout)
	{
		Size screen = director().screen().size;
		double y = screen.height - 245;
		for (std::string_view skin : {SkinDef::SkinMainType::MainSkin01, SkinDef::SkinMainType::MainSkin02})
			addButton({screen.width / 2, y -= 60}, std::string(skin),
					  [this, skin = std::string(skin)](Button &) { setCurSkin(skin); });
		// The title names what the next press will do. It is worked out from the flag in
		// gGlobalVal, not from a field of this panel, so it is right when the panel is opened
		// again while the bars are hidden.
		addButton({screen.width / 2, 130}, isHidden() ? "显示MainUI" : "隐藏MainUI", [](Button &button) {
			// The flag is turned first; the title and the opacities below then read the new state.
			gGlobalVal->gCheatFlag.set("testMainIsHide", !isHidden());
			button.setTitleText(isHidden() ? "显示MainUI" : "隐藏MainUI");
			for (const char *bar : {"MainTopView", "MainBottomView", "MainMenuView", "BountyChestMainView"})
				if (auto view = gUIMgr->getByName(bar))
					view->node.setOpacity(isHidden() ? 0 : 255), view->node.setCascadeOpacityEnabledEx(true);
		});
		// On opening, the skin in use is only shown and written back. The message belongs to
		// setCurSkin(), which runs on a press.
		updateCurSkin(SkinMgr::getSkinSubType());
	}

private:
	static bool isHidden() { return gGlobalVal->gCheatFlag["testMainIsHide"].toBool(); }

	void addButton(Point at, const std::string &title, std::function<void(Button &)> act)
	{
		auto button = make<Button>("btn_public_29.png");
		button->setContentSize(200, 55);
		button->setAnchorPoint({0.5, 0.5});
		button->setTitleText(title);
		button->setPosition(at);
		// The button is captured by reference, so its own callback does not hold it. The extra
		// lambda lets act receive the button it was pressed on, to change its title for instance.
		button->setClickCallback([act, &button = *button] { act(button); });
		node.addChild(button, 1);
	}
	void updateCurSkin(const std::string &skin)
	{
		current_ = skin;
		child<Label>("labSkin")->setString("当前皮肤：" + skin);
		SkinMgr::setSkinSubType(skin);
	}
	void setCurSkin(const std::string &skin)
	{
		// Pressing the skin already in use does nothing, not even a message.
		if (skin == current_)
			return;
		updateCurSkin(skin);
		ZadaDShowMsgTip(format("设置皮肤%s成功，重启或切换场景后生效", {skin}));
	}
	std::string current_;
};

// A map that glides to a mark on it, which leads to another screen.
class testChapterView : public testPanel {
public:
	explicit testChapterView(Node &layout) : testPanel(layout)
	{
		on("btnBattle", [this] { closePanel(); });
		on("nodePos", [] { gUIMgr->show("testSectionView"); });
		auto map = child("content");
		auto &mover = mapMoveOrZoomMgr::create(*map, {.zorder = 0});
		mover.setScaleMaxAndMin(1.2, 0.7); // while fingers are on it
		Point mark = child("nodePos")->getPosition(), middle = director().screen().centre();
		map->setScale(0.8);
		map->setPosition(middle);
		// The map starts centred at 0.8 and keeps that scale while it glides for 0.2 seconds, so
		// only its position changes. The mark's position was read above in the map's own
		// coordinates.
		mover.moveMapByTarget(middle, mark, {.duration = 0.2, .scale = 0.8});
	}
};

class testSectionView : public testPanel {
public:
	explicit testSectionView(Node &layout) : testPanel(layout)
	{
		child<Button>("btn_back")->setClickCallback([this] { closePanel(); });
	}
};

// Makes a new sprite on each call, because testMask() needs the shape twice under different
// parents: once to clip with and once to be seen.
Ref<Sprite> recruitShape()
{
	auto shape = make<Sprite>("maskBgRecruit.png", Size{618, 284});
	shape->setMiddle({20, 20, 160, 160});
	return shape;
}

// Miracles, and a film that is seen within a shape only.
class testMiracle : public testPanel {
public:
	explicit testMiracle(Node &layout) : testPanel(layout, true)
	{
		const char *titles[] = {"十倍金币", "十倍粮食", "十倍兵力"};
		for (int kind = 1; kind <= 3; kind++) {
			auto button = child<Button>("btn_Miracle" + std::to_string(kind));
			button->setTitleText(titles[kind - 1]);
			constexpr int64_t won[] = {ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT};
			// Kinds count from 1 and the arrays from 0, so kind 1 gives GOLD, 2 FOOD and 3 FEAT.
			// The resource is looked up now and stored in the callback, and the button is kept as
			// a bare pointer so that it does not hold itself.
			button->setClickCallback([this, kind, button = button.get(), id = won[kind - 1]] {
				gUIContext->call("testMiracle" + std::to_string(kind), GlobalAniMgr::tabShowMiracleAni(kind, Ref<Node>(&node)));
				Node &scene = director().scene();
				// The button's position is relative to its parent, so the parent converts it to
				// the world coordinates in which the pieces fly.
				Point from = director().screen().centre(), to = button->getParent()->toWorld(button->getPosition());
				GlobalAniMgr::playMiracleCollectResAni(*this, scene, from, to, id);
			});
		}
		child<Label>("text_test1")->setString("abcddefghijklmn");
		child<Label>("text_test2")->setString("空白退出");
		auto original = child<Button>("testCloneBtn");
		original->setTitleText("本体");
		// clone() hands back a plain node, and the cast relies on the copy of a Button being a
		// Button. The title is changed after cloning, so two different titles show that the copy
		// has its own.
		Ref<Button> copy(static_cast<Button *>(original->clone().get()));
		copy->setTitleText("克隆");
		copy->setPosition(original->getPosition() - Point{0, 60});
		original->getParent()->addChild(copy);
		on("btnReward", [this] { initSpine(); });
		testMask();
	}

private:
	void testMask()
	{
		auto clip = make<ClippingNode>(recruitShape());
		// What is below the clip shows only where the shape's alpha is above 0.8, so its soft rim
		// cuts the film off.
		clip->setAlphaThreshold(0.8);
		auto place = child("testMaskNode"), moving = child("nodeBgAni");
		place->addChild(clip, 1, "cliperNode");
		// The node moves from its place in the layout to the clip. The Ref in moving keeps it
		// alive in between, and its position is reset because it was relative to the old parent.
		moving->removeFromParent(false);
		moving->setPosition(0, 0);
		clip->addChild(moving);
		auto video = videoMgr->newVideo(*this, {.name = {"recruit_pool_fire"}, .isLoop = true});
		video->setSpeed(10, 7);
		video->setBlendFunc(Blend::additive());
		moving->addChild(video);
		// The same shape, not clipped and 300 lower, to compare the film's outline with.
		auto shown = recruitShape();
		shown->setPosition(0, -300);
		place->addChild(shown);
	}

	void initSpine()
	{
		// Being static, the two names can be used in the callback without being captured.
		static constexpr const char *file = "spineEffect/action_ui_common_reward.skel",
									*atlas = "spineEffect/action_ui_common_reward.atlas";
		preloadSkeleton(*this, file, atlas, [this] {
			auto reward = make<Skeleton>(file, atlas);
			reward->setAnimation(0, "idle4", false);
			auto place = child("nodeSpine");
			// Pressing the button again replaces the figure instead of putting a second one over
			// it.
			place->removeAllChildren();
			place->addChild(reward);
		});
	}
};

// A bar that a clip shakes without end.
class testShake : public testPanel {
public:
	explicit testShake(Node &layout) : testPanel(layout)
	{
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		child<Button>("btnClose")->setMovableClickDisabled(true);
		child<Label>("txtTitle")->setString("A clip");
		auto middle = make<Node>();
		middle->setPosition(director().screen().centre());
		node.addChild(middle, 1000, "node");
		auto bar = make<ColorLayer>(Color{255, 255, 255, 255}, Size{200, 500});
		// Without this the anchor set next would not count, and the bar would not be centred on
		// middle.
		bar->setAnchorHonoured(true);
		bar->setAnchorPoint({0.5, 0.5});
		middle->addChild(bar, 0, "layer");
		auto manager = make<AnimationManager>();
		node.addChild(manager, 1000);
		// If the clip cannot be added there is no animation to ask for, and the bar just stands
		// still.
		if (!manager->addClip(files().read("clips/testShake.json")))
			return;
		auto shaking = manager->getAnimation("testShake");
		shaking->setWrapMode(Timeline::Wrap::loop);
		bar->run(shaking);
	}
};

// Letters that are drawn together, in one go, where their group's anchor stands.
class testFontBatch : public testPanel {
public:
	explicit testFontBatch(Node &layout) : testPanel(layout)
	{
		constexpr int group = 70001;
		auto fonts = make<Node>();
		// The true makes this node the anchor of the group. The labels join with the number alone
		// and are then drawn here, not at their own place in the tree.
		fonts->setGroupID(group, true);
		node.addChild(fonts, 1, "fonts");
		for (auto &text : child("LabelContainer")->getChildren()) {
			// The container may hold other nodes too; the cast gives null for them and they are
			// passed over.
			auto label = Ref<Label>(dynamic_cast<Label *>(text.get()));
			if (!label)
				continue;
			label->setString("Label标签1238pg");
			label->setDebugBounds(true);
			label->enableOutline({255, 0, 0, 255}, 2);
			label->enableShadow({23, 35, 68, 255}, {5, -5}, 5);
			label->setGroupID(group);
		}
		for (const char *name : {"lab1", "lab2", "lab3"})
			child<Label>(name)->setString(name);
		// A member of the group that is itself hidden, next to those that are shown.
		child("labelShrink")->setGroupID(group);
		child("labelShrink")->setVisible(false);
	}
};

class testGroupBug : public testPanel {
public:
	explicit testGroupBug(Node &layout) : testPanel(layout)
	{
		child<Label>("lab01")->setString("lab01 无合批");
		child<Label>("lab02")->setString("lab02 合批 501");
		child<Label>("lab03")->setString("lab03 代码合批 502");
		// Only this label gets its group from code, by name; for the other two, just the text is
		// set here.
		child("lab03")->setGroupID(director().groups().named("mainMenu03"));
	}
};

const Screen<testMainCity> city{"testMainCity"};
const Screen<testMainSkin> skins{"testMainSkin"};
const Screen<testChapterView> chapter{"testChapterView"};
const Screen<testSectionView> section{"testSectionView"};
const Screen<testMiracle> miracle{"testMiracle"};
const Screen<testShake> shake{"testShake", "testCreatorWidget"};
// The plain testPanel is enough here: this screen adds no behaviour of its own.
const Screen<testPanel> tiled{"testSpriteTiled"};
const Screen<testFontBatch> batch{"testFontBatch"};
const Screen<testGroupBug> groups{"testGroupBug"};

} // namespace

} // namespace game::developer
