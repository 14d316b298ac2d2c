#pragma once

#include "engine/base/Value.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Lines.h"

#include <set>

namespace engine {

struct Blueprint; // a node of a layout with all that it inherits, ready to be made

// Reads the screens and smaller pieces that lie in res/layouts, and the styles they share in res/styles.
// How they are written stands in docs/layouts.md.
//
// A .layout file holds the layout of its name, a .layouts file several small ones, some of them for all
// names that fit a pattern ("defender*_fg"). A file is read once; each load() makes a fresh tree. An error in a file is reported
// with its line, and the rest of the layout is built.
class Layouts {
public:
	Layouts(); // registers itself for layouts()
	~Layouts();
	Layouts(const Layouts &) = delete;
	Layouts &operator=(const Layouts &) = delete;

	Ref<Node> load(std::string_view name);   // by name or path; nothing when there is none
	std::string path(std::string_view name); // "" when there is none
	std::vector<std::string> names();
	void forget(); // reads files anew when they are asked for again

	std::function<std::string(const Value &id)> texts; // the texts behind "@id", a number or a name; the app sets it
	const Color *color(std::string_view name);         // of the palette; null: none of that name

	// For tests and tools: a layout that is given as text instead of a file.
	void define(std::string name, std::string text);

private:
	friend class BlueprintReader;
	struct Style {
		std::string file;
		int line;
		std::string base;
		std::vector<Word> words;
	};
	void findFiles();
	void readStyles();
	const Style *style(std::string_view name);
	struct Source {
		std::string file, text;           // without a text, it is read when the layout is asked for
		std::shared_ptr<const Line> line; // or this one of several in the file
	};
	const Source *source(std::string_view name);
	// "$name" in the layout stands for `user`: the name of the layout that is based on it.
	std::shared_ptr<const Blueprint> blueprint(std::string_view name, std::string_view user = {});
	void readSeveral(const std::string &path, const std::string &folder);

	bool found_ = false, stylesRead_ = false;
	std::map<std::string, Source, std::less<>> sources_, defined_;
	std::vector<std::pair<std::string, Source>> patterns_; // the longest ones first: they fit fewer names
	std::map<std::string, std::shared_ptr<const Blueprint>, std::less<>> blueprints_;
	std::set<std::string, std::less<>> reading_; // to find a layout that is based on itself
	std::set<std::string> told_;                 // faults already reported: a layout for many names would repeat them
	std::map<std::string, Style, std::less<>> styles_;
	std::map<std::string, Color, std::less<>> colors_;
	Layouts *former_;
};

Layouts &layouts();
inline Ref<Node> loadLayout(std::string_view name)
{
	return layouts().load(name);
}

} // namespace engine
