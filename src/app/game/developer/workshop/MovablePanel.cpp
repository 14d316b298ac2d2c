/*
 * Builds panels that can be dragged and folded, and on top of them a list panel and a text panel.
 * A panel's node marks its upper left corner: the title bar hangs from it and nodeContent starts
 * below the bar, so folding only hides nodeContent. The list panel stacks an optional field and
 * optional headers over a scroll view, and place() gives the view the height that is left. Rows go
 * from show() to PanelRow, which uses the same column widths as the headers. The text panel turns
 * a record into rows of one cell.
 */
#include "app/game/developer/workshop/MovablePanel.h"

#include "app/game/developer/panel/valueDump.h"
#include "engine/draw/ColorLayer.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <sstream>

namespace game::developer {

namespace {

constexpr double barHeight = 50, inputHeight = 45;
constexpr int onTop = 9999;

Ref<Label> plainLabel(const std::string &text, double size, Point at, double width, HAlign align = HAlign::left)
{
	auto label = make<Label>(text, size);
	label->setDimensions(width, size * 1.4);
	label->setOverflow(Overflow::shrink);
	label->setAlignment(align, VAlign::centre);
	label->setAnchorPoint({0, 0.5});
	label->setPosition(at);
	return label;
}

// A row of the list: as many texts as there are columns, side by side.
class PanelRow : public View {
public:
	using Record = MovableList::Row;
	explicit PanelRow(Node &row) : View(row)
	{
		// The cast holds because MovableList::show() makes its template row a Button; a PanelRow
		// on any other node would break here.
		auto &button = static_cast<Button &>(row);
		button.enableClickAction(false);
		button.passDrags();
		button.setCheckReconnect(false);
	}
	// Labels are made the first time a column is needed; later calls change only their text, so
	// widths given later don't move them. In a row 300 wide with widths {0.5, 0.5} the second
	// label starts at 158 and is 138 wide. A column without a cell shows "--", and cells beyond
	// the widths are dropped.
	void show(const std::vector<std::string> &cells, const std::vector<double> &widths)
	{
		Size size = node.getContentSize();
		double x = 0;
		for (size_t i = 0; i < widths.size(); i++) {
			if (i == labels_.size()) {
				// The letters follow the row's height up to a limit: a height of 24 gives 14.88,
				// one of 40 gives 20 and not 24.8.
				labels_.push_back(plainLabel("", std::min(20.0, size.height * 0.62), {x * size.width + 8, size.height / 2},
											 widths[i] * size.width - 12));
				node.addChild(labels_.back());
			}
			labels_[i]->setString(i < cells.size() ? cells[i] : "--");
			x += widths[i];
		}
	}

private:
	std::vector<Ref<Label>> labels_;
};

} // namespace

MovablePanel::MovablePanel(Node &on) : View(on) {}

void MovablePanel::build(const Look &look)
{
	constexpr Color dark{40, 44, 52}, ground{16, 18, 24};
	// Only the width is cut to the screen. What is laid out later must use size_ and not
	// look.contentSize, or it would stick out.
	size_ = {std::min(look.contentSize.width, director().screen().realSize.width), look.contentSize.height};
	auto bar = make<ColorLayer>(dark, Size{size_.width, barHeight});
	bar->setPosition(0, -barHeight);
	bar->setTouchEnabled(true);
	node.addChild(bar);
	bar->addChild(plainLabel(look.title, 26, {barHeight + 8, barHeight / 2}, size_.width - barHeight - 16));
	// last keeps the touch's former place between calls. The first touch only sets it; each move
	// then shifts the panel by the difference, so from (100, 200) to (110, 195) it goes by (10,
	// -5).
	bar->addTouchEventListener([this, last = Point()](Widget &touched, TouchPhase phase) mutable {
		Point at = phase == TouchPhase::began ? touched.getTouchBeganPosition() : touched.getTouchMovePosition();
		if (phase == TouchPhase::began)
			node.setLocalZOrder(onTop);
		if (phase == TouchPhase::moved)
			node.setPosition(node.getPosition() + at - last);
		last = at;
	});
	auto fold = make<Button>("btn_public_37.png");
	fold->setContentSize(barHeight - 8, barHeight - 8);
	fold->setPosition(barHeight / 2, barHeight / 2);
	fold->setTitleText("▼");
	fold->setCheckReconnect(false);
	fold->setClickCallback([this] {
		node.setLocalZOrder(onTop);
		setPanelContentVisible(!nodeContent->isVisible());
	});
	bar->addChild(fold, 1, "btnFold");
	arrow_ = fold;
	nodeContent->setPosition(0, -barHeight);
	node.addChild(nodeContent, 0, "nodeContent");
	auto back = make<ColorLayer>(ground, size_);
	back->setOpacity(220);
	back->setPosition(0, -size_.height);
	back->setTouchEnabled(true);
	nodeContent->addChild(back, -1);
	// Stands last because it turns arrow_, which has to be set by then.
	setPanelContentVisible(look.contentVisible);
}

void MovablePanel::setPanelContentVisible(bool isVisible)
{
	nodeContent->setVisible(isVisible);
	arrow_->setRotation(isVisible ? 0 : -90);
}

Ref<Button> MovablePanel::button(Node &to, Point centre, Size size, const std::string &title, std::function<void()> act,
								 const char *picture, double fontSize)
{
	auto made = make<Button>(picture);
	made->setContentSize(size);
	made->setTitleText(title);
	made->getTitleRenderer()->setFontSize(fontSize);
	made->setPosition(centre);
	made->setCheckReconnect(false);
	made->setClickCallback(std::move(act));
	// The title is also the child's name, so two buttons with one title under the same parent
	// can't be told apart by name.
	to.addChild(made, 1, title);
	return made;
}

Ref<EditBox> MovablePanel::box(Node &to, Point centre, Size size, const std::string &hint,
							   std::function<void(const std::string &)> changed)
{
	auto made = make<EditBox>(size, "bg_input_01");
	made->setPlaceHolder(hint);
	made->setFontSize(size.height * 0.5);
	made->setAnchorPoint({0.5, 0.5});
	made->setPosition(centre);
	// Without a function no listener is added, so the one inside needs no test before its call.
	if (changed)
		made->addEditBoxEventListener([changed = std::move(changed)](EditBox &of, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				changed(of.getString());
		});
	to.addChild(made, 1, hint);
	return made;
}

Ref<Slider> MovablePanel::slider(Node &to, Point centre, Size size, double percent, std::function<void(double percent)> changed)
{
	auto made = make<Slider>("progressbar_bg_setting_01.png", "progressbar_line_setting_01.png", "btn_public_48.png");
	made->setContentSize(size);
	made->setPercent(percent);
	made->setAnchorPoint({0.5, 0.5});
	made->setPosition(centre);
	// Calls changed at each slider event, whatever its kind, and without a test, so unlike in
	// box() a function must be given.
	made->addSliderEventListener([changed = std::move(changed)](Slider &moved, SliderEvent) { changed(moved.getPercent()); });
	to.addChild(made, 1, "slider");
	return made;
}

Ref<Sprite> MovablePanel::backdrop(Node &to, Size size, Color color)
{
	Size screen = director().screen().realSize;
	// Each side is replaced on its own: {0, 200} gives a strip as wide as the screen and 200 high.
	auto made = make<Sprite>("progressbar_white.png",
							 Size{size.width > 0 ? size.width : screen.width, size.height > 0 ? size.height : screen.height});
	made->setAnchorPoint({0, 0});
	made->setColor(color);
	to.addChild(made, -2, "backdrop");
	return made;
}

void MovableList::build(const Look &look)
{
	// The base comes first, since it sets size_, from which place() reckons.
	MovablePanel::build(look);
	nodeContent->addChild(view_, 0, "scrollView");
	view_->setDirection(ScrollView::vertical);
	view_->setBounceEnabled(true);
	list_ = view_->as<commonAutoScrollList>();
	place();
}

void MovableList::place()
{
	// The view's lower edge stays at the panel's bottom and its upper edge sinks. A content height
	// of 300 with a field and headers at row height 40 leaves 300 - 45 - 40 = 215.
	double top = (input_ ? inputHeight : 0) + (header_ ? rowHeight_ : 0);
	view_->setContentSize(size_.width, size_.height - top);
	view_->setAnchorPoint({0, 0});
	view_->setPosition(0, -size_.height);
}

void MovableList::setInput(const std::string &hint, std::function<void(const std::string &)> changed)
{
	input_ = box(*nodeContent, {size_.width / 2, -inputHeight / 2}, {size_.width, inputHeight}, hint, std::move(changed));
	place();
}

void MovableList::setHeaders(const std::vector<std::pair<std::string, double>> &headers)
{
	widths_.clear();
	// The height is reckoned once, so setInput() has to come before setHeaders(). With rows of 40
	// the headers' middle lies at -65 below a field, at -20 without one.
	double x = 0, y = -(input_ ? inputHeight : 0) - rowHeight_ / 2;
	header_ = make<Node>();
	nodeContent->addChild(header_);
	for (auto &[title, width] : headers) {
		header_->addChild(plainLabel(title, 18, {x * size_.width + 8, y}, width * size_.width - 12));
		widths_.push_back(width);
		x += width;
	}
	place();
}

void MovableList::show(std::vector<Row> rows, bool scrollsToTop)
{
	// The template takes its size at the first show(); a row height set afterwards no longer
	// reaches the rows.
	if (!row_) {
		row_ = make<Button>("bg_transparent");
		row_->setAnchorPoint({0, 0});
		row_->setContentSize(Size{size_.width, rowHeight_});
	}
	list_->updateScrollView(cellsOf<PanelRow>(row_, std::move(rows), [this](PanelRow &cell, const Row &record, int) {
		cell.node.setVisible(true);
		cell.show(record.cells, widths_);
		// The callback holds its own copy of the function. It is set even for a row without one,
		// so that a cell drawn again doesn't keep an earlier row's action.
		static_cast<Button &>(cell.node).setClickCallback([tapped = record.tapped] {
			if (tapped)
				tapped();
		});
	}));
	if (scrollsToTop)
		list_->_jumpIndexToTop();
}

// Writes into the cells that exist at the moment and passes over the others. The list counts its
// children from 1, cells() from 0. The records given to show() stay as they were, and so do the
// tap actions.
void MovableList::renew(std::function<std::vector<std::string>(int row)> cells)
{
	for (size_t i = 0; i < list_->size(); i++)
		if (PanelRow *row = list_->getChildByIndex<PanelRow>(int(i) + 1))
			row->show(cells(int(i)), widths_);
}

void MovableText::build(const Look &look)
{
	constexpr double line = 24;
	// Must precede the first show(), which fixes the size of the template row.
	setRowHeight(line);
	MovableList::build(look);
}

void MovableText::updateInfo(const Value &record)
{
	constexpr int depth = 10;
	if (!record)
		return;
	std::vector<Row> rows;
	std::istringstream text(dumpString(record, depth));
	// Each line of the dump becomes a row that does nothing when tapped. Empty lines in between
	// are kept, but a line break at the very end adds no row.
	for (std::string line; std::getline(text, line);)
		rows.push_back({{line}, {}});
	show(std::move(rows));
}

} // namespace game::developer
