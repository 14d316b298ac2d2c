/*
 * Shows two live trees as flat lists of indented rows, going down only into branches that are
 * open. treePanel keeps what both share: the open ids, the chosen id and the numbering of things.
 * Its subclasses supply the rows through collect() and react to a tap through chosen(). A tap
 * changes this state and then rebuilds the whole list with refresh(). A row's pointer is used only
 * after the life beside it has been checked, as the thing may end between a refresh and a tap.
 */
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/nodeProperties.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/gameFlow.h"
#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <cmath>
#include <set>

// The trees that the running game is made of: its nodes, whose basic properties can be changed, and its flows.
namespace game::developer {

namespace {

// A tree shown as a list: who has children opens and closes by a tap. Nothing that has ended is kept by it.
struct TreeRow {
	std::string name;
	uint64_t id = 0;
	int depth = 0;
	bool hasChildren = false, isBright = true;
	Owner::Life life;
	void *thing = nullptr; // while its life lasts
};

class treeRow : public View {
public:
	using Record = TreeRow;
	explicit treeRow(Node &row) : View(row)
	{
		auto &button = static_cast<Button &>(row);
		button.enableClickAction(false);
		button.passDrags();
	}
	void show(const TreeRow &row, bool isOpen, bool isChosen)
	{
		auto label = child<Label>("labName");
		// Rows without children get blanks in place of the arrow.
		label->setString((row.hasChildren ? isOpen ? "▼ " : "▶ " : "   ") + row.name);
		// Each level moves the name 20 to the right: depth 3 puts it at 64.
		label->setPositionX(4 + row.depth * 20);
		label->setTextColor(row.isBright ? Color{255, 255, 255} : Color{125, 125, 125});
		child("mark")->setVisible(isChosen);
	}
};

// Subclasses call refresh() in their own constructors. It needs their collect(), which can't be
// reached while this base is still being constructed.
class treePanel : public testPanel {
protected:
	using testPanel::testPanel;
	virtual void collect(std::vector<TreeRow> &rows) = 0; // what is open of it, from the top
	virtual void chosen(const TreeRow &) {}

	void refresh()
	{
		// Drops what has ended, so that known_ doesn't grow with everything ever shown. Old ids
		// may stay in open_, but they match nothing, since ids aren't given out twice.
		std::erase_if(known_, [](auto &one) { return one.second.life.expired(); });
		std::vector<TreeRow> rows;
		collect(rows);
		list_->updateScrollView(
			cellsOf<treeRow>(child("rowTree"), std::move(rows), [this](treeRow &cell, const TreeRow &row, int) {
				cell.show(row, open_.contains(row.id), chosen_ == row.id);
				static_cast<Button &>(cell.node).setClickCallback([this, row] {
					chosen_ = row.id;
					// erase() returns how many it removed: 1 means the row was open and is now
					// closed, 0 means it was closed and gets opened. Rows without children go into
					// open_ as well, and so appear open once they gain some.
					if (!open_.erase(row.id))
						open_.insert(row.id);
					chosen(row);
					refresh();
				});
			}));
	}

	// A number of its own for each thing, as long as it lives.
	uint64_t idOf(const void *thing, const Owner::Life &life)
	{
		// An address can be used again after its thing has ended. The expired life reveals that
		// and brings a new id, so the newcomer doesn't inherit the open or chosen state. An entry
		// just made by operator[] takes the same path, which relies on an empty life counting as
		// expired.
		Known &known = known_[thing];
		if (known.life.expired())
			known = {life, ++lastId_};
		return known.id;
	}

	std::set<uint64_t> open_;
	// 0 matches no row, because idOf() counts from 1.
	uint64_t chosen_ = 0;
	ViewRef<commonAutoScrollList> list_ = child<ScrollView>("scrollView")->as<commonAutoScrollList>();

private:
	struct Known {
		Owner::Life life;
		uint64_t id = 0;
	};
	// The addresses serve only as keys and are not followed.
	std::map<const void *, Known> known_;
	uint64_t lastId_ = 0;
};

// --- nodes

std::string numberText(double number)
{
	// Two decimals, then the needless zeros and a bare point go: 1.50 becomes 1.5 and 2.00 becomes
	// 2. 100.00 keeps the zeros of its 100, because the search stops at the point.
	std::string text = format("%.2f", {number});
	text.erase(text.find_last_not_of('0') + 1);
	return text.ends_with('.') ? text.substr(0, text.size() - 1) : text;
}

class testSceneTreeGraph : public treePanel {
public:
	explicit testSceneTreeGraph(Node &layout) : treePanel(layout)
	{
		setHaveTextField(true);
		setIsHidePrePanel(false);
		on("btnRefresh", [this] { refresh(), showNode(); });
		// The layout decides how many boxes a property has: their names end in 0, 1 and so on, and
		// the loop stops at the first number not found. The callbacks hold property by reference,
		// so what nodeProperties() returns has to outlive the panel.
		for (const NodeProperty &property : nodeProperties())
			for (int i = 0; auto box = node.find<EditBox>("box" + std::string(property.name) + std::to_string(i)); i++)
				onEdited(*box, [this, &property, i](const std::string &text) { change(property, i, text); });
		// The chosen node may have ended or be no label. dynamic_cast gives null for both, and the
		// text is then ignored.
		onEdited(*child<EditBox>("boxString0"), [this](const std::string &text) {
			if (auto label = dynamic_cast<Label *>(edited()))
				label->setString(text);
		});
		refresh();
	}

private:
	// Reports at the end of editing or on return, not at each change, so a half-typed number isn't
	// applied to the node.
	static void onEdited(EditBox &box, std::function<void(const std::string &)> done)
	{
		box.addEditBoxEventListener([done = std::move(done)](EditBox &of, EditBoxEvent event) {
			if (event == EditBoxEvent::ended || event == EditBoxEvent::returned)
				done(of.getString());
		});
	}

	void collect(std::vector<TreeRow> &rows) override { add(rows, director().scene(), 0, ""); }

	void add(std::vector<TreeRow> &rows, Node &one, int depth, const char *prefix)
	{
		TreeRow row{.name = prefix + (one.getName().empty() ? "[EmptyName]" : one.getName()),
					.id = idOf(&one, one.life()),
					.depth = depth,
					.hasChildren = !one.getChildren().empty() || !one.getParts().empty(),
					.isBright = one.isVisible(),
					.life = one.life(),
					.thing = &one};
		bool isOpen = row.hasChildren && open_.contains(row.id);
		rows.push_back(std::move(row));
		if (!isOpen)
			return;
		// Parts are listed before the children and marked by a prefix. hasChildren counts both, so
		// a node that has only parts can be opened too.
		for (const Ref<Node> &part : one.getParts())
			add(rows, *part, depth + 1, "[Protected]");
		for (const Ref<Node> &child : one.getChildren())
			add(rows, *child, depth + 1, "");
	}

	void chosen(const TreeRow &row) override
	{
		edited_ = row;
		showNode();
	}

	// The chosen node is reached only through here, so that one which has ended comes out as null.
	Node *edited() const { return edited_.life.expired() ? nullptr : static_cast<Node *>(edited_.thing); }

	void showNode()
	{
		// The editor is hidden when there is no node to edit. Otherwise its boxes are filled from
		// the node itself, which also puts back the true value after refused input.
		Node *one = edited();
		child("nodeEditor")->setVisible(one);
		if (!one)
			return;
		for (const NodeProperty &property : nodeProperties()) {
			std::vector<double> values = property.get(*one);
			for (size_t i = 0; i < values.size(); i++)
				child<EditBox>("box" + std::string(property.name) + std::to_string(i))->setString(numberText(values[i]));
		}
		auto *label = dynamic_cast<Label *>(one);
		child("labString")->setVisible(label);
		child("boxString0")->setVisible(label);
		if (label)
			child<EditBox>("boxString0")->setString(label->getString());
	}

	void change(const NodeProperty &property, int index, const std::string &text)
	{
		Node *one = edited();
		// NAN is the fallback for text that is no number, so isfinite() refuses it together with
		// infinite values.
		double number = Value(text).toReal(NAN);
		if (one && std::isfinite(number)) {
			// set() takes all values of the property, so the present ones are read first and one
			// is replaced: 30 typed into box 1 of {10, 20} sets {10, 30}. index has to lie within
			// what get() returns.
			std::vector<double> values = property.get(*one);
			values[size_t(index)] = number;
			property.set(*one, values);
			refresh();
		} else {
			showNode(); // what isn't a number is taken back
		}
	}

	TreeRow edited_;
};

const Screen<testSceneTreeGraph> sceneTree{"testSceneTreeGraph"};

// --- flows

class testTabMachineTreeGraph : public treePanel {
public:
	explicit testTabMachineTreeGraph(Node &layout) : treePanel(layout, true)
	{
		setBlurBGEnable(false);
		setIsHidePrePanel(false);
		child<Button>("btnBack")->setCheckReconnect(false); // also while the link is down
		// Unlike the button of the node tree, this one also closes all branches and goes back to
		// the top.
		on("btnRefresh", [this] {
			open_.clear();
			refresh();
			list_->_jumpIndexToTop();
		});
		on("btnSwitchAutoRefresh", [this] { switchAutoRefresh(); });
		// isRefreshed_ starts as false, so this call turns the automatic refresh on and writes the
		// button's first title.
		switchAutoRefresh();
		// The timer keeps running and looks at the flag each time, so switching needs no new
		// schedule.
		node.schedule(
			[this](double) {
				if (isRefreshed_)
					refresh();
			},
			0.5);
		refresh();
	}

private:
	void switchAutoRefresh()
	{
		isRefreshed_ = !isRefreshed_;
		child<Button>("btnSwitchAutoRefresh")->setTitleText(isRefreshed_ ? "Auto Refresh On" : "Auto Refresh Off");
	}

	void collect(std::vector<TreeRow> &rows) override { add(rows, *gGameFlowContext, 0); }

	static std::string nameOf(const vandoContext &context)
	{
		// The nickname goes before the name, and a class name is added when there is one: shop
		// with class Panel gives shop:Panel.
		std::string name = context._nickName.empty() ? context._name : context._nickName;
		return context.className() ? name + ":" + context.className() : name;
	}

	void add(std::vector<TreeRow> &rows, vandoContext &context, int depth)
	{
		// Gathered before the row is made, which has to know whether there are any. Inserting at
		// the front turns the order around: c, b, a as told become a, b, c.
		std::vector<vandoContext *> subs;
		context.forEachSub([&](vandoContext &sub) {
			subs.insert(subs.begin(), &sub); // it tells the newest first
			return false;
		});
		uint64_t id = idOf(&context, context.life());
		rows.push_back({.name = nameOf(context),
						.id = id,
						.depth = depth,
						.hasChildren = !subs.empty(),
						.life = context.life(),
						.thing = &context});
		if (open_.contains(id))
			for (vandoContext *sub : subs)
				add(rows, *sub, depth + 1);
	}

	// From the root down to it.
	void chosen(const TreeRow &row) override
	{
		// Climbs from the tapped flow by p() and puts each name in front, which gives "root > city
		// > shop". If the flow has ended, the path stays empty and the label is cleared.
		std::string path;
		if (!row.life.expired())
			for (auto *at = static_cast<vandoContext *>(row.thing); at; at = at->p())
				path = nameOf(*at) + (path.empty() ? "" : " > ") + path;
		child<Label>("labPath")->setString(path);
	}

	bool isRefreshed_ = false;
};

const Screen<testTabMachineTreeGraph> flowTree{"testTabMachineTreeGraph"};

} // namespace

} // namespace game::developer
