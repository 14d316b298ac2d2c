/*
 * Lists the videos by name, narrowed by a filter, and plays the tapped one with the chosen loop,
 * stop, gray and frame settings. The buttons change flags, configure() hands them to the video,
 * and step() either runs on or holds a single frame. On every tick follow() reads the frame back
 * into frame_, so step() goes on from what is on screen. The timeline works the other way round
 * and holds the video at the place of the finger.
 */
#include "app/constdef/SoundDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/axes.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/base/Format.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/debug/DebugGui.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <imgui/imgui.h>
#include <memory>

// Plays any video, at once or frame by frame.
namespace game::developer {

namespace {

// Where a video is looked at. A finger beside it moves it.
void makeMovable(Node &touched, const Ref<Node> &stage)
{
	// Casting to a reference throws if the node is not a Widget, so a wrong layout shows up at
	// once.
	auto &area = dynamic_cast<Widget &>(touched);
	area.setTouchEnabled(true);
	// The last point lives in shared memory, since a lambda that is not mutable cannot change its
	// own captures. It is renewed on each move, so the stage shifts by steps and not by the whole
	// way since the start.
	area.addTouchEventListener([stage = stage.get(), last = std::make_shared<Point>()](Widget &widget, TouchPhase phase) {
		if (phase == TouchPhase::began)
			*last = widget.getTouchBeganPosition();
		if (phase != TouchPhase::moved)
			return;
		Point now = widget.getTouchMovePosition();
		stage->setPosition(stage->getPosition() + now - *last);
		*last = now;
	});
}

class videoRow : public View {
public:
	using Record = std::string;
	using View::View;
	void init(const std::string &name, int) { child<Label>("lab")->setString(name); }
};

class testVideo : public testPanel {
public:
	explicit testVideo(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		makeMovable(*child("touchNode"), child("stage"));
		addAxes(*child("stage"));
		child<EditBox>("inputFilter")->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				showNames();
		});
		showNames();
		flips("btnLoop", isLoop_);
		flips("btnStop", isStop_);
		flips("btnGray", isGray_);
		flips("btnFrame", isFrame_);
		showStates();
		on("btnNext", [this] { step(); });
		child<Slider>("timeline")->addSliderEventListener([this](Slider &slider, SliderEvent) { seek(slider.getPercent()); });
		node.schedule([this](double) { follow(); });
		addDebugWindow(*this, "testVideo", [this] { drawWindow(); });
	}

private:
	void showNames()
	{
		std::string pattern = child<EditBox>("inputFilter")->getString();
		std::vector<std::string> names = videoNames();
		// An empty filter keeps all names in rising order. With a filter, the names that match are
		// listed in falling order.
		std::erase_if(names, [&](auto &name) { return !pattern.empty() && !fuzzyMatch(pattern, name); });
		std::ranges::sort(names);
		if (!pattern.empty())
			std::ranges::reverse(names);
		auto list = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
		list->updateScrollView(
			cellsOf<videoRow>(child("rowVideo"), std::move(names), [this](videoRow &cell, const std::string &name, int) {
				static_cast<Button &>(cell.node).setClickCallback([this, name] { play(name); });
			}));
		list->_jumpIndexToTop();
	}

	void flips(const char *name, bool &state)
	{
		on(name, [this, &state] {
			state = !state;
			showStates();
			configure();
			// Comparing addresses tells which flag was flipped. A change of frame mode needs a
			// step, to hold the video or let it run on; configure() comes first so that loop and
			// pause already fit.
			if (&state == &isFrame_)
				step();
		});
	}

	void showStates()
	{
		// The titles name what a tap will do, not the present state.
		child<Button>("btnLoop")->setTitleText(isLoop_ ? "取消循环播放" : "设置循环播放");
		child<Button>("btnStop")->setTitleText(isStop_ ? "取消播完停住" : "设置播完停住");
		child<Button>("btnFrame")->setTitleText(isFrame_ ? "停止逐帧播放" : "开始逐帧播放");
		child<Button>("btnGray")->setTitleText(isGray_ ? "取消变灰" : "变灰");
		child("btnNext")->setVisible(isFrame_);
	}

	void play(const std::string &name)
	{
		if (video_)
			video_->removeFromParent();
		video_ = videoMgr->newVideo(*this, {.name = {name}});
		video_->setCompleteCallback(*this, [this, ended = video_.get()] {
			// The old pointer is compared and never followed: a video that was replaced must not
			// remove its successor when it ends. In stop and frame mode the finished video stays.
			if (isStop_ || isFrame_ || video_.get() != ended)
				return;
			video_->removeFromParent();
			video_ = nullptr;
		});
		child("placeVideo")->addChild(video_, 10);
		tint();
		// With -1, step() starts at frame 0 in both modes.
		frame_ = -1;
		configure();
		step();
	}

	// Called from play() alone, so a change of gray or of the numbers shows with the next video.
	// Gray goes before typed numbers.
	void tint() // gray, or as it is typed
	{
		std::array<std::optional<int>, 3> typed;
		// Text that is no number leaves its place empty. The rest is held within -180 and 180 and
		// cut to a whole number: 200 becomes 180, and -3.7 becomes -3.
		for (size_t i = 0; i < typed.size(); i++)
			if (double number = Value(child<EditBox>(std::array{"inputH", "inputS", "inputL"}[i])->getString()).toReal(NAN);
				std::isfinite(number))
				typed[i] = int(std::clamp(number, -180.0, 180.0));
		if (!isGray_ && !typed[0] && !typed[1] && !typed[2])
			return;
		if (!isGray_)
			video_->setHsl(typed[0].value_or(0), typed[1].value_or(0), typed[2].value_or(0));
		video_->setGray(true);
	}

	void configure()
	{
		if (!video_)
			return;
		// Frame mode overrides looping and pauses at the end, whatever the other two flags say.
		video_->setLoop(isLoop_ && !isFrame_);
		video_->setPlayCompletePause(isStop_ || isFrame_);
	}

	void step() // one frame further, or on to the end
	{
		if (!video_)
			return;
		isHeld_ = false;
		// Stops at the last frame: with 10 frames, a step from 9 stays at 9.
		if (isFrame_)
			return hold(std::min(frame_ + 1, video_->getFrameCount() - 1));
		// Takes back the frame that hold() had set; otherwise play goes on from frame_.
		video_->setPlayFrame(-1);
		video_->seekFrame(std::max(frame_, 0));
		video_->start();
	}

	void hold(int frame)
	{
		frame_ = frame;
		video_->stop();
		video_->setPlayCompletePause(true);
		// The same frame is given to both calls, so that the video stands still on it.
		video_->seekFrame(frame);
		video_->setPlayFrame(frame);
		video_->start();
	}

	void seek(int percent)
	{
		int last = video_ ? video_->getFrameCount() - 1 : 0;
		// Covers both no video and a video of a single frame, which has nothing to seek.
		if (last <= 0)
			return;
		// The stop flag is set as well, so that the end callback does not remove the held video.
		// It stays set until its button is tapped.
		isHeld_ = isStop_ = true;
		showStates();
		video_->setLoop(false);
		// With 100 frames, 50 percent gives 49.5 and so frame 50; 100 percent gives the last, 99.
		hold(int(std::ceil(percent * last / 100.0)));
	}

	void follow()
	{
		if (!video_)
			return;
		int last = video_->getFrameCount() - 1;
		frame_ = video_->getCurrentFrame();
		std::string_view codec = membersOf<SoundDef::VideoCodecType>().name(video_->getCodec());
		Size size = video_->getContentSize();
		child<Label>("labInfo")->setString(format("名称：%s\n帧数：%s/%s\n内存：%0.1f MB\nSize：%s, %s\n类型：%s",
												  {video_->getName(), frame_, last, video_->getUsedBytes() / 1024.0 / 1024,
												   int(size.width), int(size.height), std::string(codec)}));
		// Writing back while held would push the ball away: 50 percent of 99 leads to frame 50,
		// which rounds up to 51 percent. The test on last also avoids dividing by zero.
		if (last > 0 && !isHeld_) // else the finger has the ball
			child<Slider>("timeline")->setPercent(std::ceil(frame_ * 100.0 / last));
	}

	void drawWindow()
	{
		// Size and place count for the first use alone, so a window moved by hand stays where it
		// was put.
		ImGui::SetNextWindowSize({300, 200}, ImGuiCond_FirstUseEver);
		ImGui::SetNextWindowPos({325, 300}, ImGuiCond_FirstUseEver);
		if (ImGui::Begin("技能编辑d###skillEffectEditor")) {
			ImGui::TextUnformatted("视频预览旋转:");
			// The drag field returns true when its value changes, so the node is turned just then.
			// These settings sit on the parent nodes and carry over to the next video.
			if (ImGui::DragFloat("##id_testVideo_nodeRotation", &rotation_))
				child("placeTurned")->setRotation(rotation_);
			ImGui::TextUnformatted("视频预览偏移(nodeAniOffset):");
			if (ImGui::DragFloat2("##id_testVideo_nodeAniOffset", offset_.data()))
				child("placeVideo")->setPosition(offset_[0], offset_[1]);
			ImGui::TextUnformatted("视频预览偏移(nodeAniScale):");
			if (ImGui::DragFloat2("##id_testVideo_nodeAniScale", scale_.data(), 0.01f))
				child("placeVideo")->setScale(scale_[0], scale_[1]);
		}
		// ImGui wants End() after each Begin(), even when Begin() returns false.
		ImGui::End();
	}

	// Null before the first play and after a finished video has been removed, so what uses it
	// checks first.
	Ref<VideoSprite> video_;
	int frame_ = -1;
	bool isLoop_ = false, isStop_ = false, isFrame_ = false, isGray_ = false;
	bool isHeld_ = false; // by the timeline
	float rotation_ = 0;
	std::array<float, 2> offset_{}, scale_{1, 1};
};

const Screen<testVideo> video{"testVideo"};

} // namespace

} // namespace game::developer
