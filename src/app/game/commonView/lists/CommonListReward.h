#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/owned.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"

namespace game {

// What a feature has brought, in rows under a banner: cells come one after another, and the list follows them.
//
//	gUIMgr->showBox<CommonListReward>(CommonListReward::Args::of<RewardCell>("nodeAcademyReward", records, {.rowNum = 2}));
//
// A cell with runAnimation() plays it when it has come.
class CommonListReward : public basePanel {
public:
	struct Look {
		Value title = {};                       // deferred or plain; "Rewards" without one
		int rowNum = 5;                         // cells a row
		double itemWidth = 90, itemHeight = 90; // the room of a cell
		double interval = 25, paddingTop = 30, paddingBottom = 30;
		OwnedCall<> backHandle = {}; // when it has been closed
	};
	struct Args : Look {
		std::vector<std::function<Ref<Node>()>> cells; // each makes its own
		std::function<void(Node &cell)> runAnimation;

		template <class Cell>
		static Args of(const std::string &layout, const std::vector<typename Cell::Record> &records, const Look &look)
		{
			Args args{look, {}, {}};
			for (auto &record : records)
				args.cells.push_back([layout, record] {
					Ref<Node> cell = loadLayout(layout);
					cell->template as<Cell>()->init(record);
					return cell;
				});
			if constexpr (requires(Cell &cell) { cell.runAnimation(); })
				args.runAnimation = [](Node &cell) { cell.template as<Cell>()->runAnimation(); };
			return args;
		}
		static Args from(const Value &data); // {title, items}: things in their usual cells
	};
	explicit CommonListReward(Node &layout);
	void onInit(const Args &args);

private:
	void onExitPanel() override;
	void buildRows();
	void showRow(size_t row);
	double follow(size_t row);

	Ref<ScrollView> scrollView = child<ScrollView>("scrollView");
	Args args_;
	std::vector<NodeList> rows_;
};

} // namespace game
