/*
 * Presents received things in rows that appear one after another. onInit() keeps the arguments and
 * starts the effects; buildRows() then makes and places all cells unseen, and showRow(0) begins
 * the sequence. Each showRow() asks follow() to scroll, fades its cells in and sets a timer for
 * the next row, until the hint at the bottom ends the chain. buildRows() has to come first, since
 * the others rely on its rows_ and on the sizes it gives the scroll view.
 */
#include "app/game/commonView/lists/CommonListReward.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/direction.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/things.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "engine/node/Actions.h"

namespace game {

const Screen<CommonListReward> commonListRewardScreen{"CommonListReward"};

namespace {

constexpr double rowSeconds = 0.3, cellSeconds = 0.1, followSpeed = 507;

} // namespace

CommonListReward::Args CommonListReward::Args::from(const Value &data)
{
	return of<CommonItemView>("CommonItemView", thingsOf(data["items"]), {.title = data["title"], .itemWidth = 106});
}

CommonListReward::CommonListReward(Node &layout) : basePanel(layout, true)
{
	setIsHidePrePanel(false);
	setPlayOpenSound("sound_common_reward");
	setPlayCloseSound("sound_politics_button_click");
}

void CommonListReward::onInit(const Args &args)
{
	args_ = args;
	setLocalString(child<Label>("txtTitle"), args.title ? args.title : i18nt(100031), true);
	child("nodeBottomTips")->setVisible(false);
	setAutoClose(false); // by the tap that brought it; many aren't closed by a hasty one either
	node.after(args.cells.size() <= 4 ? 0.2 : 0.5, [this] { setAutoClose(true); });
	ZadaDPlayCreatorAnim(*this,
						 {.layout = "effect_ui_common_reward_01", .addToObj = child("nodeAniLight"), .isAutoRemove = true});
	ZadaDPlayCreatorAnim(
		*this, {.layout = "effect_ui_common_reward_02", .addToObj = child("nodeAniLoop"), .addCheck = true, .loop = true});
	node.after(0.15, [this] {
		ZadaDPlayCreatorAnim(*this,
							 {.layout = "effect_ui_common_reward_03", .addToObj = child("nodeAniLine"), .isAutoRemove = true});
	});
	buildRows();
	showRow(0);
}

void CommonListReward::buildRows()
{
	// Rounds up: 11 cells at 5 a row make 3 rows. The max() prevents a division by zero.
	auto perRow = static_cast<size_t>(std::max(1, args_.rowNum)), count = args_.cells.size(),
		 rows = (count + perRow - 1) / perRow;
	// Gaps lie only between rows, hence one interval less: three rows of 90 with gaps of 25 and 30
	// above and below need 380.
	double width = scrollView->getContentSize().width, most = child("placeList")->getContentSize().height;
	double height =
		static_cast<double>(rows) * (args_.itemHeight + args_.interval) - args_.interval + args_.paddingTop + args_.paddingBottom;
	scrollView->setContentSize(width, std::min(height, most));
	scrollView->setInnerContainerSize({width, height});
	scrollView->setTouchEnabled(height > most);
	scrollView->setVisible(count > 0);
	child("bgList")->setContentSize(child("bgList")->getContentSize().width, std::min(height, most));

	rows_.assign(rows, {});
	for (size_t i = 0; i < count; i++) {
		size_t row = i / perRow, column = i % perRow;
		// a single row stands in the middle; in several all begin at the same edge
		double cells = static_cast<double>(rows == 1 ? count : perRow), left = (width - cells * args_.itemWidth) / 2;
		Ref<Node> cell = args_.cells[i]();
		cell->setAnchorPoint({0.5, 0.5});
		double x = left + (static_cast<double>(column) + 0.5) * args_.itemWidth;
		// Heights count from the bottom, so the first row has the greatest: with 380 the rows'
		// middles are at 305, 190 and 75.
		cell->setPosition(VellDFPosX(width - x, width), height - args_.paddingTop - args_.itemHeight / 2 -
															static_cast<double>(row) * (args_.itemHeight + args_.interval));
		// The opacity must reach the children too, or they would show before their cell's turn.
		cell->setCascadeOpacityEnabledEx(true);
		cell->setOpacity(0);
		scrollView->addChild(cell);
		rows_[row].push_back(cell);
	}
	scrollView->jumpToTop();
}

void CommonListReward::showRow(size_t row)
{
	// Also reached at once when there are no cells.
	if (row >= rows_.size()) {
		child("nodeBottomTips")->setVisible(true);
		return;
	}
	double wait = follow(row), delay = wait;
	for (auto &cell : rows_[row]) {
		cell->run(sequence({engine::delay(delay), fadeTo(0.15, 255), call([this, cell = cell.get()] {
								if (args_.runAnimation)
									args_.runAnimation(*cell);
							})}));
		delay += cellSeconds;
	}
	// Doesn't wait for the last cell: of five, the fifth begins after 0.4 seconds, the next row
	// after 0.3.
	node.after(wait + rowSeconds, [this, row] { showRow(row + 1); });
}

// The list goes down until the row can be seen whole, in so many seconds.
double CommonListReward::follow(size_t row)
{
	double content = scrollView->getInnerContainerSize().height, window = scrollView->getContentSize().height;
	// Measured from the top, with the gap below the row. For the third row above, that is 375; a
	// window of 300 hides 75 of it, and of the 80 that can be scrolled this is 93.75 percent.
	double end = args_.paddingTop + static_cast<double>(row + 1) * (args_.itemHeight + args_.interval);
	double hidden = std::min(end, content) - window;
	if (hidden <= 0 || content <= window)
		return 0;
	double seconds = (args_.itemHeight + args_.interval) / followSpeed;
	scrollView->scrollToPercentVertical(100 * hidden / (content - window), seconds, false);
	return seconds;
}

void CommonListReward::onExitPanel()
{
	// Taken out before the call, so it runs once; without a handler nothing happens.
	std::exchange(args_.backHandle, {})();
}

} // namespace game
