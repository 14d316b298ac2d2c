/*
 * Offers the developers' overlays as buttons of one cheat panel group. overlay makes a switch out
 * of a view class: it puts a named node on the scene with that view on it, or takes the node away.
 * displayStatus is driven by messages about screens, allBounds by a timer, and touchedNames turns
 * touches on the city into the messages that the buildings' name labels listen for.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/olderServices.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/baseView.h"
#include "app/common/ui/viewHistory.h"
#include "app/game/developer/aids/aids.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/mainCity/CityBuild.h"
#include "engine/draw/ColorLayer.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"

// What lies over the running game while developers want it: which screens have come and gone, and where each node stands.
namespace game::developer {

namespace {

constexpr int overAll = 10000;

// The screen that came or went last; a touch: the last five; another one: those on the back stack.
class displayStatus : public baseView {
public:
	explicit displayStatus(Node &layout) : baseView(layout), ground_(make<ColorLayer>(Color{128, 128, 128, 120}))
	{
		text_ = make<Label>("", 20.0);
		text_->setTextColor({0, 255, 255});
		text_->setAnchorPoint({0, 0});
		text_->setPosition(5, 5);
		text_->setAlignment(HAlign::left, VAlign::top);
		node.addChild(ground_);
		node.addChild(text_, 1, "_displayStatus");
		ground_->setTouchEnabled(true);
		ground_->setSwallowTouches(true);
		ground_->addTouchEventListener([this](Widget &, TouchPhase phase) {
			if (phase != TouchPhase::ended)
				return;
			// Goes round through 0, 1, 2 and back to 0.
			mode_ = (mode_ + 1) % 3;
			show();
		});
		show();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_UI_COMMON_SHOW_CURRENT_VIEW", [this](const Value &view) {
			constexpr size_t longest = 5;
			std::string name = view["ViewName"].toText();
			// "basePanel" alone doesn't tell the screens apart, so the panel's own name is added,
			// as in "[basePanel-Shop] open".
			if (name == "basePanel")
				name += "-" + view["Name"].toText();
			arrayStatus_.push_front("[" + name + "]" + (view["IsOpen"].toBool() ? " open" : " close"));
			// One entry is added at a time, so dropping a single one keeps the list at five.
			if (arrayStatus_.size() > longest)
				arrayStatus_.pop_back();
			show();
		});
	}

	void show()
	{
		// Mode 0 keeps just the newest entry, or "-" before the first message. The loop adds the
		// older ones in mode 1 only, and mode 2 replaces the text altogether.
		std::string text = arrayStatus_.empty() ? "-" : arrayStatus_.front();
		for (size_t i = 1; mode_ == 1 && i < arrayStatus_.size(); i++)
			text += "\n" + arrayStatus_[i];
		if (mode_ == 2)
			text = ZadaDGetPanelStackStr();
		text_->setString(text);
		Size size = text_->getContentSize();
		// The text begins at (5, 5), so 10 more in each direction leave a margin of 5 all round: a
		// text of 200 by 24 gets a ground of 210 by 34.
		ground_->setContentSize(size.width + 10, size.height + 10);
		node.setContentSize(ground_->getContentSize());
		// With the anchor at the middle of the left edge, that edge stays in place when the text
		// grows wider.
		node.setAnchorPoint({0, 0.5});
	}

	Ref<ColorLayer> ground_;
	Ref<Label> text_;
	std::deque<std::string> arrayStatus_; // the newest first
	int mode_ = 0;
};

// Widgets in green, pictures in blue, texts in yellow, all else in magenta.
class allBounds : public View {
public:
	explicit allBounds(Node &layout) : View(layout), drawn_(make<DrawNode>())
	{
		node.addChild(drawn_);
		// Nodes move, come and go without notice, so the outlines are drawn anew five times a
		// second.
		node.schedule([this](double) { draw(); }, 0.2);
	}

private:
	void draw()
	{
		drawn_->clear();
		if (auto root = gUIMgr->getRoot())
			add(*root);
	}
	void add(Node &from)
	{
		for (auto &child : from.getChildren()) {
			// A hidden node is skipped together with everything below it.
			if (!child->isVisible())
				continue;
			Size size = child->getContentSize();
			// A node without an area gets no outline, but its children are still visited.
			if (size.width > 0 && size.height > 0) {
				// The first match decides, so a node that is a Widget is green whatever else it
				// may be.
				Color color = dynamic_cast<Widget *>(child.get())   ? Color{0, 255, 0, 255}
							  : dynamic_cast<Sprite *>(child.get()) ? Color{80, 160, 255, 255}
							  : dynamic_cast<Label *>(child.get())  ? Color{255, 230, 0, 255}
																	: Color{255, 0, 255, 255};
				std::vector<Point> corners{{0, 0}, {size.width, 0}, {size.width, size.height}, {0, size.height}};
				// Each corner is taken through world coordinates into this overlay's own, so the
				// outline of a turned or scaled node is turned and scaled as well.
				for (Point &corner : corners)
					corner = node.toNode(child->toWorld(corner));
				drawn_->lines(corners, color, 1, true);
			}
			add(*child);
		}
	}

	Ref<DrawNode> drawn_;
};

// The switch keeps no state of its own: whether it is on is read from the scene by the node's
// name. Each overlay therefore needs a name that nothing else on the scene uses.
template <class T> Switch overlay(const char *name, Point (*place)())
{
	return {[name] { return bool(director().scene().childByName(name)); },
			[name, place](bool isOn) {
				Node &scene = director().scene();
				// The former node goes first in either case, so switching on twice doesn't leave
				// two overlays.
				if (auto former = scene.childByName(name))
					former->removeFromParent();
				if (!isOn)
					return;
				auto node = make<Node>();
				node->setPosition(place());
				scene.addChild(node, overAll, name);
				node->as<T>();
			}};
}

// While the city is touched, the names of its buildings' nodes stand over them.
class touchedNames : public View {
public:
	explicit touchedNames(Node &city) : View(city)
	{
		// Used for the end and for the cancelling of a touch, since otherwise the names would stay
		// after a cancelled one.
		auto hide = [](const Touch &) { send("MESSAGE_HIDE_NAME_ON_TOUCH"); };
		director().touches().listen(node, {.began =
											   [](const Touch &) {
												   send("MESSAGE_SHOW_NAME_ON_TOUCH");
												   // The touch has to be accepted here, or its end
												   // wouldn't be reported and the names would stay.
												   return true;
											   },
										   .ended = hide,
										   .cancelled = hide,
										   .priority = -1});
	}

	void nameAll(const Node &from) // also buildings that have come since
	{
		for (auto &child : from.getChildren())
			if (child->has<CityBuild>())
				ZadaDShowNameOnTouchEvent(*child, {.name = child->getName(), .pos = {child->getContentSize().width / 2, 0}});
			else
				nameAll(*child);
	}
};

void showBuildingNames()
{
	// Does nothing while there is no city view. Pressed again, it names only the buildings that
	// have no name component yet.
	if (auto city = gUIMgr->getByName("MainCityView"))
		city->node.as<touchedNames>()->nameAll(city->node);
}

const CheatGroup looking{
	CheatGroup::programmers, 21, "查看", [] {
		return std::vector<CheatButton>{
			{"Screens",
			 flips(overlay<displayStatus>("_displayStatusLayout", [] { return Point{90, director().screen().size.height - 60}; }),
				   "", "")},
			{"Outlines", flips(overlay<allBounds>("_allBounds", [] { return Point(); }), "", "")},
			{"City and its buttons", does([] { // to look at what lies below, or to photograph it
				 auto city = ZadaDCurrentSceneShowView();
				 // A visible city is hidden along with the main buttons; if it is hidden or there
				 // is none, the main scene is shown again.
				 city && city->node.isVisible() ? ZadaDHideCurrentSceneViewAndMainUI() : ZadaDMainSceneShowView();
			 })},
			{"Building names", does(showBuildingNames)},
			{"Income", does([] { ZadaDPrintAllBuffInfo(1); })},
			{"Remove updates", does(ZadaDClearUpdatePacker)}};
	}};

} // namespace

} // namespace game::developer
