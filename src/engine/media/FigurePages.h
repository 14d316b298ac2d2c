#pragma once

#include "engine/art/Figure.h"
#include "engine/draw/Texture.h"

#include <functional>
#include <optional>
#include <set>

namespace engine {

class Recipes;

// The pictures of one figure, at one sharpness, on a texture of their own, and how they lie on its bones. Drawn once
// for all who show it.
class FigurePage : public Object {
public:
	struct Part {   // of one picture
		Rect place; // on the drawing board; empty: nothing is drawn
		double u0 = 0, v0 = 0, u1 = 0, v1 = 0;
	};
	struct Corner {
		Point at;
		float u, v;
	};
	struct Mesh {                  // a picture in a slot: a grid of corners, row by row from above
		int columns = 1, rows = 1; // of cells
		std::vector<Corner> corners;
		std::vector<float> weights; // a corner and bone of the slot
	};
	const Mesh &mesh(const Figure &figure, size_t slot, int picture);

	Ref<Texture> texture;
	double pixelsPerUnit = 1;
	std::map<std::string, Part> parts;

private:
	std::map<std::pair<size_t, int>, Mesh> meshes_;
};

// All figures that are shown or have been lately. Pictures has one.
class FigurePages {
public:
	explicit FigurePages(std::function<const Recipes &()> recipes) : recipes_(std::move(recipes)) {}
	std::shared_ptr<const Figure> figure(const std::string &who);
	Ref<FigurePage> page(const Figure &figure, const std::string &who, double pixelsPerUnit); // as sharp as that at least
	// Where a slot's picture lies on a page that Skeleton::getTexture() has given: from the figure's node at rest to the texture,
	// 0 to 1 from the top left. Nothing: it isn't there.
	std::optional<Affine> placeOn(const Texture &page, const std::string &file, const std::string &slot);
	void dropUnused();

	std::set<std::string> coarse; // figures that are drawn half as sharp, for weak machines

private:
	std::function<const Recipes &()> recipes_;
	std::map<std::string, Ref<FigurePage>> pages_;
};

} // namespace engine
