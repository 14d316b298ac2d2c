#include "app/game/commonView/reward/GetItemWithTextView.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/commonView/progressTips.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "engine/node/Actions.h"
#include "server/ServerEnum.h"

namespace game {


const Screen<GetItemWithTextView> screen{"GetItemWithTextView"};

namespace {

constexpr size_t perRow = 4;
constexpr double cellWidth = 124, pitch = 116, margin = 40;
constexpr double cellSeconds = 0.06, rowSeconds = 0.1, pushSeconds = 0.08;

} // namespace

GetItemWithTextView::Args GetItemWithTextView::Args::from(const Value &data)
{
	Args args{{}, data["title"], data["describe"]};
	for (const Value &entry : data["itemList"].items())
		args.itemList.push_back(ItemInfo::from(entry));
	return args;
}

GetItemWithTextView::GetItemWithTextView(Node &layout) : basePanel(layout, true)
{
	setPlayOpenSound("sound_politics_reward");
}

void GetItemWithTextView::onInit(const Args &args)
{
	setLocalString(child<Label>("txtTitle"), args.title ? args.title : i18nt(100031), true);
	setLocalString(child<Label>("labDescribe"), args.describe);
	child("nodeGlow")->as<rewardGlow>()->play();
	Ref<Node> banner = child("nodeBanner");
	banner->setScale(0.3);
	banner->run(eased(scaleTo(0.35, 1), "EaseBackOut"));
	bool isEmpty = args.itemList.empty();
	setAutoClose(isEmpty);
	child("nodeBottomTips")->setVisible(isEmpty);
	buildRows(args.itemList);
	if (!isEmpty)
		node.after(0.5, [this] { showRow(0); });
}

void GetItemWithTextView::buildRows(const std::vector<ItemInfo> &things)
{
	size_t rows = (things.size() + perRow - 1) / perRow;
	Size view = scrollView->getContentSize();
	double height = std::max(pitch * static_cast<double>(rows) + 2 * margin, view.height);
	scrollView->setInnerContainerSize({view.width, height});
	scrollView->setTouchEnabled(height > view.height);
	rows_.assign(rows, {});
	for (size_t i = 0; i < things.size(); i++) {
		auto cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = things[i], .bSwallowTouches = true, .nodeScroll = scrollView, .isHideReplaceRes = true});
		double columns = static_cast<double>(rows == 1 ? things.size() : perRow);
		double x = (view.width - columns * cellWidth) / 2 + (static_cast<double>(i % perRow) + 0.5) * cellWidth;
		cell->node.setAnchorPoint({0.5, 0.5});
		cell->node.setPosition(x, rows == 1 ? height / 2 : margin + pitch / 2); // where it appears
		scrollView->addChild(Ref<Node>(&cell->node));
		cell->prepareAppearAni();
		rows_[i / perRow].push_back(Ref<Node>(&cell->node));
	}
	scrollView->jumpToBottom();
}

void GetItemWithTextView::showRow(size_t row)
{
	if (row >= rows_.size()) {
		child("nodeBottomTips")->setVisible(true);
		setAutoClose(true);
		return;
	}
	for (size_t before = 0; before < row; before++)
		for (auto &cell : rows_[before])
			cell->run(eased(moveBy(pushSeconds, {0, pitch}), "EaseSineOut"));
	double after = row ? pushSeconds : 0;
	for (auto &cell : rows_[row]) {
		cell->after(after, [item = cell->as<CommonItemBase>()] { item->showAppearAni(); });
		after += cellSeconds;
	}
	node.after(after + rowSeconds, [this, row] { showRow(row + 1); });
}

void GetItemWithTextView::onDestroy(bool, bool byExit)
{
	send("MESSAGE_UI_ITEM_GetItemWithTextView_PANELCLOSE");
	if (!byExit)
		ZadaDShowKingdomPowerTip({KingdomPowerEnum::REPORT});
}

} // namespace game
