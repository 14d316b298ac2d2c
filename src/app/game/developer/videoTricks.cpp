/*
 * Tries two things on looping videos. The first screen starts a video, gives it another file after
 * 1.5 seconds and lets a finger drag the stage. The second keeps one video and two mask nodes; a
 * style and a mask are chosen by separate buttons, and apply() sets up the whole scene from both
 * each time.
 */
#include "app/game/developer/axes.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/base/Random.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

// Videos whose file is replaced while they run, and videos under masks.
namespace game::developer {

namespace {

class testVideoReplace : public testPanel {
public:
	explicit testVideoReplace(Node &layout) : testPanel(layout)
	{
		on("btnPlay", [this] { play(); });
		addAxes(*child("placeVideo"));
		director().touches().listen(
			*child("bg"),
			{.began = [](const Touch &) { return true; },
			 .moved = [stage = child("placeVideo")](
						  const Touch &touch) { stage->setPosition(stage->getPosition() + touch.current - touch.previous); }});
	}

private:
	void play() // the earlier ones go on
	{
		auto video = videoMgr->newVideo(*this, {.name = {"vfx_battle_fail_01_low", "vfx_battle_fail_02_low"}, .isLoop = true});
		child("placeVideo")->addChild(video);
		// One replacement can wait at a time: a second tap within 1.5 seconds cancels the first,
		// and the earlier video keeps its file.
		node.stopActionByTag(replacing);
		// The pointer does not keep the video alive, so life is asked before it is used.
		node.run(sequence({delay(1.5), call([video = video.get(), life = video->life()] {
							   if (!life.expired())
								   video->replaceFile(videoPath("vfx_battle_fail_02"));
						   })}),
				 replacing);
	}

	static constexpr int replacing = 31;
};

const Screen<testVideoReplace> replaced{"testVideoReplace"};

class testVideoMaskView : public testPanel {
public:
	explicit testVideoMaskView(Node &layout) : testPanel(layout)
	{
		video_ = videoMgr->newVideo(*this, {.name = {"vfx_battle_victory_02"}, .isLoop = true});
		child("placeVideo")->addChild(video_);
		// A style button keeps the current mask and a mask button the current style.
		for (const char *name : {"btnNone", "btnMask", "btnSpin", "btnScale", "btnMove"})
			on(name, [this, name] { apply(name, mask_); });
		for (const char *name : {"btnRect", "btnScale9"})
			on(name, [this, name] { apply(style_, name); });
		apply("btnNone", "btnRect");
	}

private:
	void apply(std::string_view style, std::string_view mask)
	{
		style_ = style;
		mask_ = mask;
		std::vector<Ref<Node>> all{video_, child("maskRect"), child("maskScale9")};
		// Everything is put back first, so that styles do not add up from tap to tap.
		for (auto &one : all) {
			one->stopAllActions();
			one->setScale(1);
			one->setRotation(0);
			if (style == "btnSpin")
				one->setRotation(randomWhole(0, 360));
			// Gives scales from 0.7 to 1.2.
			if (style == "btnScale")
				one->setScale(randomWhole(7, 12) / 10.0);
			if (style == "btnMove" && one != video_)
				one->run(forever(rotateBy(5, 360)));
		}
		video_->setPosition(0, 0);
		// The steps of 100, -200 and 100 add up to zero, so the loop does not drift.
		if (style == "btnMove")
			video_->run(forever(sequence({moveBy(1, {100, 100}), moveBy(2, {-200, -200}), moveBy(1, {100, 100})})));
		// The indices rest on the order of "all": the video, the rectangle, then the scale9 node.
		video_->setMask(style == "btnNone" ? nullptr : mask == "btnRect" ? all[1] : all[2]);
		video_->setMaskCascadeEx(true, true);
		for (const char *name : {"btnNone", "btnMask", "btnSpin", "btnScale", "btnMove", "btnRect", "btnScale9"})
			child<Button>(name)->getTitleRenderer()->setTextColor(name == style || name == mask ? Color{255, 60, 60}
																								: Color{255, 255, 255});
	}

	Ref<VideoSprite> video_;
	// Views into string literals, which last as long as the program.
	std::string_view style_, mask_;
};

const Screen<testVideoMaskView> masked{"testVideoMaskView"};

} // namespace

} // namespace game::developer
