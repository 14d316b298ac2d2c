#pragma once

#include "engine/art/Figure.h"
#include "engine/draw/Texture.h"

#include <functional>
#include <future>
#include <optional>
#include <set>

namespace engine {

class Recipes;
class ThreadPool;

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
//
// Painting one takes several frames, so other threads do it while the game goes on, and who shows it draws nothing as yet.
class FigurePages {
public:
	explicit FigurePages(std::function<const Recipes &()> recipes);
	~FigurePages(); // what is being painted is waited for
	std::shared_ptr<const Figure> figure(const std::string &who);
	Rect standing(const std::string &who) const; // see Recipes
	// As sharp as that at least. Nothing: it is being painted; whoever can't do without it waits.
	Ref<FigurePage> page(const Figure &figure, const std::string &who, double pixelsPerUnit, bool waits);
	// Where a slot's picture lies on a page that Skeleton::getTexture() has given: from the figure's node at rest to the texture,
	// 0 to 1 from the top left. Nothing: it isn't there.
	std::optional<Affine> placeOn(const Texture &page, const std::string &file, const std::string &slot);
	void dropUnused();

	bool areAwaited = true;       // false while the window is drawn: it shows the others meanwhile
	std::set<std::string> coarse; // figures that are drawn half as sharp, for weak machines

private:
	struct Painted {
		Pixels pixels;
		std::map<std::string, FigurePage::Part> parts;
	};
	static Painted paint(const Recipes &recipes, const std::vector<std::string> &pictures, const std::string &who, double sharp);

	std::function<const Recipes &()> recipes_;
	std::map<std::string, Ref<FigurePage>> pages_;
	std::map<std::string, std::future<Painted>> ordered_;
	std::unique_ptr<ThreadPool> painters_;
};

// Has a figure painted before it is shown, and answers when it is ready; the atlas goes by the file's name.
void preloadSkeleton(const Owner &owner, const std::string &file, const std::string &atlas, std::function<void()> done);

} // namespace engine
