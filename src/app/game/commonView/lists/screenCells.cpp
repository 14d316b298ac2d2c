/*
 * Describes registered screens as list cells: one layout is loaded for the measurements, and the
 * callbacks create and refill the screens themselves. An unknown name throws at once, before a
 * list gets anything to show.
 */
#include "app/game/commonView/lists/screenCells.h"

#include "app/common/ui/UIMgr.h"
#include "app/common/ui/basePanel.h"
#include "engine/layout/Layouts.h"

#include <stdexcept>

namespace game {

namespace {

struct ScreenCell : View {
	using View::View;
	// Set in make and read in fill, so fill may only be given nodes that came from make.
	basePanel *screen = nullptr; // the node's own
};

} // namespace

Cells cellsOfScreen(const std::string &screenName, std::vector<Value> records)
{
	const ScreenClass *kind = Screens::find(screenName);
	if (!kind)
		throw std::logic_error("there is no screen " + screenName);
	// Both callbacks share this one list, which lives as long as either of them.
	auto all = std::make_shared<const std::vector<Value>>(std::move(records));
	Ref<Node> layout = loadLayout(kind->layout);
	Cells cells;
	cells.count = all->size();
	cells.size = layout->getContentSize();
	cells.anchor = layout->getAnchorPoint();
	cells.type = {kind, typeid(ScreenCell)};
	cells.make = [screenName, all](size_t index) {
		auto screen = gUIMgr->create(screenName, (*all)[index]);
		// The create call may give nothing, and there would be no node to hand to the list.
		if (!screen)
			throw std::logic_error("the screen " + screenName + " can't be a cell of itself");
		screen->node.as<ScreenCell>()->screen = screen.get();
		return Ref<Node>(&screen->node);
	};
	cells.fill = [kind, all](Node &cell, size_t index) { kind->init(*cell.as<ScreenCell>()->screen, (*all)[index]); };
	return cells;
}

} // namespace game
