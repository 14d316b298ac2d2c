#include "app/game/bag/BagView.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/bag/BagPopUpView.h"
#include "app/game/bag/BagSynthesisItem.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "server/ResourceEnum.h"

namespace game {

using ItemDef::BagCategory;

const Screen<BagView> bagViewScreen{"BagView"};

// --- a stack

// Full stacks, and what is left over. Who has a mountain of something sees it in the last one.
static std::vector<BagItemListItem::Record> splitIntoStacks(const Value &item, bool isHideProgress)
{
	int64_t id = item["itemCfgID"].toWhole(), left = item["num"].toWhole();
	Value row = itemRead::getItemBase(id);
	int64_t stack = row["canStack"] == 1 ? std::max<int64_t>(1, row["maxStack"].toWhole()) : 1;
	constexpr size_t mostStacks = 100;
	std::vector<BagItemListItem::Record> stacks;
	while (left > 0) {
		int64_t count = stacks.size() + 1 < mostStacks ? std::min(left, stack) : left;
		stacks.push_back({id, count, isHideProgress});
		left -= count;
	}
	return stacks;
}

std::vector<BagItemListItem::Record> BagItemListItem::stacksOf(int category)
{
	std::vector<Record> stacks;
	for (const Value &item : ctrl<PlayerBagCtrl>().filterItem(category))
		for (auto &stack : splitIntoStacks(item, category == BagCategory::All))
			stacks.push_back(stack);
	return stacks;
}

BagItemListItem::BagItemListItem(Node &cell) : View(cell)
{
	HintButton::extend(child<Button>("btnTouch"), gHintType::BAG_ITEM);
}

void BagItemListItem::init(const Record &stack, int)
{
	stack_ = stack;
	Value row = itemRead::getItemBase(stack.itemCfgID);
	bool isShard = showShards(*this, stack.isHideProgress ? Value() : row, stack.num);
	auto item = child("CommonItemView")->as<CommonItemView>();
	item->init({{ResourceTypeEnum::ITEM, stack.itemCfgID, isShard ? 0 : stack.num}});
	developer::showLabel(node, std::to_string(stack.itemCfgID),
						 {node.getContentSize().width / 2, node.getContentSize().height - 8}, 18);
	item->setCustomTouchHandler([this](const ItemInfo &) {
		if (handle_)
			handle_(stack_);
	});
	auto hint = child("btnTouch")->as<HintButton>();
	hint->setHintConditionParam(stack.itemCfgID);
	hint->forceUpdate();
}

void BagItemListItem::setScroll(const Ref<ScrollView> &list)
{
	child("CommonItemView")->as<CommonItemView>()->setScroll(list);
}

// --- the bag

namespace {

constexpr int columns = 5;
constexpr Size cellSize{106, 116};

} // namespace

BagView::Args BagView::Args::from(const Value &data)
{
	const Value &page = data["cfg"] ? data["cfg"] : data; // of a jump
	return {page.isTable() ? page["category"].toInt(BagCategory::All) : page.toInt(BagCategory::All)};
}

BagView::BagView(Node &layout) : topBottomBarPanel(layout)
{
	setTopBarStyle(3, 120001);
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::BAG);
	workbench_ = child("nodeBench")->as<BagWorkbench>();
	child<Button>("btnByKind")->setClickCallback([] { gUIMgr->showBox("BagMainView"); });
	nodeTag->initTagData({.tagList = {{BagCategory::All, i18nt(120064), gHintType::BAG_ALL_TAB},
									  {BagCategory::Props, i18nt(120065), gHintType::BAG_PROPS_TAB},
									  {BagCategory::Materials, i18nt(120066), gHintType::BAG_SHARD_TAB},
									  {BagCategory::Activity, i18nt(120067)},
									  {BagCategory::Synthesis, i18nt(120045), gHintType::BAG_SYNTHESIS}},
						  .tagCallBack = [this](const Value &category) { changeBagCategory(category.toInt()); },
						  .isCenter = true});
}

void BagView::onInit(const Args &args)
{
	nodeTag->changeCurrentTag(args.category);
}

void BagView::onMessageListener()
{
	for (const char *message : {"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_SERVER_ITEM_EXPIRED"})
		listen(message, [this] { updateBagView(); });
	listen("MESSAGE_ITEM_EXCHANGE_RESULT", [this](const Value &result) { workbench_->showMade(result); });
}

void BagView::onExitPanel()
{
	ctrl<PlayerBagCtrl>().resetIsItemCheckList();
}

void BagView::changeBagCategory(int category)
{
	curBagCategory = category;
	bool isWorkbench = category == BagCategory::Synthesis;
	child("nodeBagView")->setVisible(!isWorkbench);
	child("nodeSynthesis")->setVisible(isWorkbench);
	if (isWorkbench)
		workbench_->update();
	else
		updateBagView();
	child<ScrollView>("scrollView")->jumpToTop(); // another tab was scrolled
}

void BagView::updateBagView()
{
	if (curBagCategory == BagCategory::Synthesis)
		return;
	auto stacks = BagItemListItem::stacksOf(curBagCategory);
	child("labEmpty")->setVisible(stacks.empty());
	bool isFirst = appearAniFlag.insert(curBagCategory).second;
	auto scrollView = child<ScrollView>("scrollView");
	auto cells = cellsOf<BagItemListItem>(child("bagItem"), std::move(stacks), [scrollView](BagItemListItem &cell, auto &, int) {
		cell.setScroll(scrollView);
		cell.setHandle([](const BagItemListItem::Record &stack) { queryItemInfo(stack.itemCfgID); });
	});
	using List = commonAutoScrollList;
	scrollView->as<List>()->updateScrollView(std::move(cells),
											 {.columns = columns,
											  .cellSize = cellSize,
											  .paddingTop = 6,
											  .paddingBottom = 6,
											  .appearType = isFirst ? List::AppearAniType::ForceFadeAppear : 0});
}

void BagView::queryItemInfo(int64_t itemID)
{
	gUIMgr->showBox<BagPopUpView>({itemID});
}

} // namespace game
