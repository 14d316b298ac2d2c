/*
 * Several small screens, each trying one ability of skeleton figures: drawing one into a picture,
 * stepping through a movement, exchanging skins and parts, hanging things on bones and copying.
 * Each makes or fetches its figure, hangs it into the scene and then drives it by a schedule, by
 * buttons or by a debug window. The two screens that exchange looks share PartScreen, which lays
 * out buttons from a table of keys and titles. The others keep their state to themselves.
 */
#include "app/common/helpers/animations.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/developer/FigureScreen.h"
#include "engine/debug/DebugGui.h"
#include "engine/draw/ClippingNode.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Particles.h"
#include "engine/draw/RenderTexture.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <imgui/imgui.h>

// What figures can do, apart from standing about: exchanged parts and skins, effects and masks on their bones, copies,
// pictures of them, and each frame of a movement by itself.
namespace game::developer {

namespace {

// --- a figure beside its own picture, taken anew each frame

class testRenderTexture : public FigureScreen {
public:
	explicit testRenderTexture(Node &layout) : FigureScreen(layout)
	{
		Size screen = screenSize();
		node.addChild(container_, 999, "container");
		container_->addChild(figure_);
		figure_->setPosition(screen.width / 2, 0);
		figure_->setAnimation(0, "idle", true);
		for (auto &[label, y] : {std::pair{caption("原始Spine"), screen.height * 0.85}, {second_, screen.height - 150}}) {
			label->setPosition(screen.width / 2, y);
			container_->addChild(label);
		}
		dragWith(child("touchNode"), container_, [this](const Touch &) { pause(); });
		update_ = node.schedule([this](double) { capture(); });
	}

private:
	static Ref<Label> caption(const char *text)
	{
		auto label = make<Label>();
		label->setString(text);
		return label;
	}

	// A time scale of 0 stops the figure, and capture() then returns at once, so the last picture
	// stays beside it.
	void pause()
	{
		isPaused_ = !isPaused_;
		figure_->setTimeScale(isPaused_ ? 0 : 1);
	}

	void capture()
	{
		if (isPaused_)
			return;
		// The size of the drawn box changes with the movement, so a new picture is made each time
		// and the last one has to go first.
		if (picture_)
			picture_->removeFromParent();
		const ScreenMetrics &screen = director().screen();
		double pixels = screen.contentScaleFactor;
		Rect box = figure_->getDrawnBox();
		// The picture is measured in pixels and rounded up, so that no edge is cut off: a width of
		// 100.3 at a factor of 2 needs 201 pixels.
		picture_ = make<RenderTexture>(int(std::ceil(box.width * pixels)), int(std::ceil(box.height * pixels)));
		picture_->setKeepMatrix(true);
		Point corner{box.x, box.y}; // the figure is drawn in its parent's space
		picture_->setVirtualViewport(corner, {0, 0, screen.realSize.width, screen.realSize.height},
									 {0, 0, screen.sizeInPixels.width, screen.sizeInPixels.height});
		// With a box from 300 to 500 and the figure at 400, the anchor is 0.5 and the picture
		// comes to x 300 - 200 * 0.5 = 200, which is 200 left of the figure.
		double anchor = (figure_->getPositionX() - box.x) / box.width; // so the copy stands one width to the left
		picture_->setPosition(box.x - box.width * (1 - anchor), box.y + box.height / 2);
		container_->addChild(picture_);
		second_->setPosition(picture_->getPositionX(), screenSize().height * 0.86);
		picture_->drawOnce(figure_);
		// Undoes the factor by which the picture was enlarged, so that the copy is as large as the
		// figure.
		picture_->setScale(1 / pixels);
	}

	Ref<Node> container_ = make<Node>();
	Ref<Skeleton> figure_ =
		make<Skeleton>("spine/action_hero_10030.skel", "spine/action_hero_10030.atlas", 0.7); // so that both fit
	Ref<Label> second_ = caption("RenderTexture Spine");
	Ref<RenderTexture> picture_;
	Scheduler::Handle update_ = 0;
	bool isPaused_ = false;
};
const Screen<testRenderTexture> pictures{"testRenderTexture", "testFigure"};

// --- a movement and its effect, frame by frame

class testSpine : public FigureScreen {
public:
	explicit testSpine(Node &layout) : FigureScreen(layout) {}

	void onInit(const Args &)
	{
		constexpr Point place{320, 300};
		figure_ = make<Skeleton>("spine/action_boss_30004.skel", "spine/action_boss_30004.atlas", 1);
		figure_->setScale(0.6);
		figure_->setPosition(place);
		// The figure has no time of its own; it moves only when show() advances it.
		figure_->setTimeScale(0);
		node.addChild(figure_, 100);
		// The effect may be missing; the figure is then stepped through alone.
		effect_ = ZadaDCreateCreatorNode("effect_attack_boss_30004");
		if (effect_) {
			effect_->setPosition(place);
			node.addChild(effect_, 100);
		}
		mark();
		show();
		addDebugWindow(*this, "testSpineTimeLine", [this] { window(); });
	}

private:
	// A line that stands on a bone, with sparks at its end.
	void mark()
	{
		auto holder = make<Node>();
		figure_->addChild(holder);
		figure_->attachToBone(holder, "bone61");
		// The holder follows the bone, while the line has its own turn of -80 degrees within it.
		// The sparks are children of the line and stand at (255, 25), its far end, so they turn
		// along with it.
		auto line = make<DrawNode>();
		line->setContentSize(255, 50);
		line->setRotation(-80);
		line->line({0, 0}, {255, 25}, {0, 255, 0});
		holder->addChild(line);
		auto sparks = ParticleSystem::named("particle/ef_particle_1007.plist");
		if (!sparks)
			return;
		sparks->setPosition(255, 25);
		sparks->setScale(2);
		line->addChild(sparks);
	}

	// In a loop the last frame is followed by the first and the other way round: with a maximum of
	// 52, 53 becomes 0 and -1 becomes 52. Otherwise the index stops at either end; the inner max()
	// keeps the upper bound from falling below 0, which std::clamp doesn't allow.
	void step(int by)
	{
		frameIndex += by;
		if (isLoop)
			frameIndex = frameIndex > maxFrameIndex ? 0 : frameIndex < 0 ? maxFrameIndex : frameIndex;
		else
			frameIndex = std::clamp(frameIndex, 0, std::max(0, maxFrameIndex));
		show();
	}

	void show()
	{
		// The movement is set anew for each frame and then advanced from its beginning, which is
		// what makes stepping backwards possible. Frame 30 at 60 frames a second lies at 0.5
		// seconds; a rate below 1 counts as 1, so nothing is divided by zero.
		figure_->setAnimation(0, "attack", isLoop);
		figure_->advance(double(frameIndex) / std::max(1, frameRate));
		// The effect's timeline is begun once, at the first show(), and from then on only held at
		// a frame. It is given the index itself, so the frame rate alters only the figure's
		// moment.
		if (effect_ && !action_)
			action_ = ZadaDPlayCreatorAnim(*this, {.target = effect_}).action;
		if (action_)
			action_->hold(frameIndex);
	}

	void window()
	{
		ImGui::SetNextWindowSize({400, 300}, ImGuiCond_FirstUseEver);
		if (ImGui::Begin("spine播放控制测试")) {
			ImGui::InputInt("帧率（每秒帧数）", &frameRate);
			ImGui::InputInt("总帧数", &maxFrameIndex);
			ImGui::SameLine();
			ImGui::Text("当前：%d", frameIndex);
			ImGui::Separator();
			// A single step also ends any playing, in either direction.
			if (button("上一帧", false))
				playState = 0, step(-1);
			ImGui::SameLine();
			// Pressing the lit button stops, and pressing the other one turns the direction round.
			if (button("向前播放", playState == -1))
				playState = playState == -1 ? 0 : -1;
			ImGui::SameLine();
			if (button("向后播放", playState == 1))
				playState = playState == 1 ? 0 : 1;
			ImGui::SameLine();
			if (button("下一帧", false))
				playState = 0, step(1);
			ImGui::SameLine();
			ImGui::Checkbox("循环", &isLoop);
		}
		ImGui::End();
		// Playing moves by one frame for each call of window(), so the rate typed above doesn't
		// set its speed. This stands after End() and goes on while the window is collapsed.
		if (playState != 0)
			step(playState);
	}

	// The colour is pushed and popped by the same argument, so the two stay in balance even though
	// the caller changes playState after a press.
	static bool button(const char *title, bool isLit)
	{
		if (isLit)
			ImGui::PushStyleColor(ImGuiCol_Button, {0.165f, 0.525f, 0.75f, 1});
		bool pressed = ImGui::Button(title);
		if (isLit)
			ImGui::PopStyleColor();
		return pressed;
	}

	Ref<Skeleton> figure_;
	Ref<Node> effect_;
	Ref<Timeline> action_;
	// The maximum is the last index that can be shown, so 52 means 53 frames, counted from 0. The
	// play state is the step for each call: -1, 0 or 1.
	int frameIndex = 0, frameRate = 60, maxFrameIndex = 52, playState = 0;
	bool isLoop = true;
};
const Screen<testSpine> frames{"testSpine", "testFigure"};

// --- parts and skins

struct Part {
	const char *key, *title;
};
// The keys go to replacePart() as they are, except "All", which onTouch_Replace() treats as the
// whole skin.
constexpr Part parts[] = {{"All", "切换所有"},
						  {"left-shoulder", "左肩"},
						  {"left-arm", "左臂"},
						  {"spear", "矛"},
						  {"left-hand", "左手"},
						  {"left-foot", "左脚"},
						  {"left-lower-leg", "左小腿"},
						  {"left-upper-leg", "左上腿"},
						  {"neck", "颈部"},
						  {"torso", "躯干"},
						  {"pelvis", "骨盆"},
						  {"right-foot", "右脚"},
						  {"right-lower-leg", "右小腿"},
						  {"undie-straps", "绑带"},
						  {"undies", "内衣"},
						  {"right-upper-leg", "右上腿"},
						  {"head", "头"},
						  {"right-shoulder", "右肩"},
						  {"right-arm", "右臂"},
						  {"right-hand-thumb", "右手拇指"},
						  {"dagger", "匕首"},
						  {"right-hand", "右手"},
						  {"shield", "盾牌"}};
// Skins and movements share one table; the press handler tells them apart by the beginning of the
// title, so a new movement needs the same prefix.
constexpr Part looksAndMoves[] = {{"hero_10044", "hero_10044"},
								  {"monster_20066", "monster_20066"},
								  {"monster_20067", "monster_20067"},
								  {"attack", "动作attack"},
								  {"happy", "动作happy"},
								  {"hit", "动作hit"},
								  {"idle", "动作idle"},
								  {"ready", "动作ready"},
								  {"skill", "动作skill"}};

class PartScreen : public FigureScreen {
protected:
	using FigureScreen::FigureScreen;
	// Four buttons stand in a row, centred on the screen. Button 5 is in row 1 and column 1: its x
	// is (1 - 1.5) * 155 = -77.5 from the middle, its y 55 below the first row. The closures keep
	// pointers into the list, so it has to outlive the buttons, as the constant tables above do.
	template <size_t count> void createBtn(const Part (&list)[count], double startHeight, std::function<void(const Part &)> press)
	{
		constexpr Size cell{155, 55};
		constexpr int maxRow = 4;
		for (int i = 0; i < int(count); i++)
			addButton({screenSize().width / 2 + (i % maxRow - 1.5) * cell.width, startHeight - i / maxRow * cell.height + 25},
					  {150, 50}, list[i].title, [press, part = &list[i]] { press(*part); });
	}
};

class testSpineReplace : public PartScreen {
public:
	explicit testSpineReplace(Node &layout) : PartScreen(layout)
	{
		Size screen = screenSize();
		figure_->setScale(0.9);
		figure_->setPosition(screen.width / 2, screen.height * 0.4);
		// This is the skin that a missing entry in isWoman_ stands for, since the map gives false
		// for a new key.
		figure_->setSkin("goblin");
		node.addChild(figure_, 1);
		playAnimation(*figure_, "walk");
		figure_->advance(0);
		createBtn(parts, screen.height * 0.3, [this](const Part &part) { onTouch_Replace(part.key); });
		addButton({screen.width * 0.85, screen.height * 0.95}, {150, 50}, "国王", [] { gUIMgr->show("testSpineReplaceGW"); });
	}

private:
	void onTouch_Replace(const std::string &key)
	{
		// Each touch turns the part to the other skin, so the first one always leads to
		// "goblingirl".
		bool isWoman = !isWoman_[key];
		isWoman_[key] = isWoman;
		std::string skin = isWoman ? "goblingirl" : "goblin";
		if (key != "All")
			return figure_->replacePart(skin, key);
		// After a change of the whole skin the notes of all parts are brought into line. If the
		// head alone was changed and "All" is then pressed for the first time, everything wears
		// "goblingirl", and the next touch on the head gives "goblin".
		figure_->setSkin(skin);
		for (auto &part : parts)
			isWoman_[part.key] = isWoman;
	}

	Ref<Skeleton> figure_ = make<Skeleton>("testSpine/goblins-pro.json", "testSpine/goblins.atlas", 1);
	std::map<std::string, bool> isWoman_; // which of the two skins each part wears
};
const Screen<testSpineReplace> exchange{"testSpineReplace", "testFigure"};

class testSpineReplaceGW : public PartScreen {
public:
	explicit testSpineReplaceGW(Node &layout) : PartScreen(layout)
	{
		Size screen = screenSize();
		figure_->setPosition(screen.width / 2, screen.height * 0.2 + 60);
		figure_->setSkin("hero_10044");
		node.addChild(figure_, 1);
		playAnimation(*figure_, "idle");
		figure_->advance(0);
		// A change of skin leaves the running movement alone, and a new movement keeps the skin.
		createBtn(looksAndMoves, screen.height * 0.15, [this](const Part &part) {
			if (std::string_view(part.title).starts_with("动作"))
				playAnimation(*figure_, part.key);
			else
				figure_->setSkin(part.key);
		});
	}

private:
	Ref<Skeleton> figure_ = make<Skeleton>("testSpine/action_hero_10044.skel", "testSpine/action_hero_10044.atlas", 0.8);
};
const Screen<testSpineReplaceGW> skins{"testSpineReplaceGW", "testFigure"};

// --- what hangs on bones

class testSpineAttachEffect : public FigureScreen {
public:
	explicit testSpineAttachEffect(Node &layout) : FigureScreen(layout) {}

	void onInit(const Args &)
	{
		auto testNode = make<Node>();
		testNode->setPosition(150, 100);
		testNode->setScale(0.7);
		node.addChild(testNode, 100, "testNode");
		constexpr const char *name = "action_hero_10011";
		auto figure = make<Skeleton>("spine/" + std::string(name) + ".skel", "spine/" + std::string(name) + ".atlas", 1);
		// Nothing is on the track yet, so the queued movement is the first to play.
		figure->addAnimation(0, "skill", true);
		figure->setPosition(240, 300);
		testNode->addChild(figure, 100, name);

		auto holder = make<Node>();
		figure->addChild(holder);
		figure->attachToBone(holder, "bone_attach_3");
		burn(*holder, "effect_display_hero_10011_02");

		// what burns at one hand isn't seen before the breast
		std::vector<Point> corners;
		// The corners come as one flat row of x and y: 0, 0, 10, 0, 10, 20 makes three points.
		// They are read once; from then on it is the bone that moves the shape.
		auto flat = figure->getBoundingBoxVertices("box_attach_2", "box_attach_2");
		for (size_t i = 0; i + 1 < flat.size(); i += 2)
			corners.push_back({flat[i], flat[i + 1]});
		auto shape = make<DrawNode>();
		shape->polygon(corners, {255, 0, 0, 51}, {0, 255, 0, 255}, 1);
		auto cliperNode = make<ClippingNode>(shape);
		// Inverted, the shape hides what lies within it instead of what lies outside.
		cliperNode->setInverted(true);
		figure->addChild(cliperNode, 0, "cliperNode");
		figure->attachToBone(shape, "bone_attach_2");
		// The hand hangs in the clipping node, so that the mask applies to its effect, but follows
		// its own bone. The mask follows another one, and so the two move independently.
		auto hand = make<DrawNode>();
		cliperNode->addChild(hand);
		figure->attachToBone(hand, "bone_attach_1");
		burn(*hand, "effect_display_hero_10011_01");
	}

private:
	// Does nothing when the effect can't be made, so the figure also shows without it.
	void burn(Node &on, const char *effect)
	{
		if (auto made = ZadaDCreateCreatorNode(effect)) {
			on.addChild(made);
			ZadaDPlayCreatorAnim(*this, {.target = made});
		}
	}
};
const Screen<testSpineAttachEffect> attached{"testSpineAttachEffect", "testFigure"};

// The layout's figure moves once, its copy for ever, but for a second in which it stands.
class testSpineUIEfx : public FigureScreen {
public:
	explicit testSpineUIEfx(Node &layout) : FigureScreen(layout) {}

	void onInit(const Args &)
	{
		constexpr const char *movement = "action_ui_report_10003";
		auto figure = child<Skeleton>("action_ui_report_03");
		figure->setAnimation(0, movement, false);
		Ref<Node> copy = figure->clone();
		copy->setPositionY(360);
		node.addChild(copy, 100, "spineCloned");
		// The copy comes back as a plain node; the cast relies on the copy of a skeleton being a
		// skeleton itself.
		auto &cloned = static_cast<Skeleton &>(*copy);
		cloned.setAnimation(0, movement, true);
		// The closures hold a reference to the copy, so it still exists when they run. It stands
		// from the third second to the fourth and then goes on.
		node.after(3, [copy] { copy->pause(); });
		node.after(4, [copy] { copy->resume(); });
	}
};
const Screen<testSpineUIEfx> cloned{"testSpineUIEfx"};

} // namespace

} // namespace game::developer
