#pragma once

#include "engine/base/Enum.h"
#include "engine/node/Node.h"

// Rows, columns and grids of equal things: where their centres lie, and nodes placed there.
//
// By the grid rule things keep their size and the room left over becomes gaps; by the fit rule the width is
// cut into equal cells. A margin fixes the outer gaps; without one they are like the others.
namespace game::utilAlign {

ENUM(Mode, GRID = 1, FIT);
ENUM(Direction, LEFT = 1, RIGHT, UP, DOWN); // the side of the first one

struct Param {
	int directionx = Direction::RIGHT;
	double totalWidth = 0, itemWidth = 0;
	int numx = 1; // in a row
	std::optional<double> marginx;
	double beginx = 0, offsetx = 0;

	int directiony = Direction::DOWN;
	double totalHeight = 0, itemHeight = 0;
	int numy = 1; // in a column
	std::optional<double> marginy;
	double beginy = 0, offsety = 0;

	// Of a grid with several rows. What follows from these is written into the record: the number of rows
	// or columns, and the height or width that they take.
	int totalNum = 0;
	double paddingx = 0, paddingy = 0;
};

using Centres = std::vector<double>;
Centres calcHGrid(const Param &param);
Centres calcHFit(const Param &param);
Centres calcVGrid(const Param &param);
std::pair<Centres, Centres> calcHGrids(Param &param);       // row after row: the columns' x and the rows' y
std::pair<Centres, Centres> calcVGrids(Param &param);       // column after column
void alignHGrid(const NodeList &nodes, const Param &param); // x alone
void alignHFit(const NodeList &nodes, const Param &param);
void alignVGrid(const NodeList &nodes, const Param &param); // y alone
void alignVFit(const NodeList &nodes, const Param &param);  // the same as alignVGrid
void alignHGrids(const NodeList &nodes, Param &param);
void alignVGrids(const NodeList &nodes, Param &param);
void alignHFits(const NodeList &nodes,
				Param &param); // the last row, when it isn't full, by the fit rule; numx becomes its number

} // namespace game::utilAlign
