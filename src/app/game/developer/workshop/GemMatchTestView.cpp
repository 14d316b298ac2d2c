/*
 * Creates gem boards in portions, one portion per step of a flow, and counts those on which
 * allBoom(true) still finds something. The button starts the flow, which reports progress in a
 * label and draws the recorded snapshots of a board into a container that can be dragged and
 * zoomed. Board and random generator belong to the view and are used on by each run, so only one
 * run may be active at a time.
 */
#include "app/common/read/gemRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/developer/testPanel.h"
#include "battle/BattleBatch.h"
#include "battle/NRand.h"
#include "battle/gem/GemBoard.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <chrono>
#include <cmath>

namespace game::developer {

namespace {

using Snapshots = std::vector<std::vector<battle::Gem>>;

// The steady clock does not jump when the system time is set, so differences of it are true
// durations.
double wallSeconds()
{
	return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Fills boards by the thousand, and counts those that would match by themselves: there should be none.
class GemMatchTestView : public testPanel {
public:
	explicit GemMatchTestView(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		setHaveTextField(true);
		child<Button>("btnBack")->setCheckReconnect(false);
		Value even = battle::evenWeights();
		board_.setSize(rowMax, colMax);
		// The board gets the address of nRand_, which is declared before board_ and so is
		// destroyed after it.
		board_.init({.eliminateWeightCfg = even["weightConfig"],
					 .initWeightCfg = even["weightConfigInit"],
					 .heroNumList = Value::list({1, 1, 1, 1, 1}),
					 .nRand = &nRand_});
		for (auto [name, count] : {std::pair("boxTotal", &totalCount_), {"boxPerFrame", &perFrameCount_}})
			child<EditBox>(name)->addEditBoxEventListener([count = count](EditBox &box, EditBoxEvent event) {
				// Text that is not a number gives NAN and leaves the former count in force, so a
				// half-typed entry does no harm.
				double number = Value(box.getString()).toReal(NAN);
				if (event == EditBoxEvent::changed && std::isfinite(number))
					*count = number;
			});
		on("btnStart", [this] {
			log("-----------------测试初始珠盘生成----------------");
			// Ends a run that is still going; two of them would fill the same board_ in turns.
			c().stop("GemMatchTestView_tabTestGemboardInitBoard");
			c().call("GemMatchTestView_tabTestGemboardInitBoard", flow(this, &GemMatchTestView::tabTestGemboardInitBoard));
		});
		on("btn_updateGemBoardViewPerFrame", [this] {
			showsSteps_ = !showsSteps_;
			child<Button>("btn_updateGemBoardViewPerFrame")
				->setTitleText(format("更新珠盘替换步骤展示（%s）", {showsSteps_ ? "打开" : "关闭"}));
		});
		drawGrid();
		director().touches().listen(*child("touchNode"),
									{.began = [](const Touch &) { return true; },
									 .moved =
										 [this](const Touch &touch) {
											 // Moves by the way since the last event: from (100,
											 // 50) to (110, 45) shifts the container by (10, -5).
											 container_->setPosition(container_->getPosition() + touch.current - touch.previous);
										 }});
		director().touches().listenWheel(*child("ccsView"), [this](Point, Point amount) {
			// An amount of 30 lowers the scale by 0.5. The clamp keeps it from turning negative,
			// which would mirror the picture.
			scale_ = std::clamp(scale_ - amount.y / 60, 0.0, 10.0);
			container_->setScale(scale_);
			return true;
		});
	}

private:
	static constexpr int rowMax = 5, colMax = 7;
	static constexpr double gemSize = 80;

	void drawGrid()
	{
		constexpr double far = 10000;
		constexpr Color gray{90, 90, 90}, red{255, 0, 0}, green{0, 255, 0};
		container_->setPosition(0, director().screen().realSize.height / 2);
		child("nodeStage")->addChild(container_);
		// Lines lie 100 apart, 201 in each direction. They are drawn in container_ itself, not in
		// children, so draw() can remove the boards and leave the grid.
		for (double at = -far; at <= far; at += 100) {
			container_->line({at, -far}, {at, far}, gray);
			container_->line({-far, at}, {far, at}, gray);
		}
		container_->line({0, 0}, {far, 0}, red);
		container_->line({0, 0}, {0, -far}, green);
	}

	void tell(const std::string &text, bool isSound)
	{
		auto label = child<Label>("labResult");
		label->setString(text);
		label->setTextColor(isSound ? Color{0, 255, 0} : Color{255, 0, 0});
	}

	Flow<> tabTestGemboardInitBoard(Context &)
	{
		std::vector<Snapshots> failed;
		// Both counts are copied here, so typing during a run changes only the next one.
		double total = totalCount_, perFrame = perFrameCount_, start = wallSeconds();
		int done = 0;
		log("GemMatchTestView:tabTestGemboardInitBoard() list length " + std::to_string(failed.size()));
		while (done < total) {
			// The second condition cuts the last portion: 250 boards at 100 per frame are made as
			// 100, 100 and 50.
			for (int i = 0; i < perFrame && done < total; i++, done++) {
				board_.recycleAllGem();
				// Replaces the snapshots of the board before by an empty record, so that those
				// read below belong to this board alone.
				board_.debug_allGems_dealAutoEliminateOnInit.emplace();
				board_.createBoard();
				if (board_.allBoom(true)) {
					log("-----------------新产生的宝石 会自动消除----------------");
					// Copied, as the next round throws the record away.
					failed.push_back(*board_.debug_allGems_dealAutoEliminateOnInit);
				}
			}
			tell(format("测试初始珠盘生成（%s / %s）\n耗时 %s秒",
						{Value(total).toText(), std::to_string(done), format("%.3f", {wallSeconds() - start})}),
				 failed.empty());
			if (showsSteps_ && board_.debug_allGems_dealAutoEliminateOnInit)
				draw(*board_.debug_allGems_dealAutoEliminateOnInit);
			// Gives control back between portions, so that the label is redrawn and the game does
			// not stand still until all boards are done.
			co_await g_t::delay(0);
		}
		co_await g_t::delay(0);
		tell(format("测试初始珠盘生成（%s / %s）\n耗时 %s秒\n 出现初始可消除的次数: %s",
					{Value(total).toText(), std::to_string(done), format("%.3f", {wallSeconds() - start}),
					 std::to_string(failed.size())}),
			 failed.empty());
		// The last failed board stays on show, in place of the steps drawn during the run.
		if (!failed.empty())
			draw(failed.back());
	}

	// One below the other.
	void draw(const Snapshots &snapshots)
	{
		constexpr double height = rowMax * gemSize, gap = 100, left = 50;
		container_->removeAllChildren();
		double number = 0;
		for (auto &gems : snapshots) {
			number++;
			auto board = make<DrawNode>();
			// The y axis points up, so later snapshots get lower values: with a height of 400 and
			// a gap of 100, the first lies at -400 and the second at -900.
			board->setPosition(left, -(number * height + (number - 1) * gap));
			board->line({0, 0}, {colMax * gemSize, 0}, {255, 0, 0});
			board->line({0, 0}, {0, height}, {0, 255, 0});
			container_->addChild(board);
			for (const battle::Gem &gem : gems) {
				auto picture = make<Sprite>(gemRead::getGemIcon(gem.gemFactionType, gem.gemKindType, gem.gemEffectType));
				picture->setContentSize(gemSize, gemSize);
				// Rows and columns count from 1 at the lower left, and half a cell leads to the
				// middle: column 1 lies at 40, row 5 at 360.
				picture->setPosition((gem.col - 0.5) * gemSize, (gem.row - 0.5) * gemSize);
				board->addChild(picture);
			}
		}
	}

	double totalCount_ = 100, perFrameCount_ = 100, scale_ = 1;
	bool showsSteps_ = false;
	// Seeded once per view; a second run goes on in the same random sequence instead of repeating
	// the first.
	battle::NRand nRand_{uint64_t(randomWhole(1, 10'000'000))};
	battle::GemBoard board_;
	Ref<DrawNode> container_ = make<DrawNode>();
};

const Screen<GemMatchTestView> gemMatchTestViewScreen{"GemMatchTestView"};

} // namespace

} // namespace game::developer
