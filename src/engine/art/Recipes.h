#pragma once

#include "engine/art/Canvas.h"
#include "engine/art/Figure.h"

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Fonts;

// Draws every picture of the game from its name, by the recipes of res/art/*.art.
//
// A recipe is a name pattern, a size and lines of shapes with what is painted on them; res/art/README.md
// tells the language. The longest fitting pattern counts. The name's words and numbers choose colours,
// symbols and chance, so the same name gives the same picture on every machine. Several threads may draw at once.
class Recipes {
public:
	Recipes(); // reads the files below the packaged resources
	~Recipes();

	struct Picture {
		Pixels pixels;
		double scale = 1; // pixels a point
		Size size;        // in points
		Rect middle;      // what stretches, in points from the top left; empty: all of it
	};
	// pixelsPerPoint: for sharp pictures on dense screens. False: no recipe fits, or the picture has no name.
	bool draw(std::string_view name, double pixelsPerPoint, Picture &into) const;
	Size sizeOf(std::string_view name) const;                            // {0, 0} for what has no recipe
	double scaleOf(std::string_view name, double pixelsPerPoint) const;  // pixels a point that it is drawn with then
	Picture outline(std::string_view name, double pixelsPerPoint) const; // all but the pixels of what draw() gives
	std::vector<std::string> patterns() const;

	// --- figures, of whom pictures are drawn and who move: "hero_princess_fire_1". One that has no file of its own is
	// like the one that the part "cast" chooses for its name.
	std::shared_ptr<const Figure> figure(const std::string &who) const;
	// A figure's pictures as that one has them, and where each stands on the drawing board; empty where nothing is drawn.
	struct Part {
		Pixels pixels;
		Rect place; // y is its upper edge
	};
	std::vector<Part> drawParts(const std::string &who, const std::vector<std::string> &parts, double pixelsPerUnit) const;
	// What it covers on the drawing board as it stands, with hat and weapon; y is its upper edge.
	Rect standing(const std::string &who) const;
	static std::string whoIn(std::string_view name); // "spine/action_hero_1.skel", "Avatar_full_hero_1": "hero_1"

	void add(std::string_view fileName, std::string_view text); // errors are named by line

	struct Recipe;
	struct Name;

private:
	struct Reader;
	struct Run;
	const Recipe *find(const Name &name) const;
	std::shared_ptr<const Figure> figureFile(const std::string &name) const;
	void begin(Run &run, Size size) const;
	static Size sizeFor(const Recipe &recipe, const Name &name);
	static Rect middleOf(const Recipe &recipe, Size size);
	std::string symbolFor(const Name &name) const;
	Size stampSize(const std::string &name) const;
	const Picture *stamp(const std::string &name, double scale) const; // drawn once; null without a recipe
	Path letters(std::string_view text, double size) const;

	std::vector<std::unique_ptr<Recipe>> recipes_;
	std::map<std::string, const Recipe *, std::less<>> exact_; // those without a star
	std::map<std::string, Color, std::less<>> palette_;
	std::map<std::string, std::string, std::less<>> words_;                 // word of a name -> symbol
	std::map<std::string, std::vector<std::string>, std::less<>> families_; // the same, by the name's number
	std::vector<std::string> symbols_;                                      // to choose from when no word is known
	mutable std::mutex shared_;                                             // guards what drawings share:
	mutable std::unique_ptr<Fonts> fonts_;                                  // for pictures with letters
	mutable std::recursive_mutex figuresShared_;
	mutable std::map<std::string, std::shared_ptr<const Figure>> figureFiles_, figures_; // by file, by who is asked for
	mutable std::map<std::string, Rect> standing_;
	mutable std::map<std::string, Size> stampSizes_;
	mutable std::map<std::string, Picture> stamps_; // that others are strewn with
};

} // namespace engine
