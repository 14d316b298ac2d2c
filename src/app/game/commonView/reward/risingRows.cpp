/*
 * Lays out cells for won things in a scroll view and lets them appear row by row. fill() has to
 * come before rise(): it builds all cells in the place of the lowest row and keeps them by row.
 * rise() then starts showRow(), which lifts the earlier rows, reveals its own and schedules the
 * next until none is left.
 */
#include "app/game/commonView/reward/risingRows.h"

#include "app/common/helpers/direction.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/RewardCtrl.h"
#include "engine/node/Actions.h"

namespace game {

constexpr double cellSeconds = 0.06, pushSeconds = 0.08;

void risingRows::fill(const std::vector<ItemInfo> &things, const Look &look)
{
	look_ = look;
	// Rounds up: 9 things at 4 per row make (9 + 3) / 4 = 3 rows. perRow must not be 0.
	size_t rows = (things.size() + look.perRow - 1) / look.perRow;
	Size room = view().getContentSize();
	double height = std::max(look.pitch * double(rows) + 2 * look.margin, room.height);
	view().removeAllChildren();
	view().setInnerContainerSize({room.width, height});
	view().setTouchEnabled(height > room.height);
	rows_.assign(rows, {});
	for (size_t i = 0; i < things.size(); i++) {
		auto cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = things[i],
						   .bSwallowTouches = true,
						   .nodeScroll = Ref<ScrollView>(&view()),
						   .isHideReplaceRes = !things[i].tag});
		// A single row is centred by its own count, while an unfilled last row keeps the columns
		// of those above.
		double columns = double(rows == 1 ? things.size() : look.perRow);
		double x = (room.width - columns * look.cellWidth) / 2 + (double(i % look.perRow) + 0.5) * look.cellWidth;
		cell->node.setAnchorPoint({0.5, 0.5});
		// With three rows of pitch 116 and margin 40, the first starts at 98 and two pushes bring
		// it to 330, which leaves 98 above it in a height of 428.
		cell->node.setPosition(VellDFPosX(room.width - x, room.width),
							   rows == 1 ? height / 2 : look.margin + look.pitch / 2); // where it appears
		view().addChild(Ref<Node>(&cell->node));
		cell->prepareAppearAni();
		rows_[i / look.perRow].push_back(Ref<Node>(&cell->node));
	}
	view().jumpToBottom();
}

void risingRows::rise(std::function<void()> finished)
{
	finished_ = std::move(finished);
	showRow(0);
}

void risingRows::showRow(size_t row)
{
	if (row >= rows_.size()) {
		// Emptied before the call, so the callback may start another rise(). With no things it is
		// called at once, from within rise().
		if (auto then = std::exchange(finished_, nullptr))
			then();
		return;
	}
	for (size_t before = 0; before < row; before++)
		for (auto &cell : rows_[before])
			cell->run(eased(moveBy(pushSeconds, {0, look_.pitch}), "EaseSineOut"));
	double begun = row ? pushSeconds : 0, after = begun;
	for (auto &cell : rows_[row]) {
		cell->after(after, [item = cell->as<CommonItemBase>()] {
			item->showAppearAni(RewardCtrl::checkIsRareItem(item->getItemInfo()) ? CommonItemBase::Appear::rare
																				 : CommonItemBase::Appear::usual);
		});
		after += cellSeconds;
	}
	bool isLast = row + 1 == rows_.size(); // nobody waits for what doesn't come
	// A first row of 4 cells waits 0 + 0.15 + 0.4 - 0.08 = 0.47 seconds, longer than a push takes.
	double next = isLast ? after + 0.1 : begun + 0.15 + 0.1 * double(rows_[row].size()) - pushSeconds;
	node.after(next, [this, row] { showRow(row + 1); });
}

} // namespace game
