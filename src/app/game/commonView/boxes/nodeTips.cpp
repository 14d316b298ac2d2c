#include "app/game/commonView/boxes/nodeTips.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/tradeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/boxes/commonDesListTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PayTotalCtrl.h"
#include "engine/base/Log.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game::UIUtil {

namespace {

constexpr double pressed = 0.96;

Point anchorOf(const Node &node)
{
	Size size = node.getContentSize();
	return {size.width * node.getAnchorPoint().x, size.height * node.getAnchorPoint().y};
}

Rect around(const Rect &one, const Rect &other)
{
	double x = std::min(one.x, other.x), y = std::min(one.y, other.y);
	return {x, y, std::max(one.right(), other.right()) - x, std::max(one.top(), other.top()) - y};
}

void explain(const ResourceTip &options, Node &at, Point arrow)
{
	if (options.resTab)
		resourceMsgUtil::showResTabView(*options.resTab, at, resourceMsgUtil::ViewType::SIMPLE, arrow);
	else if (auto tips = gUIMgr->showBox<ResourceTips>())
		tips->show({.title = options.title,
					.desc = options.desc,
					.titleParam = options.titleParam,
					.descParam = options.descParam,
					.arrowShift = arrow},
				   at);
}

// The arrow is placed at each touch: rows move what it points at.
void tipWhilePressed(Widget &widget, const Ref<Node> &scaleNode, const ResourceTip &options, std::function<Point()> arrow)
{
	widget.setTouchEnabled(true);
	widget.addTouchEventListener([options, scaleNode, arrow, rest = scaleNode->getScaleX()](Widget &touched, TouchPhase phase) {
		playButtonAction(scaleNode, phase, {.defaultScale = rest, .scaleValue = pressed});
		if (options.touchCallback)
			options.touchCallback(touched, phase);
		if (phase == TouchPhase::began)
			explain(options, touched, arrow());
	});
}

} // namespace

void createSpriteResourceTip(const Ref<Node> &sprite, const NodeList &nodes, const ResourceTip &options)
{
	constexpr const char *name = "tipButton";
	constexpr int above = 99999;
	if (!sprite)
		return log("UIUtil.createSpriteResourceTip: sprite is null!");
	Ref<Node> parent = options.parent ? options.parent : Ref<Node>(sprite->getParent());
	if (!parent)
		return log("UIUtil.createSpriteResourceTip: parent is null!");
	if (Ref<Node> former = parent->childByName(name))
		former->removeFromParent();
	if (!sprite->isVisible())
		return log("UIUtil.createSpriteResourceTip: sprite is hide!");

	Ref<Widget> area = make<Widget>();
	area->setAnchorPoint({0.5, 0.5});
	area->as<Aligned>(); // a row that it stands in leaves it out
	parent->addChild(area, above, name);
	auto boxOfSprite = [sprite = sprite.get(), isInside = parent == sprite] {
		return isInside ? Rect{0, 0, sprite->getContentSize().width, sprite->getContentSize().height} : sprite->box();
	};
	auto cover = [area = area.get(), sprite, nodes, boxOfSprite](double = 0) {
		if (!sprite)
			return;
		Rect run = boxOfSprite();
		for (const Ref<Node> &more : nodes)
			if (more && more->isVisible())
				run = around(run, more->box());
		area->setContentSize(run.width, run.height);
		area->setPosition(run.x + run.width / 2, run.y + run.height / 2);
	};
	cover();
	area->schedule(cover, 0.1); // values grow, and rows move them
	tipWhilePressed(*area, options.scaleNode ? options.scaleNode : sprite, options,
					[area = area.get(), sprite, boxOfSprite, options] {
						Rect box = sprite ? boxOfSprite() : area->box();
						return Point{options.arrowShiftX.value_or(box.x + box.width / 2 - area->getPositionX()),
									 options.arrowShiftY.value_or(0)};
					});
}

void setLayoutResourceTip(const Ref<Widget> &layout, const ResourceTip &options, const Ref<Node> &posNode)
{
	Ref<Node> scaled = options.scaleNode ? options.scaleNode : Ref<Node>(layout);
	tipWhilePressed(*layout, scaled, options, [layout = layout.get(), posNode, options] {
		Point at = posNode ? posNode->getPosition() - anchorOf(*layout) : Point();
		return at + Point{options.arrowShiftX.value_or(0), options.arrowShiftY.value_or(0)};
	});
}

void createBtnResourceTip(const Ref<Button> &button, const ItemInfo &thing, const Ref<Node> &actionTarget)
{
	button->passDrags();
	button->setActionTarget(actionTarget);
	button->setClickCallback(
		[button = button.get(), thing] { resourceMsgUtil::showResTabView(thing, *button, resourceMsgUtil::ViewType::SIMPLE); });
}

void showDesListTip(const std::vector<Value> &lines, Node &anchor)
{
	commonDesListTip::Args args;
	for (const Value &line : lines)
		args.descList.push_back({line});
	if (auto tips = gUIMgr->showTip<commonDesListTip>(args))
		tips->adjustTips(anchor);
}

void SetHSL(Node &node, const Hsl &shift, bool cascaded)
{
	node.setHsl(shift.u_dH, shift.u_dS, shift.u_dL);
	node.setGray(true);
	if (cascaded)
		node.setCascadeGrayEnabledEx(true);
}

void SetHSLByID(Node &node, int preset, bool cascaded)
{
	constexpr Hsl presets[] = {{}, {.u_dS = -100}, {.u_dS = -40}, {.u_dL = -50}};
	SetHSL(node, presets[std::clamp(preset, 0, int(std::size(presets)) - 1)], cascaded);
}

void SetGray(Node &node, bool isGray)
{
	SetHSL(node, {.u_dS = isGray ? -100 : 0}, true);
}

void showLimitedNumberNode(Node &row, int number)
{
	size_t wanted = size_t(std::max(0, number));
	while (!row.getChildren().empty() && row.getChildren().size() < wanted)
		row.addChild(row.getChildren().front()->clone());
	for (size_t i = 0; i < row.getChildren().size(); i++)
		row.getChildren()[i]->setVisible(i < wanted);
	forceDoLayout(row);
}

void updateTotalPayPoint(Node &parent, int64_t giftID)
{
	constexpr const char *name = "nodeTotalScore";
	constexpr int above = 99;
	Ref<Node> badge = parent.find(name);
	int64_t points = ctrl<PayTotalCtrl>().isOverOfAll() ? 0 : tradeRead::getGiftCfg(giftID)["rechargeCount"].toWhole();
	if (!badge && points > 0) {
		badge = loadLayout(name);
		parent.addChild(badge, above, name);
		Size size = parent.getContentSize();
		badge->setPosition(size.width - 5, size.height - 11);
	}
	if (!badge)
		return;
	badge->setVisible(points > 0);
	View::childOf<Label>(*badge, "labNum")->setString("+" + groupThousands(points));
}

} // namespace game::UIUtil
