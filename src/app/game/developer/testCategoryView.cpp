/*
 * Builds a panel whose list shows groups as headers, with rows of five numbered cells under an
 * open one. The panel owns the records, a header item measures and draws itself from its record,
 * and ListRows fills the open space of that item with copies of a row. Both sides work from the
 * same constants, so the measured height matches the rows laid into it. A click flips the record's
 * flag, and the list is given new cells so that heights and rows are worked out again.
 */
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/lists/ListRows.h"
#include "engine/layout/Container.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// A list of groups that open and close, each with rows of numbered cells.
namespace game::developer {

namespace {

constexpr int cellsInRow = 5;
constexpr double width = 600, rowHeight = 120, paddingSubTop = 5, paddingSubBottom = 15, paddingSubSpace = 10, head = 50;

struct Category {
	int id = 0;
	bool collapsed = true;
	int items = 0;
	// Rounds up, so that a row that isn't full still counts: 33 items give (33 + 4) / 5 = 7 rows.
	int rows() const { return collapsed ? 0 : (items + cellsInRow - 1) / cellsInRow; }
};

class testCategoryItem : public View {
public:
	using Record = Category;
	explicit testCategoryItem(Node &on) : View(on) { btnTitle->passDrags(); }

	static Size measureSize(const Category &record)
	{
		int rows = record.rows();
		if (record.collapsed)
			return {width, head};
		// An open group without items keeps the height of one row, which leaves room for the label
		// that says it is empty.
		if (rows == 0)
			return {width, head + rowHeight};
		// For 33 items: 7 * 120 + 6 * 10 + 5 + 15 + 50 = 970.
		return {width, rows * rowHeight + (rows - 1) * paddingSubSpace + paddingSubTop + paddingSubBottom + head};
	}

	void init(const Category &record, int)
	{
		auto [w, h] = measureSize(record);
		node.setContentSize(w, h);
		child("nodeContent")->setContentSize(w - 10, h - 10);
		child("nodeContent")->setPosition(w / 2, h / 2);
		btnTitle->setContentSize(w - 10, 40);
		btnTitle->setPosition((w - 10) / 2, h - 10 - 20);
		btnTitle->setTitleText("category - " + std::to_string(record.id) + " - " + (record.collapsed ? "collpased" : "expanded"));
		lblEmpty->setPosition((w - 10) / 2, (h - 10 - 40) / 2);
		lblEmpty->setString("Empty~");
		lblEmpty->setVisible(!record.collapsed && record.items == 0);
	}

	const Ref<Button> btnTitle = child<Button>("btnTitle");

private:
	Ref<Label> lblEmpty = child<Label>("lblEmpty");
};

class testCategorySubItem : public View {
public:
	explicit testCategorySubItem(Node &on) : View(on)
	{
		Ref<Container> content = child<Container>("nodeContent");
		cells_.push_back(child("nodeCell"));
		while (cells_.size() < cellsInRow)
			cells_.push_back(cells_[0]->clone());
		// The first cell already hangs in the layout, so just the copies are added.
		for (auto &cell : cells_)
			if (!cell->getParent())
				content->addChild(cell);
		content->forceDoLayout();
		content->setFlow(Container::Flow::none); // places stay when some are hidden
	}

	void initData(const Category &record, int row)
	{
		// Rows count from 1: row 7 of 33 items starts at 30, shows 31 to 33 and hides its last two
		// cells.
		int start = (row - 1) * cellsInRow;
		for (int i = 0; i < cellsInRow; i++) {
			Node &cell = *cells_[static_cast<size_t>(i)];
			cell.setVisible(start + i < record.items);
			childOf<Label>(cell, "lblNum")->setString(std::to_string(start + i + 1));
		}
	}

private:
	NodeList cells_;
};

class testCategoryView : public basePanel {
public:
	explicit testCategoryView(Node &layout) : basePanel(layout)
	{
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		nodeItem->setVisible(false);
		list->add(std::make_unique<ListRows>(
			*list,
			ListRows::Options{.rowCount = [this](size_t record) { return categories_[record].rows(); },
							  .make = [this] { return nodeItem->clone(); },
							  .fill = [this](Node &cell, size_t record,
											 int row) { cell.as<testCategorySubItem>()->initData(categories_[record], row); },
							  .height = rowHeight,
							  .paddingBottom = paddingSubBottom,
							  .space = paddingSubSpace}));
		list->init(cells(), {});
	}

private:
	Cells cells()
	{
		return cellsOf<testCategoryItem>(child("nodeCategoryItem"), categories_, [this](auto &item, auto &record, int) {
			// The id is copied, and the click looks the record up by it.
			item.btnTitle->setClickCallback([this, id = record.id] { onCategoryItemClicked(id); });
		});
	}

	void onCategoryItemClicked(int id)
	{
		for (auto &category : categories_)
			if (category.id == id)
				category.collapsed = !category.collapsed;
		list->refreshList(cells());
	}

	std::vector<Category> categories_{{1, true, 3},  {2, true, 0},  {3, false, 2}, {4, true, 1},
									  {5, true, 84}, {6, true, 33}, {7, true, 4}};
	Ref<Node> nodeItem = child("nodeItem");
	commonScrollView *list = child<ScrollView>("scrollView")->as<commonScrollView>();
};

const Screen<testCategoryView> testCategoryViewScreen{"testCategoryView"};

} // namespace

} // namespace game::developer
