/*
 * Fills the numbered day cells of a box with presents and sizes the box to the rows they take.
 * showPresentDays() hides cells beyond the given days, and showDay() sets the item, its mark and
 * its button.
 */
#include "app/game/commonView/events/presentDays.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/widget/Button.h"

namespace game {

static void showDay(Node &cell, int number, const PresentDay &day)
{
	constexpr double patience = 1.5; // seconds after a tap until it can be asked for again: it may have been refused
	using resItemFactory::Mark;
	setLocalString(cell.find<Label>("labDay"), i18nt("month_day", {{"day", number}}));
	auto item = cell.find("CommonItemView")->as<CommonItemView>();
	item->init(day.thing);
	// Waiting goes before taken when both are set.
	resItemFactory::markItem(Ref<Node>(&item->node), day.waits ? Mark::glows : day.isTaken ? Mark::taken : Mark::none);
	auto btnTake = cell.find<Button>("btnTake");
	btnTake->setVisible(day.waits);
	btnTake->setTouchEnabled(true);
	// The callback has its own copy of take, so the list of days needn't outlive this call.
	btnTake->setClickCallback([btnTake, take = day.take] {
		btnTake->setTouchEnabled(false);
		btnTake->after(patience, [btnTake] { btnTake->setTouchEnabled(true); });
		take();
	});
}

void showPresentDays(const View &box, const std::vector<PresentDay> &days)
{
	auto count = int(days.size());
	// Ends at the first missing name, so the cells must be numbered without gaps from day1.
	for (int number = 1; Ref<Node> cell = box.node.find("day" + std::to_string(number)); number++) {
		cell->setVisible(number <= count); // who comes late finds fewer
		if (number <= count)
			showDay(*cell, number, days[size_t(number) - 1]);
	}
	// 7 days make (7 + 2) / 3 = 3 rows, and a height of 148 + 492 = 640.
	box.child("nodeMain")->setContentSize(600, 148 + 164 * ((count + 2) / 3)); // three in a row
}

} // namespace game
