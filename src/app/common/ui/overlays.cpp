/*
 * Puts temporary layers over a node or the whole scene: a spinner, a black curtain, a video and a
 * guide figure. The first three are found again by fixed names instead of stored pointers, so
 * showing one first removes the one before it. A video in the scene gets a place of its own, which
 * carries the callback for being stopped, and the shared setup then fills that place. Its
 * callbacks hold the owner's life and stay silent once the owner is gone, though the nodes are
 * still removed.
 */
#include "app/common/ui/overlays.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/UIUtil.h"
#include "engine/base/Log.h"
#include "engine/draw/ColorLayer.h"
#include "engine/layout/Layouts.h"
#include "engine/media/VideoSprite.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>

namespace game {

namespace {

constexpr const char *spinner = "nodeCommonLoading", *curtain = "switcherView", *videoNode = "videoNode";

void take(Node &parent, const char *name)
{
	// The node is held in a Ref while it is being removed.
	if (Ref<Node> old = parent.childByName(name))
		old->removeFromParent();
}

// Black, over the whole screen or a part; touches end there.
Ref<ColorLayer> black(Size size = director().screen().realSize)
{
	auto layer = make<ColorLayer>(Color{0, 0, 0, 255}, size);
	layer->setAnchorPoint({0, 0});
	layer->setTouchEnabled(true);
	return layer;
}

// What the video that plays tells whoever asked for it when somebody stops it.
class StoppedVideo : public View {
public:
	using View::View;
	std::function<void()> tell;
};

} // namespace

Ref<Node> ZadaDShowCustomizedLoading(Node &parent, const CustomizedLoading &look)
{
	take(parent, spinner);
	Ref<Node> made = loadLayout(spinner);
	Size room = parent.getContentSize(), size = look.size.value_or(room);
	made->setPosition(room.width / 2, room.height / 2);
	// The tint follows the blocked size when it has none of its own: a size of 200x100 without
	// colorSize gives both areas 200x100. Hiding the block also lets touches through to what lies
	// below.
	for (auto [name, part, hidden] :
		 {std::tuple{"btnBlock", size, look.isHideBlock}, {"bgColor", look.colorSize.value_or(size), look.isHideColor}}) {
		Ref<Node> area = View::childOf<Node>(*made, name);
		area->setContentSize(part);
		area->setVisible(!hidden);
	}
	// One full turn a second, without end.
	View::childOf<Node>(*made, "iconLoading")->run(forever(rotateBy(1, 360)));
	parent.addChild(made, 1000, spinner);
	return made;
}

void ZadaDCloseCustomizedLoading(Node &parent)
{
	take(parent, spinner);
}

void ZadaDShowSwitcherView()
{
	constexpr int aboveAll = 9000;
	// A curtain that is still rising is taken away at once, so two never lie over each other and
	// the name stays unique.
	take(director().scene(), curtain);
	auto layer = black();
	layer->setOpacity(0);
	layer->run(fadeIn(0.25));
	director().scene().addChild(layer, aboveAll, curtain);
}

void ZadaDCloseSwitcherView()
{
	Ref<Node> layer = director().scene().childByName(curtain);
	if (!layer)
		return;
	// The fade in may still be running and would work against the fade out.
	layer->stopAllActions();
	layer->run(sequence({fadeOut(0.35), removeSelf()}));
}

bool isScreenCovered()
{
	// The curtain counts until its node is gone, so the scene is still covered during the 0.35
	// seconds of the fade out.
	return director().scene().childByName(curtain) || director().scene().childByName(videoNode);
}

void ZadaDCreateVideoPlayer(const Owner &owner, const FullScreenVideo &asked)
{
	constexpr int aboveViews = 999;
	// The former video must go before the new place takes the same name; its onStop is told here.
	ZadaDCloseVideoPlayer();
	auto place = make<Node>();
	place->setContentSize(director().screen().realSize);
	// The function is set even when there is no onStop, so ZadaDCloseVideoPlayer() can call it
	// without asking.
	place->as<StoppedVideo>()->tell = [life = owner.life(), stopped = asked.onStop] {
		if (stopped && !life.expired())
			stopped();
	};
	director().scene().addChild(place, aboveViews, videoNode);
	ZadaDRegisterVideoPlayerCallBack(owner, *place, asked);
}

void ZadaDRegisterVideoPlayerCallBack(const Owner &owner, Node &place, const FullScreenVideo &asked)
{
	// The place leaves its parent before onComplete is called. A callback that opens the next
	// video thus finds none playing, and the ended one isn't told that it was stopped.
	auto end = [node = &place, life = owner.life(), done = asked.onComplete] {
		node->removeFromParent();
		if (done && !life.expired())
			done();
	};
	Size room = place.getContentSize();
	auto ground = black(room);
	// The ground takes the touches for the whole place, and a tap counts when the finger is
	// lifted.
	ground->addTouchEventListener([life = owner.life(), tapped = asked.onTap](Widget &, TouchPhase phase) {
		if (phase == TouchPhase::ended && tapped && !life.expired())
			tapped();
	});
	place.addChild(ground, 1, "touchPanel");

	std::string path = videoPath(asked.file);
	if (!isVideoThere(path)) {
		reportTrouble("no video is named " + asked.file);
		// A missing file takes the same end as a finished video, so the caller needn't treat it
		// separately.
		place.after(0, end);
		return;
	}
	auto video = make<VideoSprite>();
	video->setFile(path);
	Size size = video->getVideoSize();
	// The smaller ratio keeps the whole picture visible. A video of 1920x1080 in a room of
	// 1000x750 is shown at 1000x562.5, with black above and below.
	double scale = std::min(room.width / size.width, room.height / size.height);
	video->setQuad(size.width * scale, size.height * scale);
	video->setPosition(room.width / 2, room.height / 2);
	video->setStopOnLastFrame(true);
	if (!asked.subtitles.empty()) {
		Ref<Node> bar = loadLayout("videoSubtitles");
		place.addChild(bar, 3);
		video->setTimeEventCallback(
			place, [label = View::childOf<Label>(*bar, "labSubtitle"), lines = asked.subtitles](double now) {
				// The end of a line is excluded: with one from 2 to 4 and the next from 4 to 6,
				// second 4 shows the next one. Where lines overlap the first in the list wins, and
				// between lines the label is emptied.
				auto said = std::find_if(lines.begin(), lines.end(),
										 [now](const Subtitle &line) { return line.from <= now && now < line.to; });
				setLocalString(label, said == lines.end() ? Value("") : said->text);
			});
	}
	video->setCompleteCallback(place, end);
	place.addChild(video, 2, "videoPlayer");
	video->start();
	if (asked.canSkip) {
		Ref<Node> skip = loadLayout("videoSkip");
		place.addChild(skip, 3);
		// onSkip comes before end(), which removes the place and calls onComplete.
		View::childOf<Button>(*skip, "btnSkip")->setClickCallback([end, life = owner.life(), skipped = asked.onSkip] {
			if (skipped && !life.expired())
				skipped();
			end();
		});
	}
}

void ZadaDCloseVideoPlayer()
{
	Ref<Node> playing = director().scene().childByName(videoNode);
	if (!playing)
		return;
	// The function is copied out first, because the view that holds it may go with the node. It is
	// called only after the removal, when the video no longer counts as playing.
	auto tell = playing->as<StoppedVideo>()->tell;
	playing->removeFromParent();
	tell();
}

Ref<Node> ZadaDCreateGuideNPC(double scale, std::optional<Point> pos, bool flipX)
{
	auto npc = make<Node>();
	auto window = make<Node>();
	window->setContentSize(300, 300);
	window->setAnchorPoint({0.5, 0});
	// What reaches beyond the window of 300x300 is cut off, so the figure can be larger than the
	// part that is seen.
	window->setClippingEnabled(true);
	npc->addChild(window);
	auto figure = UIUtil::SetSpine({.spine = "xinshouyindao", .aniName = "idle", .offset = {140, -25}, .parent = window});
	figure->setScale(scale);
	npc->setPosition(pos.value_or(director().screen().centre()));
	// A negative horizontal scale mirrors the figure; the height isn't affected.
	npc->setScale(flipX ? -scale : scale, scale);
	return npc;
}

} // namespace game
