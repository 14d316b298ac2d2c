/*
 * Works out where the centres of equal things lie along one axis and moves nodes there by their
 * index. The grid and the fit rule differ only in the first distance and the step that they hand
 * to centres. The forms for several lines first write the missing count and extent into the Param,
 * because the one-axis rules then read them there.
 */
#include "app/common/util/utilAlign.h"

namespace game::utilAlign {

// `first` is the distance of the first centre from its end, `step` that to the next.
static Centres centres(int num, int direction, int fromBegin, int fromEnd, double begin, double total, double first, double step)
{
	// A direction that is neither of the two gives an empty list, so no node is moved.
	Centres list;
	for (int i = 0; i < num && (direction == fromBegin || direction == fromEnd); i++) {
		double distance = first + i * step;
		list.push_back(begin + (direction == fromBegin ? distance : total - distance));
	}
	return list;
}

static Centres grid(int num, double item, double total, std::optional<double> margin, int direction, int fromBegin, int fromEnd,
					double begin)
{
	// Without a margin there are num + 1 like gaps: 3 things of 20 in 100 leave 40, so each gap is
	// 10 and the centres are 20, 50, 80. With a margin of 5 the 2 inner gaps share the rest: (100
	// - 10 - 60) / 2 = 15. A single thing then sits at the margin.
	double gap = !margin ? (total - num * item) / (num + 1) : num > 1 ? (total - 2 * *margin - num * item) / (num - 1) : 0;
	return centres(num, direction, fromBegin, fromEnd, begin, total, margin.value_or(gap) + item / 2, item + gap);
}

Centres calcHGrid(const Param &p)
{
	return grid(p.numx, p.itemWidth, p.totalWidth, p.marginx, p.directionx, Direction::LEFT, Direction::RIGHT,
				p.beginx + p.offsetx);
}

Centres calcVGrid(const Param &p)
{
	return grid(p.numy, p.itemHeight, p.totalHeight, p.marginy, p.directiony, Direction::DOWN, Direction::UP,
				p.beginy + p.offsety);
}

Centres calcHFit(const Param &p)
{
	double margin = p.marginx.value_or(0), cell = (p.totalWidth - 2 * margin) / std::max(p.numx, 1);
	return centres(p.numx, p.directionx, Direction::LEFT, Direction::RIGHT, p.beginx + p.offsetx, p.totalWidth, margin + cell / 2,
				   cell);
}

static int lines(int totalNum, int perLine)
{
	// Rounds up: 7 things by 3 make (7 + 2) / 3 = 3 lines.
	return perLine > 0 ? (totalNum + perLine - 1) / perLine : 0;
}

static double extent(int num, double item, std::optional<double> margin, double padding)
{
	return num * item + 2 * margin.value_or(0) + (num - 1) * padding;
}

std::pair<Centres, Centres> calcHGrids(Param &p)
{
	p.numy = lines(p.totalNum, p.numx);
	p.totalHeight = extent(p.numy, p.itemHeight, p.marginy, p.paddingy);
	return {calcHGrid(p), calcVGrid(p)};
}

std::pair<Centres, Centres> calcVGrids(Param &p)
{
	p.numx = lines(p.totalNum, p.numy);
	p.totalWidth = extent(p.numx, p.itemWidth, p.marginx, p.paddingx);
	return {calcHGrid(p), calcVGrid(p)};
}

void alignHGrid(const NodeList &nodes, const Param &param)
{
	Centres xs = calcHGrid(param);
	for (size_t i = 0; i < std::min(nodes.size(), xs.size()); i++)
		nodes[i]->setPositionX(xs[i]);
}

void alignHFit(const NodeList &nodes, const Param &param)
{
	Centres xs = calcHFit(param);
	for (size_t i = 0; i < std::min(nodes.size(), xs.size()); i++)
		nodes[i]->setPositionX(xs[i]);
}

void alignVGrid(const NodeList &nodes, const Param &param)
{
	Centres ys = calcVGrid(param);
	for (size_t i = 0; i < std::min(nodes.size(), ys.size()); i++)
		nodes[i]->setPositionY(ys[i]);
}

void alignVFit(const NodeList &nodes, const Param &param)
{
	alignVGrid(nodes, param);
}

void alignHGrids(const NodeList &nodes, Param &param)
{
	auto [xs, ys] = calcHGrids(param);
	// Without columns the product is 0, so the loop never divides by 0.
	for (size_t i = 0; i < std::min(nodes.size(), xs.size() * ys.size()); i++)
		nodes[i]->setPosition(xs[i % xs.size()], ys[i / xs.size()]);
}

void alignVGrids(const NodeList &nodes, Param &param)
{
	auto [xs, ys] = calcVGrids(param);
	for (size_t i = 0; i < std::min(nodes.size(), xs.size() * ys.size()); i++)
		nodes[i]->setPosition(xs[i / ys.size()], ys[i % ys.size()]);
}

void alignHFits(const NodeList &nodes, Param &param)
{
	alignHGrids(nodes, param);
	// Of 7 in rows of 3, 6 stand in full rows. Node 6 then gets a new x as a row of 1 and keeps
	// the y from alignHGrids.
	int full = param.numx > 0 ? param.totalNum / param.numx * param.numx : 0;
	if (full >= param.totalNum)
		return;
	// The caller's record is changed here, so numx has to be set again before another call.
	param.numx = param.totalNum - full;
	if (nodes.size() > static_cast<size_t>(full))
		alignHFit(NodeList(nodes.begin() + full, nodes.end()), param);
}

} // namespace game::utilAlign
