#include "app/game/battleView/result/RewardViewAni.h"

#include "app/common/read/itemRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "server/ResourceEnum.h"

namespace game::RewardViewAni {

constexpr size_t shownAtOnce = 4;

static void reveal(Node &cell, const char *cue)
{
	auto view = cell.as<CommonItemBase>();
	const ItemInfo &thing = view->getItemInfo();
	bool isRare = thing.type != ResourceTypeEnum::HERO && RewardCtrl::checkIsRareItem(thing);
	bool isCelebrated = thing.type == ResourceTypeEnum::ITEM && itemRead::getItemBase(thing.id)["sound"] == 1;
	soundAux->playName(cue ? cue : isCelebrated ? "sound_battle_rareitem" : "sound_battle_commonitem");
	view->showAppearAni(isRare ? CommonItemBase::Appear::rare : CommonItemBase::Appear::usual);
}

static Flow<> revealAll(Context &c, RewardList list)
{
	co_await g_t::delay(list.pace);
	NodeList cells = list.scrollView->getInnerContainer()->getChildren();
	if (cells.size() > shownAtOnce)
		c.call("scroll", flow([=](Context &) -> Flow<> {
				   constexpr double rest = 0.6, back = 0.4;
				   double seconds = double(cells.size() - shownAtOnce) * list.pace;
				   co_await g_t::delay(1.05);
				   UIUtil::scrollToEnd(*list.scrollView, seconds);
				   co_await g_t::delay(seconds + rest);
				   UIUtil::scrollToBeginning(*list.scrollView, back); // the first of them stand there whole
				   co_await g_t::delay(back);
			   }));
	for (size_t i = 0; i < cells.size(); i++) {
		if (i)
			co_await g_t::delay(list.pace);
		reveal(*cells[i], list.cue);
	}
}

void createList(ScrollView &scroll, const std::vector<ItemInfo> &things)
{
	constexpr double cellWidth = 90, cellGap = 13, cellSide = 38;
	constexpr size_t centred = 4;
	double count = double(things.size()), pitch = cellWidth + cellGap;
	Size room = scroll.getContentSize();
	double width = std::max(room.width, count * pitch - cellGap + 2 * cellSide);
	scroll.setInnerContainerSize({width, room.height});
	double x = things.size() <= centred ? width / 2 - (count - 1) / 2 * pitch : cellSide + cellWidth / 2;
	for (const ItemInfo &thing : things) {
		auto cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = thing, .nodeScroll = Ref<ScrollView>(&scroll), .isHideReplaceRes = !thing.tag});
		cell->node.setAnchorPoint({0.5, 0.5});
		cell->node.setScale(cellWidth / cell->node.getContentSize().width);
		cell->node.setPosition(UIUtil::fromBeginning(scroll, x), room.height / 2);
		scroll.addChild(Ref<Node>(&cell->node));
		cell->prepareAppearAni();
		x += pitch;
	}
	UIUtil::jumpToBeginning(scroll);
}

Tab tabShowRewardItems(const RewardList &list)
{
	return Tab{{"s1", [list](Context &c) { c.call("s2", flow([list](Context &inner) { return revealAll(inner, list); })); }},
			   {"final", [list] { list.mask->setVisible(false); }}};
}

Tab tabShowReward(const RewardList &items, const RewardList &heroes)
{
	return flow([items, heroes](Context &c) -> Flow<> {
		co_await c.call("items", tabShowRewardItems(items));
		co_await c.call("heroes", tabShowRewardItems(heroes));
	});
}

} // namespace game::RewardViewAni
