/*
 * Fills a toast strip with a text and an optional picture and sizes it to the text. showTip() may
 * be called again on the same tip: it clears the old picture and limits, measures the text
 * unwrapped, then lets layOutMessage() wrap or shrink it. The growth stays in deltaH_ for the
 * height getters.
 */
#include "app/common/ui/commonPromptTip.h"

#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

namespace {

constexpr double lowest = 49, widest = 450, iconWidth = 35, iconGap = 20, margin = 20, line = 50, extra = 4, air = 10;

} // namespace

ViewRef<commonPromptTip> commonPromptTip::create()
{
	return loadLayout("CommonPromptTip")->as<commonPromptTip>();
}

commonPromptTip::commonPromptTip(Node &layout) : View(layout)
{
	layout.setCascadeOpacityEnabledEx(true);
	ZadaDChangeTextToHtml(message_);
	message_->setFontModelName("06_CHANGGUI");
	iconHolder_->setVisible(false);
}

void commonPromptTip::showTip(const Value &message, const ToastLook &look)
{
	static_cast<Sprite &>(*bg_).setSpriteFrame(look.bg.empty() ? "bg_public_21.png" : look.bg, false);
	iconHolder_->removeAllChildren();
	bool hasIcon = look.iconNode || !look.icon.empty();
	iconHolder_->setVisible(hasIcon);
	if (hasIcon) {
		Ref<Node> icon = look.iconNode ? look.iconNode : Ref<Node>(make<Sprite>(look.icon));
		icon->setScale(look.scale.value_or(iconWidth / std::max(1.0, icon->getContentSize().width)));
		Size holder = iconHolder_->getContentSize();
		icon->setPosition(Point{holder.width / 2, holder.height / 2} + look.offset);
		iconHolder_->addChild(icon, 1);
		iconHolder_->setCascadeOpacityEnabledEx(true);
	}
	// The last message's limits go first, as the width measured below decides about wrapping and
	// the icon's place.
	message_->setOverflow(Overflow::none);
	message_->setDimensions(0, 0);
	setLocalString(message_, message);
	double width = message_->getContentSize().width;
	bg_->setContentSize(bg_->getContentSize().width, lowest + layOutMessage(hasIcon ? 80 : 120));
	// Uses the width before wrapping, capped: for a text 600 wide the icon stands 225 + 20 = 245
	// left of the label's position.
	if (hasIcon)
		iconHolder_->setPositionX(message_->getPositionX() - std::min(width, widest) / 2 - iconGap);
}

void commonPromptTip::popMessage(double seconds)
{
	message_->stopAllActions();
	message_->setScale(0);
	message_->run(scaleTo(seconds, 1));
}

// Gives by how much the strip grows.
double commonPromptTip::layOutMessage(double highest)
{
	if (message_->getContentSize().width >= widest)
		message_->setDimensions(widest, 0);
	double height = message_->getContentSize().height;
	deltaH_ = std::max(0.0, height + margin - line);
	// With highest at 120, a text 80 high gives a deltaH_ of 50 and a result of 54. One of 130 is
	// shrunk into 450 by 110 and gives 70 and 74. Up to a height of 30 nothing grows.
	if (height > highest) {
		message_->setOverflow(Overflow::shrink);
		message_->setDimensions(widest, highest - air);
		deltaH_ = highest - line;
	}
	return deltaH_ > 0 ? deltaH_ + extra : 0;
}

void commonPromptTip::addToCurrentScene(const std::string &viewName)
{
	constexpr int aboveViews = 200;
	node.setName(viewName);
	director().scene().addChild(Ref<Node>(&node), aboveViews, viewName);
}

} // namespace game
