/*
 * Shows two looks side by side and lets one of them be brought forward and, if there is a
 * callback, chosen. The constructor builds both figures and their buttons, onInit() fills them,
 * and each later change runs through select() to draw(). Sides are 1 and 2 in selected_ and for
 * the callback, but 0 and 1 in sides_ and showLook(). While a turn is animated, isTurning_ holds
 * back further ones.
 */
#include "app/game/commonView/figures/KingAppearChoose.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/entryAnimations.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "engine/base/Fields.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<KingAppearChoose> kingAppearChooseScreen{"KingAppearChoose"};

KingAppearChoose::Args KingAppearChoose::Args::from(const Value &lookIDs)
{
	return {.lookIDs = engine::fromRecord<std::vector<int64_t>>(lookIDs)};
}

KingAppearChoose::KingAppearChoose(Node &layout) : touchPanel(layout)
{
	setPlayCloseSound("sound_politics_button_click");
	sides_[0].node = child("nodeLeft");
	sides_[1].node = child("nodeRight");
	for (int side = 1; side <= 2; side++) {
		Side &one = sides_[size_t(side - 1)];
		one.figure = gameUnitViewsUtils::createAvatarPalaceView();
		childOf<Node>(*one.node, "nodeAni")->addChild(one.figure->getNode());
		childOf<Button>(*one.node, "btnTouch")->setClickCallback([this, side] { select(side); });
	}
	// 3 minus the side gives the other one: 1 becomes 2, and 2 becomes 1.
	child<Button>("btnChange")->setClickCallback([this] { select(3 - selected_); });
	child<Button>("btnChoose")->setClickCallback([this] {
		child<Button>("btnChoose")->setTouchEnabled(false);
		// The callback is taken out of the member before it runs, so it can be called only once;
		// the button was disabled for the same reason. It gets its answer before the panel closes.
		std::exchange(choose_, {})(selected_);
		closePanel();
	});
}

void KingAppearChoose::onInit(const Args &args)
{
	// Without looks there is nothing to choose: the callback is dropped, and askFor() hides the
	// button.
	askFor(1, args.lookIDs.empty() ? OwnedCall<int>() : args.chooseCallback);
	child<Button>("btnChange")->setTouchEnabled(!args.lookIDs.empty());
	// Looks beyond the second are ignored; with a single one the right side isn't filled.
	for (size_t i = 0; i < std::min(args.lookIDs.size(), sides_.size()); i++) {
		Value dress = skinRead::getDecorate(args.lookIDs[i]);
		// The player's own avatar in this look goes before the one configured for it; 0 means
		// there is none.
		int own = ctrl<PlayerDressCtr>().getMyAvatarIn(args.lookIDs[i]);
		showLook(i, own ? own : dress["avatar"].toInt(), i18nt(dress["name"]));
	}
	draw(false);
}

void KingAppearChoose::askFor(int side, OwnedCall<int> choose)
{
	selected_ = side;
	choose_ = std::move(choose);
	child("btnChoose")->setVisible(bool(choose_));
}

void KingAppearChoose::showLook(size_t side, int avatarID, const Value &name)
{
	gameUnitViewsUtils::updateAvatarPalaceView(*sides_[side].figure, avatarID);
	setLocalString(childOf<Label>(*sides_[side].node, "labName"), name);
	// The left side appears at once, the right one 0.15 seconds later.
	UIUtil::fadeInShowNode(sides_[side].node, {.delayTime = 0.15 * double(side)});
}

void KingAppearChoose::select(int side)
{
	if (isTurning_ || side == selected_)
		return;
	selected_ = side;
	draw(true);
}

// The chosen one comes forward, the other steps back into the shade.
void KingAppearChoose::draw(bool isAnimated)
{
	constexpr double seconds = 0.3, nudge = 15, near = 0.8, far = 0.7;
	constexpr Color lit{255, 255, 255}, shaded{186, 184, 200};
	for (int side = 1; side <= 2; side++) {
		bool isChosen = side == selected_;
		Node &place = *sides_[size_t(side - 1)].node;
		Ref<Node> figure = childOf<Node>(place, "nodeAni");
		place.setLocalZOrder(isChosen ? 2 : 1);
		// The colour is set on the holder and must reach the figure inside it.
		figure->setCascadeColorEnabledEx(true);
		figure->setColor(isChosen ? lit : shaded);
		childOf<Label>(place, "labName")->setFontModelName(isChosen ? "173_CHANGGUI" : "179_RUODUIBI");
		figure->stopAllActions();
		// The moves below are relative. A figure stopped halfway would otherwise keep its offset
		// and drift further with each turn.
		figure->setPositionX(0);
		if (!isAnimated) {
			figure->setScale(isChosen ? near : far);
			continue;
		}
		// Each steps outwards, the left by -15 and the right by 15, and is back after the second
		// 0.15 seconds.
		double out = side == 1 ? -nudge : nudge;
		figure->run(together({scaleTo(seconds, isChosen ? near : far),
							  sequence({moveBy(seconds / 2, {out, 0}), moveBy(seconds / 2, {-out, 0})})}));
	}
	if (!isAnimated)
		return;
	// The lock lasts as long as the movement; only then does the chosen figure react.
	isTurning_ = true;
	node.after(seconds, [this] {
		isTurning_ = false;
		sides_[size_t(selected_ - 1)].figure->playAnimClick();
	});
}

} // namespace game
