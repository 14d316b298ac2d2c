#include "app/game/commonView/items/ItemQuickLookTipView.h"

#include "app/common/things.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "engine/layout/Layouts.h"

namespace game {

const Screen<ItemQuickLookTipView> itemQuickLookTipViewScreen{"ItemQuickLookTipView"};

ItemQuickLookTipView::Args ItemQuickLookTipView::Args::from(const Value &data)
{
	return {.things = thingsOf(data["rewards"]),
			.at = {data["x"].toReal(), data["y"].toReal()},
			.maxCount = static_cast<size_t>(data["maxCount"].toWhole(3)),
			.notAdjust = data["notAdjust"].toBool()};
}

ItemQuickLookTipView::ItemQuickLookTipView(Node &layout) : basePanel(layout)
{
	beTip();
}

void ItemQuickLookTipView::onMessageListener()
{
	listen("MESSAGE_UI_ITEM_JUMP", [this] { closePanel(); });
}

void ItemQuickLookTipView::onInit(const Args &args)
{
	constexpr double cell = 84, around = 28, above = 20;
	Ref<Node> nodeBG = child("nodeBG"), row = child("layout"), arrow = child("sp_direction");
	row->removeAllChildren();
	size_t count = std::min(args.things.size(), args.maxCount);
	for (size_t i = 0; i < count; i++) {
		Ref<Node> made = loadLayout("CommonItemView");
		auto item = made->as<CommonItemView>();
		item->setItemScale(0.8);
		item->setItemContentSize({cell, cell});
		item->init(args.things[i]);
		row->addChild(made);
	}
	double width = cell * static_cast<double>(count) + around, half = width / 2, room = node.getContentSize().width;
	nodeBG->setContentSize(width, nodeBG->getContentSize().height);
	Point at = node.toNode(args.at);
	double x = args.notAdjust ? at.x : std::clamp(at.x, half, std::max(half, room - half)); // the arrow goes on pointing at it
	nodeBG->setPosition(x, at.y + above);
	arrow->setPositionX(half + at.x - x);
}

} // namespace game
