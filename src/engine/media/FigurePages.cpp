/*
 * Paints all pictures of a figure onto one texture, keeps the result by figure, who and step of
 * sharpness, and lays grids of weighted corners over the pictures. page() finds a kept page,
 * paints one at once, or hands the work to two threads and returns nothing until a later call
 * finds the future ready. paint() is static and touches no members, so it can run on those
 * threads; the maps and the texture stay with the caller's thread. preloadSkeleton() asks page()
 * again and again through the scheduler until the page is there.
 */
#include "engine/media/FigurePages.h"

#include "engine/art/Recipes.h"
#include "engine/draw/Pictures.h"
#include "engine/net/ThreadPool.h"
#include "engine/node/Director.h"

#include <algorithm>

namespace engine {

const FigurePage::Mesh &FigurePage::mesh(const Figure &figure, size_t slotNumber, int picture)
{
	// The entry is made before the part is looked up, so a picture that isn't drawn leaves a mesh
	// without corners, and later calls return that at once.
	auto [known, isNew] = meshes_.try_emplace({slotNumber, picture});
	Mesh &made = known->second;
	if (!isNew)
		return made;
	const Figure::Slot &slot = figure.slots[slotNumber];
	auto part = parts.find(figure.pictures[size_t(picture)]);
	if (part == parts.end() || part->second.place.width <= 0)
		return made;
	const Part &of = part->second;
	// With a single bone the picture moves as a whole, and one cell is enough; only several bones
	// can bend it.
	if (slot.bones.size() > 1) { // cells are about so large on the board
		constexpr double cell = 13;
		made.columns = std::clamp(int(of.place.width / cell), 1, 8);
		made.rows = std::clamp(int(of.place.height / cell), 1, 16);
	}
	// Sized in full beforehand, so the pointer into it stays valid while each corner fills in one
	// weight per bone.
	made.weights.resize(size_t((made.columns + 1) * (made.rows + 1)) * slot.bones.size());
	float *weights = made.weights.data();
	for (int row = 0; row <= made.rows; row++)
		for (int column = 0; column <= made.columns; column++) {
			double across = double(column) / made.columns, down = double(row) / made.rows;
			Point at{of.place.x + of.place.width * across, of.place.y + of.place.height * down};
			made.corners.push_back({at, float(of.u0 + (of.u1 - of.u0) * across), float(of.v0 + (of.v1 - of.v0) * down)});
			figure.weights(slot, at, weights);
			weights += slot.bones.size();
		}
	return made;
}

FigurePages::FigurePages(std::function<const Recipes &()> recipes) : recipes_(std::move(recipes)) {}
// The pool is the last member and so goes first, while the members before it still exist.
FigurePages::~FigurePages() = default;

std::shared_ptr<const Figure> FigurePages::figure(const std::string &who)
{
	return recipes_().figure(who);
}

Rect FigurePages::standing(const std::string &who) const
{
	return recipes_().standing(who);
}

Ref<FigurePage> FigurePages::page(const Figure &figure, const std::string &who, double wanted, bool waits)
{
	constexpr double finest = 4.4, step = 1.4; // few sizes serve all
	if (coarse.contains(who))
		wanted /= 2;
	// Walks down a ladder of sizes to the last one that is still sharp enough: for a wanted 2 it
	// goes 4.4, 3.14, 2.24 and stops, as 1.6 would be too coarse. That is size 2. More than 4.4 is
	// never given.
	double sharp = finest;
	int size = 0;
	for (; sharp / step >= wanted && sharp > 0.2; size++)
		sharp /= step;
	auto keyOf = [&](int number) { return figure.name + " " + who + " " + std::to_string(number); };
	// A page up to two steps finer serves as well and saves painting another.
	for (int finer = size; finer >= std::max(0, size - 2); finer--)
		if (auto known = pages_.find(keyOf(finer)); known != pages_.end())
			return known->second;
	std::string key = keyOf(size);

	auto order = ordered_.find(key);
	Painted painted;
	if (order == ordered_.end() && waits) {
		painted = paint(recipes_(), figure.pictures, who, sharp);
	} else if (order == ordered_.end()) {
		// A packaged_task can only be moved; the shared pointer lets the lambda that holds it be
		// copied. The recipes are captured by reference and must outlive the painting.
		auto work = std::make_shared<std::packaged_task<Painted()>>(
			[&recipes = recipes_(), pictures = figure.pictures, who, sharp] { return paint(recipes, pictures, who, sharp); });
		ordered_[key] = work->get_future();
		if (!painters_)
			painters_ = std::make_unique<ThreadPool>(2);
		painters_->run([work] { (*work)(); });
		return {};
	} else {
		// A wait of zero only asks whether it is ready; with waits set, get() below blocks until
		// the thread is done.
		if (!waits && order->second.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
			return {};
		painted = order->second.get();
		ordered_.erase(order);
	}
	auto page = make<FigurePage>();
	page->pixelsPerUnit = sharp;
	page->parts = std::move(painted.parts);
	page->texture = make<Texture>(std::move(painted.pixels), "figure " + who);
	pages_[key] = page;
	return page;
}

// On any thread.
FigurePages::Painted FigurePages::paint(const Recipes &recipes, const std::vector<std::string> &pictures, const std::string &who,
										double sharp)
{
	auto drawn = recipes.drawParts(who, pictures, sharp);

	// in rows, the highest ones first, with clear pixels between them
	std::vector<size_t> order;
	int area = 0, widest = 0;
	for (size_t i = 0; i < drawn.size(); i++) {
		order.push_back(i);
		area += (drawn[i].pixels.width + 2) * (drawn[i].pixels.height + 2);
		widest = std::max(widest, drawn[i].pixels.width + 2);
	}
	std::sort(order.begin(), order.end(), [&](size_t a, size_t b) { return drawn[a].pixels.height > drawn[b].pixels.height; });
	// Aims at a square with a tenth to spare. Two parts of 98 by 98 take 100 by 100 each, so the
	// width is 148, the second starts a new row, and the whole becomes 148 by 200.
	int width = std::max(widest, int(std::sqrt(area * 1.1))), x = 0, y = 0, high = 0;
	std::vector<std::pair<int, int>> places(drawn.size());
	for (size_t i : order) {
		int w = drawn[i].pixels.width + 2, h = drawn[i].pixels.height + 2;
		if (x + w > width) {
			y += high;
			x = high = 0;
		}
		places[i] = {x + 1, y + 1};
		x += w;
		high = std::max(high, h);
	}
	Painted made{.pixels = Pixels(std::max(1, width), std::max(1, y + high)), .parts = {}};
	Pixels &whole = made.pixels;
	for (size_t i = 0; i < drawn.size(); i++) {
		const Pixels &part = drawn[i].pixels;
		auto [left, top] = places[i];
		for (int row = 0; row < part.height; row++)
			std::copy_n(&part.rgba[size_t(row) * size_t(part.width)], part.width, &whole.at(left, top + row));
		// Relies on drawParts() giving the parts in the order of the pictures' names.
		made.parts[pictures[i]] = {drawn[i].place, double(left) / whole.width, double(top) / whole.height,
								   double(left + part.width) / whole.width, double(top + part.height) / whole.height};
	}
	return made;
}

std::optional<Affine> FigurePages::placeOn(const Texture &page, const std::string &file, const std::string &slot)
{
	auto known = std::ranges::find(pages_, &page, [](auto &entry) { return entry.second->texture.get(); });
	auto figure = this->figure(Recipes::whoIn(file));
	int number = figure ? figure->slot(slot) : -1, picture = number < 0 ? -1 : figure->slots[size_t(number)].picture;
	if (known == pages_.end() || picture < 0)
		return {};
	auto part = known->second->parts.find(figure->pictures[size_t(picture)]);
	if (part == known->second->parts.end() || part->second.place.width <= 0)
		return {};
	const FigurePage::Part &of = part->second;
	double wide = (of.u1 - of.u0) / of.place.width, high = (of.v1 - of.v0) / of.place.height;
	// First from the node back to the drawing board, then scaled and shifted so that the place's
	// left edge falls on u0 and its top on v0.
	return Affine{wide, 0, 0, high, of.u0 - wide * of.place.x, of.v0 - high * of.place.y} * figure->toNode().inverse();
}

void preloadSkeleton(const Owner &owner, const std::string &file, const std::string &atlas, std::function<void()> done)
{
	FigurePages &pages = director().pictures().figures();
	std::string who = Recipes::whoIn(file);
	auto figure = pages.figure(who);
	// An unknown figure, or one without slots, counts as ready, or this would ask forever.
	bool isReady = !figure || figure->slots.empty() || pages.page(*figure, who, figure->unit, false);
	director().scheduler().after(owner, 0, [&owner, file, atlas, isReady, done = std::move(done)] { // which lives as long as this
		isReady ? done() : preloadSkeleton(owner, file, atlas, done);
	});
}

void FigurePages::dropUnused()
{
	// Dropping a future of a packaged_task neither stops the painting nor waits for it.
	std::erase_if(pages_, [](auto &entry) { return !entry.second->isShared(); });
	ordered_.clear(); // who still waits for one asks again
}

} // namespace engine
