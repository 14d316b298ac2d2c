/*
 * Shows progress as a ring by cutting a filling with a pie-shaped stencil. setPercent() turns the
 * stored percent, radius and direction into what is seen, so setRadius() and setDir() both end in
 * it. Fillings hang in the mask under one name, by which the next one finds and replaces the last.
 */
#include "app/game/commonView/controls/CommonEllipseBar.h"

#include "app/common/helpers/direction.h"
#include "app/common/helpers/drawing.h"
#include "engine/base/Format.h"
#include "engine/draw/Animation.h"
#include "engine/draw/Pictures.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"

#include <cmath>

namespace game {

ViewRef<CommonEllipseBar> CommonEllipseBar::create()
{
	return loadLayout("CommonEllipseBar")->as<CommonEllipseBar>();
}

CommonEllipseBar::CommonEllipseBar(Node &layout) : View(layout)
{
	ZadaDMixtureGLONE(child("dh_xueyuanyjf_light"));
	mask_->setStencil(sector_);
	child("Node_clipping")->addChild(mask_);
	effect_->setLocalZOrder(1);
	dir_ = VellDFIsRA() ? 0 : 1;
	// Must be known before setDir(), which draws the first sector with it.
	radius_ = base_->getContentSize().width / 2;
	setDir(dir_);
}

void CommonEllipseBar::setRadius(double radius)
{
	radius_ = radius;
	setPercent(0);
}

void CommonEllipseBar::setDir(int dir)
{
	dir_ = dir;
	base_->setScaleX(dir == 1 ? 1 : -1);
	bar_->setScaleX(dir == 1 ? 1 : -1);
	setPercent(percent_);
}

void CommonEllipseBar::setPercent(double percent)
{
	percent_ = std::clamp(percent, 0.0, 100.0);
	// At 25 in direction 1 the sector spans 90 degrees, the effect is turned by 180 - 90 = 90 and
	// the glow has scale (40 - 25) / 50 = 0.3. The glow peaks at 0.8 in the middle and is gone up
	// to 10 and from 90 on.
	double turn = percent_ * 3.6, toMiddle = std::abs(percent_ - 50), side = dir_ == 1 ? 1 : -1;
	sector_->clear();
	sector_->sector({0, 0}, radius_, -turn, 0, {0, 255, 0, 255});
	effect_->setRotation(side * (180 - turn));
	double glows = std::max(0.0, 40 - toMiddle) / 50;
	light_->setPositionY(50 - toMiddle - radius_);
	light_->setScale(side * glows, glows);
}

// --- what fills it

void CommonEllipseBar::setFilling(const Ref<Node> &filling)
{
	if (Ref<Node> old = node.find("frame_bar"))
		old->removeFromParent();
	mask_->addChild(filling, 0, "frame_bar");
}

void CommonEllipseBar::setFrameBar(const std::string &picture)
{
	// The old filling's place is read here because setFilling() removes it.
	Ref<Node> filling = make<Sprite>(picture), old = node.find("frame_bar");
	filling->setPosition(old ? old->getPosition() : Point());
	setFilling(filling);
}

void CommonEllipseBar::setFrameBarVideo(const Ref<Node> &video, std::optional<Point> at)
{
	if (!video)
		return;
	video->removeFromParent(false);
	setFilling(video); // where it is, if nobody says where
	if (at)
		video->setPosition(*at);
}

void CommonEllipseBar::setFrameAnimation(const std::string &picture, const std::string &format, int first, int last)
{
	constexpr double loop = 1.2; // seconds
	for (bool isRight : {false, true}) {
		auto flame = make<Sprite>(picture);
		flame->setAnchorPoint({isRight ? 0.0 : 1.0, 0});
		flame->setPosition(0, -radius_);
		flame->setScale(isRight ? -2 : 2, 2);
		flame->setBlendFunc(Blend::additive());
		mask_->addChild(flame, 1);
		std::vector<Ref<Action>> frames;
		for (int i = first; i <= last; i++) {
			std::string name = engine::format(format, {i});
			// A plain pointer: the flame holds the action that holds this call, and a counted one
			// would close a ring that keeps both alive.
			frames.push_back(call([flame = flame.get(), name] { flame->setSpriteFrame(name, false); }));
			frames.push_back(delay(loop / (last - first + 1)));
		}
		flame->run(forever(sequence(frames)));
	}
}

} // namespace game
