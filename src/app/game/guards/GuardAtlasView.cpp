/*
 * Lists the kinds of troops from the configuration, grouped by stars and filtered by the chosen
 * camp's tab. show rebuilds groups_ and hands it to the list, which makes a GuardItemArea with a
 * heading for each group, while ListRows asks back for the number, nodes and contents of the rows.
 * Those callbacks find their group by its index in groups_, so the groups and the list have to
 * change together.
 */
#include "app/common/read/guardRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/lists/ListRows.h"
#include "app/game/guards/guardLooks.h"

namespace game {

namespace {

// fillRow takes this many children from each row, so the layout's guardRow must hold at least four
// cells.
constexpr int inRow = 4;
constexpr double rowHeight = 188, headHeight = 44;

// A kind of troop at its highest level.
class KindCell : public View {
public:
	explicit KindCell(Node &cell) : View(cell)
	{
		auto button = child<Button>("btnDetail");
		button->passDrags();
		button->setActionTarget(Ref<Node>(&cell));
		button->setClickCallback([this] {
			gUIMgr->showBox("GuardAttributeDetail",
							Value::table({{"troopsID", id_}, {"level", GuardRead::getGuardMaxLevel(id_)}}));
		});
	}
	void init(int troopsID)
	{
		// The click reads id_ when it happens, so a cell that is filled again opens the kind it
		// shows now.
		id_ = troopsID;
		guards::showTroop(*this, id_);
		guards::showLevel(*this, id_, GuardRead::getGuardMaxLevel(id_));
	}

private:
	int id_ = 0;
};

struct Group { // of equal stars
	int rarity = 0;
	std::vector<int> kinds; // troopsIDs
	// Rounds up: 8 kinds give (8 + 3) / 4 = 2 rows, 9 give 3, and none give 0.
	int rows() const { return (int(kinds.size()) + inRow - 1) / inRow; }
};

class GuardItemArea : public View {
public:
	using View::View;
	using Record = Group;
	// Uses the same rowHeight as ListRows, so that heading and rows fit the area: 5 kinds take 44
	// + 2 * 188 = 420.
	static Size measureSize(const Group &group) { return {560, headHeight + rowHeight * group.rows()}; }
	void init(const Group &group, int)
	{
		node.setContentSize(measureSize(group));
		child("itemNodeStar")->setPositionY(node.getContentSize().height - headHeight / 2);
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = group.rarity, .forceDoLayout = true});
	}
};

} // namespace

// All kinds of troops that there are, the rarest first.
class GuardAtlasView : public touchPanel {
public:
	explicit GuardAtlasView(Node &layout) : touchPanel(layout)
	{
		child("guardRow")->setVisible(false);
		list_->add(std::make_unique<ListRows>(
			*list_,
			ListRows::Options{.rowCount = [this](size_t group) { return groups_[group].rows(); },
							  .make = [this] { return child("guardRow")->clone(); },
							  .fill = [this](Node &row, size_t group, int number) { fillRow(row, groups_[group], number); },
							  .height = rowHeight}));
		list_->init({}, {.paddingBottom = 8});
	}
	void onInit()
	{
		// Tab 1, chosen at the start, becomes camp 0, which show takes as all camps; tab 2 becomes
		// camp 1.
		camps_.init({.parent = child("nodeElements"), .selectedIndex = 1, .tableChangleCallback = [this](int tab, auto) {
						 show(tab - 1);
					 }});
	}

private:
	void show(int camp)
	{
		constexpr int rarest = 5;
		// The cells are given back while groups_ still matches them; only then is it emptied.
		list_->recycleAll();
		groups_.clear();
		for (int rarity = rarest; rarity >= 1; rarity--) {
			Group group{rarity, {}};
			for (const Value &row : GuardRead::getGuardBaseRarityList(rarity))
				if (!camp || row["camp"] == camp)
					group.kinds.push_back(row["index"].toInt());
			// A rarity without kinds in this camp gets no group, so no heading stands above
			// nothing.
			if (!group.kinds.empty())
				groups_.push_back(group);
		}
		list_->refreshList(cellsOf<GuardItemArea>(child("guardArea"), groups_));
		child<ScrollView>("guardScrollView")->jumpToTop();
	}
	void fillRow(Node &row, const Group &group, int number)
	{
		for (int i = 0; i < inRow; i++) {
			// Row numbers start at 1. With 6 kinds, row 2 covers places 4 to 7: it fills 4 and 5
			// and hides the other two cells. Visibility is set both ways because a row may have
			// been used before.
			size_t at = size_t((number - 1) * inRow + i);
			Ref<Node> cell = row.getChildren()[size_t(i)];
			cell->setVisible(at < group.kinds.size());
			if (at >= group.kinds.size())
				continue;
			cell->as<KindCell>()->init(group.kinds[at]);
			childOf<Button>(*cell, "btnDetail")->setCheckScroll(child<ScrollView>("guardScrollView"));
		}
	}

	commonTableUI camps_;
	std::vector<Group> groups_;
	commonScrollView *list_ = child<ScrollView>("guardScrollView")->as<commonScrollView>();
};

const Screen<GuardAtlasView> guardAtlasViewScreen{"GuardAtlasView"};

} // namespace game
