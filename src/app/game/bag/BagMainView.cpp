/*
 * Shows the bag as foldable sections on one tab and the workbench on the other. read() sorts the
 * stacks into sections_ and gathers those with content in shown_; cells() makes a head for each of
 * these, and ListRows fills the rows of things under it. Both work by the place in shown_, so
 * read() has to come before the list is built or refreshed. Folding changes one flag and refreshes
 * the list, without reading the bag again.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/TapGuard.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/HintDef.h"
#include "app/game/bag/BagSynthesisItem.h"
#include "app/game/bag/BagView.h"
#include "app/game/commonView/lists/ListRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

constexpr size_t perRow = 5;
// Both measureSize() and the ListRows options use rowHeight. The two have to agree, or the rows
// wouldn't fit the space that a head reserves for them.
constexpr double width = 560, titleHeight = 58, rowHeight = 118;

// All of one kind: its head, and under it the things while it isn't folded.
struct Section {
	int titleID, category;
	bool isFolded = false;
	std::vector<BagItemListItem::Record> stacks = {};
	// Rounded up to whole rows: 10 stacks give 14 / 5 = 2 rows and 11 give 15 / 5 = 3. A folded
	// section has none, whatever it holds.
	int rows() const { return isFolded ? 0 : int((stacks.size() + perRow - 1) / perRow); }
};

// The head of a section, in a cell tall enough for the rows too. Its record is a pointer, so it
// sees the present fold and stacks, and the Section has to outlive the cell.
class BagTitleItem : public View {
public:
	using Record = const Section *;
	explicit BagTitleItem(Node &cell) : View(cell) { btnTitle->passDrags(); }
	// With 11 stacks the cell is 58 + 3 * 118 = 412 high, and folded it is 58.
	static Size measureSize(const Record &section) { return {width, titleHeight + section->rows() * rowHeight}; }
	void init(const Record &section, int)
	{
		Size size = measureSize(section);
		node.setContentSize(size);
		// Heights count from the bottom, so the title is hung from the top edge: in a cell of 412
		// its middle lies at 383.
		child("nodeTitle")->setPosition(size.width / 2, size.height - titleHeight / 2);
		setLocalString(child<Label>("labItemType"), i18nt(section->titleID));
		child<Label>("labKinds")->setString(std::to_string(section->stacks.size()));
		// A turn that is still running would go on changing the angle set on the next line.
		child("sp_arrow")->stopAllActions();
		child("sp_arrow")->setRotation(section->isFolded ? 0 : 90);
	}
	void turn(bool isFolded) // it has just been folded, or opened
	{
		// init() sets the final angle, so the arrow is first put back to the old one and then
		// turned: from 90 to 0 when folded, from 0 to 90 when opened.
		child("sp_arrow")->setRotation(isFolded ? 90 : 0);
		child("sp_arrow")->run(rotateTo(0.1, isFolded ? 0 : 90));
	}
	const Ref<Button> btnTitle = child<Button>("btnTitleItem");
};

} // namespace

// The bag as one long list, kind after kind; a tap on a head folds its things away. Beside it stands the workbench. The bag's
// button opens it.
class BagMainView : public touchPanel {
public:
	explicit BagMainView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		child("rowItems")->setVisible(false);
		nodeTag_->initTagData(
			{.tagList = {{Category::All, i18nt(120064)}, {Category::Synthesis, i18nt(120045), gHintType::BAG_SYNTHESIS}},
			 .tagCallBack = [this](const Value &) { showPage(); },
			 .isCenter = true});
		ListRows::Options rows{
			.rowCount = [this](size_t place) { return shown_[place]->rows(); },
			.make = [this] { return child("rowItems")->clone(); },
			.fill = [this](Node &row, size_t place, int number) { fillRow(row, *shown_[place], size_t(number) - 1); },
			.height = rowHeight};
		list_->add(std::make_unique<ListRows>(*list_, std::move(rows)));
	}
	void onInit()
	{
		read();
		list_->init(cells(), {});
		child<ScrollView>("scrollView")->jumpToTop();
		UIUtil::playScrollViewAction(list_->getChildrenByUse());
		nodeTag_->changeCurrentTag(Category::All);
	}

private:
	using Category = ItemDef::BagCategory;

	void showPage()
	{
		bool isWorkbench = nodeTag_->getCurrentTag() == Category::Synthesis;
		child("nodeBagView")->setVisible(!isWorkbench);
		workbench_->node.setVisible(isWorkbench);
		// Updated at each change of tab, so the workbench is up to date when it comes into view.
		workbench_->update();
	}

	void onMessageListener() override
	{
		for (const char *message : {"MESSAGE_SERVER_ITEM_NUM_CHANGE", "MESSAGE_SERVER_ITEM_EXPIRED"})
			listen(message, [this] {
				// Only the stacks are replaced. The folds live on in sections_, so what the player
				// has folded stays so.
				read();
				list_->refreshList(cells());
			});
		listen("MESSAGE_ITEM_EXCHANGE_RESULT", [this](const Value &result) { workbench_->showMade(result); });
	}

	void read()
	{
		shown_.clear();
		for (Section &section : sections_) {
			section.stacks = BagItemListItem::stacksOf(section.category);
			// These pointers lead into the fixed array sections_, so they stay valid while shown_
			// is cleared and refilled.
			if (!section.stacks.empty())
				shown_.push_back(&section);
		}
		child("txtNothing")->setVisible(shown_.empty());
	}

	Cells cells()
	{
		return cellsOf<BagTitleItem>(child("titleItem"), {shown_.begin(), shown_.end()},
									 [this](BagTitleItem &cell, auto &, int index) {
										 // The index counts from 1. The callback keeps the section
										 // and not the index, because places in shown_ shift when
										 // a kind runs out or appears.
										 Section *section = shown_[size_t(index) - 1];
										 cell.btnTitle->setClickCallback([this, section] { fold(*section); });
										 if (section == turning_)
											 cell.turn(section->isFolded);
									 });
	}

	void fold(Section &section)
	{
		section.isFolded = !section.isFolded;
		// Set just for the refresh, so that the tapped head turns its arrow. Heads that are built
		// at other times show their angle without moving.
		turning_ = &section;
		list_->refreshList(cells());
		turning_ = nullptr;
		TapGuard::screenHasChanged();
	}

	void fillRow(Node &row, const Section &section, size_t number)
	{
		for (size_t i = 0; i < perRow; i++) {
			// With 7 stacks, row 1 covers places 5 to 9: 5 and 6 are filled, 7 to 9 hidden.
			// Visibility is set both ways, as a row may have been used for another section before.
			size_t place = number * perRow + i;
			Ref<Node> cell = childOf<Node>(row, "bagItem" + std::to_string(i + 1));
			cell->setVisible(place < section.stacks.size());
			if (place >= section.stacks.size())
				continue;
			auto item = cell->as<BagItemListItem>();
			item->init(section.stacks[place]);
			item->setScroll(child<ScrollView>("scrollView"));
			item->setHandle([](const BagItemListItem::Record &stack) { BagView::queryItemInfo(stack.itemCfgID); });
		}
	}

	// Their order here is the order in the list.
	Section sections_[3]{{120065, Category::Props}, {120066, Category::Materials}, {120067, Category::Activity}};
	std::vector<Section *> shown_; // there is something of that kind
	const Section *turning_ = nullptr;
	ViewRef<commonTagNode> nodeTag_ = child("nodeTag")->as<commonTagNode>();
	ViewRef<BagWorkbench> workbench_ = child("nodeBench")->as<BagWorkbench>();
	commonScrollView *list_ = child<ScrollView>("scrollView")->as<commonScrollView>();
};

const Screen<BagMainView> bagMainViewScreen{"BagMainView"};

} // namespace game
