/*
 * Loads the figure of an avatar, fits it into the window it is seen through and plays its
 * animations. updateUnitView() and the setters store scale, offset and flip, and place() computes
 * the figure from these each time, then fits it and moves the tap button. Track 0 carries the
 * movements, which fall back to the resting one in rest_, and track 1 plays over them. The
 * functions at the end turn avatar IDs into the configured spine, scale and offset.
 */
#include "app/game/commonView/figures/gameUnitViews.h"

#include "app/common/developer.h"
#include "app/common/read/resourceRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/base/Random.h"
#include "engine/draw/DrawNode.h"
#include "engine/node/Actions.h"
#include "engine/widget/ScrollView.h"

namespace game {

gameUnitBaseView::gameUnitBaseView(Node &on) : View(on)
{
	node.setCascadeOpacityEnabled(true);
	figure_->setCascadeOpacityEnabled(true);
	node.addChild(figure_);
}

void gameUnitBaseView::updateUnitView(int avatarID, const std::string &spine, double scale, Point offset)
{
	// The avatar alone decides whether a figure is loaded. A new scale or offset only places it
	// again, without restarting its animation or fading it in.
	bool isNew = avatarID != avatarID_;
	if (!isNew && scale == scale_ && offset == offset_)
		return;
	avatarID_ = avatarID;
	scale_ = scale;
	offset_ = offset;
	if (!isNew)
		return place();
	figure_->load(spine.empty() ? "action_npc_0" : spine, {});
	developer::showLabel(node, spine, {0, -14}, 18, "showSpineName");
	playAnimation(rest_, true);
	figure_->advance(2 * randomReal()); // those who stand together don't breathe as one
	place();
	if (fadeSeconds_ > 0) {
		figure_->setOpacity(0);
		figure_->run(fadeTo(fadeSeconds_, 255));
	}
}

void gameUnitBaseView::place()
{
	double scale = scale_ * extraScale_;
	// Starting from the stored scales undoes what keepInWindow() shrank the last time, so repeated
	// calls don't make the figure smaller and smaller.
	figure_->setScale(isFlipped_ ? -scale : scale, scale);
	figure_->setPosition(offset_);
	// The window is found among the parents, so fitting waits until the node is on stage;
	// onEnter() places the figure again for that.
	if (node.isRunning() && avatarID_)
		keepInWindow();
	updateClickBtn();
}

void gameUnitBaseView::onEnter()
{
	if (avatarID_)
		place();
}

// Some are as wide as their wings, or as high as their hats. Where they are seen through a window they step aside, and
// become smaller when that isn't enough. Who stands below its sill is seen to the waist, as large as can be.
void gameUnitBaseView::keepInWindow()
{
	constexpr double margin = 4, smallestWhole = 0.6, smallestBust = 0.8;
	// Gathers the transforms up to the nearest clipping ancestor, whose own isn't included. The
	// inverse then brings the window's rectangle into this node's space, where all that follows is
	// reckoned.
	Affine toWindow = node.transform();
	Node *window = node.getParent();
	for (; window && !window->isClippingEnabled(); window = window->getParent())
		toWindow = window->transform() * toWindow;
	if (!window || dynamic_cast<ScrollView *>(window))
		return;
	Size size = window->getContentSize();
	Rect room = toWindow.inverse().box({0, 0, size.width, size.height}), all = figure_->getStandingBox();
	// Here high is the height above the feet, which stand at offset_.y; what hangs below them
	// doesn't count.
	double wide = room.width - 2 * margin, top = room.y + room.height - margin, high = all.y + all.height - offset_.y;
	bool isWhole = room.y <= offset_.y;
	double least = wide / std::max(1.0, all.width), above = std::min(offset_.y + high, top);
	// Height limits only those whose feet are inside the window. With 296 above the feet, a figure
	// 400 high shrinks to 0.74; one of 600 would need 0.49, but stops at 0.6 and is cut off.
	if (isWhole)
		least = std::min(least, (top - offset_.y) / std::max(1.0, high));
	double grown = std::clamp(least, isWhole ? smallestWhole : smallestBust, 1.0);
	double left = offset_.x + (all.x - offset_.x) * grown, spare = wide - all.width * grown;
	// The figure moves only as far as it must: in a room from 0 to 200, one 100 wide whose left
	// edge is at -20 moves by 24, to the margin at 4. One that is still too wide is centred, so
	// both sides lose the same.
	double aside =
		spare < 0 ? room.x + margin + spare / 2 - left : std::clamp(left, room.x + margin, room.x + margin + spare) - left;
	// Multiplying the present scale keeps the minus sign of a flipped figure.
	figure_->setScale(figure_->getScaleX() * grown, figure_->getScaleY() * grown);
	// Who is seen to the waist keeps the top of the head in place while shrinking. With the head
	// at 296 and a height of 500, the feet go to -204 at full size and to -104 at 0.8.
	figure_->setPosition(offset_.x + aside, isWhole ? offset_.y : above - high * grown);
}

void gameUnitBaseView::setExtraScale(double scale)
{
	extraScale_ = scale;
	place();
}

void gameUnitBaseView::setViewFlip(bool flipped)
{
	isFlipped_ = flipped;
	place();
}

void gameUnitBaseView::playAnimation(const std::string &name, bool loop)
{
	figure_->setAnimation(0, name, loop);
	// The resting animation is queued behind a single one, so the figure doesn't freeze in its
	// last pose.
	if (!loop)
		figure_->addAnimation(0, rest_, true);
}

void gameUnitBaseView::playOver(const std::string &name)
{
	constexpr int track = 1;
	figure_->setAnimation(track, name, false);
	figure_->addAnimation(track, {}, false);
}

void gameUnitBaseView::playDeath()
{
	// Whatever plays over the figure is ended first. Nothing is queued after the death, so no
	// resting animation follows it.
	figure_->setAnimation(1, {}, false);
	figure_->setAnimation(0, "death", false);
}

void gameUnitBaseView::rest(const std::string &name)
{
	// The new resting animation is stored even for the dead, but not played. One who is resting
	// changes at once; one in the middle of a movement finishes it first.
	std::string before = std::exchange(rest_, name), now = figure_->getCurrentAnimation();
	if (before == name || now == "death")
		return;
	if (now == before)
		figure_->setAnimation(0, name, true);
	else
		figure_->addAnimation(0, name, true);
}

void gameUnitBaseView::enableMask(const Ref<Node> &sprite)
{
	figure_->setMask(sprite);
	figure_->setMaskCascadeEx(true, true);
}

Rect gameUnitBaseView::getViewBoundingBox() const
{
	return figure_->getBoundingBox();
}

namespace gameUnitViewsUtils {

ViewRef<gameUnitBaseView> createAvatarPalaceView(int avatarID)
{
	Ref<Node> on = make<Node>();
	auto view = ViewRef<gameUnitBaseView>(on->as<gameUnitBaseView>());
	// With 0 the view stays empty, and a later update fills it.
	if (avatarID)
		updateAvatarPalaceView(*view, avatarID);
	return view;
}

void updateAvatarPalaceView(gameUnitBaseView &view, int avatarID)
{
	Value avatar = resourceRead::getAvatarConfig(avatarID);
	view.updateUnitView(avatarID, avatar["palaceSpine"].toText(), avatar["palaceImageScale"].toReal(1),
						{avatar["palaceOffsetX"].toReal(), avatar["palaceOffsetY"].toReal()});
}

ViewRef<gameUnitBaseView> createAvatarBattleView(int avatarID)
{
	auto view = createAvatarPalaceView();
	if (avatarID)
		updateAvatarBattleView(*view, avatarID);
	return view;
}

void updateAvatarBattleView(gameUnitBaseView &view, int avatarID)
{
	Value avatar = resourceRead::getAvatarConfig(avatarID);
	std::string spine = avatar["battleSpine"].toText();
	// An avatar without a battle figure uses its palace one, at the battle scale and offset.
	view.updateUnitView(avatarID, spine.empty() ? avatar["palaceSpine"].toText() : spine, avatar["battleImageScale"].toReal(0.33),
						{avatar["battleOffsetX"].toReal(), avatar["battleOffsetY"].toReal()});
}

ViewRef<gameUnitBaseView> createAvatarPlayerView(int avatarID)
{
	auto view = createAvatarPalaceView();
	// Called for 0, too, as that stands for the player's own avatar here.
	updateAvatarPlayerView(*view, avatarID);
	return view;
}

void updateAvatarPlayerView(gameUnitBaseView &view, int avatarID)
{
	updateAvatarPalaceView(view, avatarID ? avatarID : ctrl<PlayerDressCtr>().getMyAvatarID());
}

void setDebug(Node &view, bool isMarked)
{
	constexpr const char *name = "debugMark";
	// The old mark goes first, so repeated calls leave one at most.
	if (auto mark = view.childByName(name))
		mark->removeFromParent();
	if (!isMarked)
		return;
	auto mark = make<DrawNode>();
	mark->line({-24, 0}, {24, 0}, {255, 60, 60});
	mark->line({0, -24}, {0, 24}, {60, 255, 60});
	view.addChild(mark, 100, name);
}

} // namespace gameUnitViewsUtils

} // namespace game
