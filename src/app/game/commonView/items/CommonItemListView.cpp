#include "app/game/commonView/items/CommonItemListView.h"

#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"

namespace game {

const Screen<CommonItemListView> commonItemListViewScreen{"CommonItemListView"};

namespace {

class rewardItem : public View {
public:
	using Record = ItemInfo;
	explicit rewardItem(Node &cell) : View(cell)
	{
		child<Button>("btnTouch")->setLongPressCallback([this](Button &, TouchPhase phase) {
			if (phase == TouchPhase::began)
				item()->defaultTouchHandler();
		});
	}
	void init(const ItemInfo &thing, int) { item()->init(thing); }
	ViewRef<CommonItemView> item() const { return child("CommonItemView02")->as<CommonItemView>(); }
};

} // namespace

CommonItemListView::Args CommonItemListView::Args::from(const Value &data)
{
	return {.rewards = resItemFactory::thingsOf(data["rewards"]),
			.widthNum = size_t(std::max<int64_t>(1, data["widthNum"].toWhole(5))),
			.maxRow = size_t(std::max<int64_t>(1, data["maxRow"].toWhole(3)))};
}

CommonItemListView::CommonItemListView(Node &layout) : basePanel(layout)
{
	beTip();
}

void CommonItemListView::onInit(const Args &args)
{
	constexpr double around = 20;
	Size cell = args.itemSize.value_or(child("itemReward")->getContentSize());
	size_t columns = std::min(args.widthNum, std::max<size_t>(1, args.rewards.size())); // no wider than its things
	size_t rows = std::min((args.rewards.size() + columns - 1) / columns, args.maxRow);
	Size size{cell.width * double(columns), cell.height * double(rows)};
	nodeTips->setContentSize(size.width + around, size.height + around);
	scrollView->setContentSize(size);
	auto cells = cellsOf<rewardItem>(
		child("itemReward"), args.rewards,
		[this, tapped = args.touchHandler, updated = args.itemUpdateHandler](rewardItem &reward, const ItemInfo &thing, int) {
			reward.item()->setScroll(scrollView);
			if (tapped)
				reward.item()->setCustomTouchHandler([tapped](const ItemInfo &touched) { tapped(touched); });
			updated(*reward.item(), thing);
		});
	scrollView->as<commonAutoScrollList>()->updateScrollView(std::move(cells), {.columns = int(columns), .cellSize = cell});
	scrollView->jumpToTop();
}

void CommonItemListView::adjustTips(Node &target, Point arrowShift, std::optional<double> objCountScaleY)
{
	placeTips(*nodeTips, *child("sp_direction"), target, arrowShift, objCountScaleY);
}

void CommonItemListView::updateAllItem()
{
	scrollView->as<commonAutoScrollList>()->renderAgain();
}

} // namespace game
