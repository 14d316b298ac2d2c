/*
 * Turns a layout's name into a tree of nodes, by way of the source that holds its text and a
 * blueprint that is kept for the next time. Texts from define() are looked at first, then names
 * found in the layout folders, then patterns. Folders and styles are read at the first question
 * that needs them, and a flag for each keeps that from happening twice before forget(). The names
 * being read are noted, so that a layout standing on itself ends in a report.
 */
#include "engine/layout/Layouts.h"

#include "engine/base/Faults.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Blueprint.h"

#include <stdexcept>

namespace engine {

namespace {

Layouts *current = nullptr; // the client's

constexpr std::string_view ending = ".layout";

// "layouts/menu.layout" and "menu" both give "menu". The result points into the path that was
// passed and must not outlive it.
std::string_view baseName(std::string_view path)
{
	if (auto slash = path.rfind('/'); slash != path.npos)
		path.remove_prefix(slash + 1);
	if (path.size() > ending.size() && path.substr(path.size() - ending.size()) == ending)
		path.remove_suffix(ending.size());
	return path;
}

} // namespace

Layouts &layouts()
{
	if (!current)
		throw std::logic_error("no Layouts yet");
	return *current;
}

// Instances nest: the newest answers layouts(), and the one before it is remembered for the
// destructor.
Layouts::Layouts() : former_(current)
{
	current = this;
}

Layouts::~Layouts()
{
	if (current == this)
		current = former_;
}

// Layouts given by define() stay, as they came from no file. Pointers handed out by color() and
// style() lead into the maps cleared here and end with this call.
void Layouts::forget()
{
	found_ = stylesRead_ = false;
	sources_.clear();
	patterns_.clear();
	blueprints_.clear();
	told_.clear();
	styles_.clear();
	colors_.clear();
}

void Layouts::define(std::string name, std::string text)
{
	if (auto known = defined_.find(name); known != defined_.end() && known->second.text == text)
		return;
	blueprints_.clear(); // others may stand on it
	std::string file = name + std::string(ending);
	defined_[std::move(name)] = {std::move(file), std::move(text), nullptr};
}

void Layouts::findFiles()
{
	if (std::exchange(found_, true))
		return;
	for (auto &folder : files().searchPaths())
		for (auto &entry : files().listAll(folder + "layouts")) {
			std::string path = folder + "layouts/" + entry.name;
			if (!entry.isFolder && entry.name.ends_with(".layouts")) {
				readSeveral(path, folder);
			} else if (!entry.isFolder && entry.name.ends_with(ending)) {
				auto [other, isNew] = sources_.emplace(baseName(path), Source{path, {}, nullptr});
				if (!isNew && other->second.file.starts_with(folder)) // an update's file may replace the packaged one
					reportFault("two layouts of one name: " + other->second.file + " and " + path);
			}
		}
	// source() takes the first pattern that fits, so "defender*_fg" with 12 characters is tried
	// before "defender*" with 9. Equal lengths stay in the order of reading.
	std::stable_sort(patterns_.begin(), patterns_.end(), [](auto &a, auto &b) { return a.first.size() > b.first.size(); });
}

// Each line that stands at the left edge begins a layout; its first word may name several: "a,b*,c".
void Layouts::readSeveral(const std::string &path, const std::string &folder)
{
	auto lines = readLines(files().read(path), [&](int line, const std::string &problem) {
		reportFault(path + ":" + std::to_string(line) + ": " + problem);
	});
	for (auto &each : lines) {
		// The names of one line share it: "a,b*,c" makes two entries in sources_ and one in
		// patterns_ that hold the same Line.
		auto line = std::make_shared<const Line>(std::move(each));
		std::string_view names = line->words[0].text;
		while (!names.empty()) {
			auto end = std::min(names.find(','), names.size());
			std::string name(names.substr(0, end));
			names.remove_prefix(std::min(end + 1, names.size()));
			if (name.find('*') != name.npos) {
				patterns_.emplace_back(name, Source{path, {}, line});
				continue;
			}
			auto [other, isNew] = sources_.emplace(name, Source{path, {}, line});
			if (!isNew && other->second.file.starts_with(folder))
				reportFault(path + ":" + std::to_string(line->number) + ": \"" + name + "\" stands in " + other->second.file +
							" as well");
		}
	}
}

const Layouts::Source *Layouts::source(std::string_view name)
{
	if (auto own = defined_.find(name); own != defined_.end())
		return &own->second;
	findFiles();
	if (auto own = sources_.find(name); own != sources_.end())
		return &own->second;
	for (auto &[pattern, source] : patterns_)
		if (fitsPattern(name, pattern))
			return &source;
	return nullptr;
}

std::string Layouts::path(std::string_view name)
{
	auto found = source(baseName(name));
	if (!found)
		return {};
	if (!found->line)
		return found->file;
	// One of several has no file of its own and gets a path beside the shared one: "x" in
	// layouts/small.layouts gives layouts/x.layout. No such file need exist, as baseName() turns
	// the path back into the name.
	return found->file.substr(0, found->file.rfind('/') + 1) + std::string(baseName(name)) + std::string(ending);
}

// Gives names from files only, in the order of the map; patterns and layouts from define() are not
// among them.
std::vector<std::string> Layouts::names()
{
	findFiles();
	std::vector<std::string> all;
	for (auto &entry : sources_)
		all.push_back(entry.first);
	return all;
}

// Looks first for a blueprint that serves all users, then for one kept for this user, and only
// then reads the source. A name without a source is not remembered, so it is looked up again next
// time.
std::shared_ptr<const Blueprint> Layouts::blueprint(std::string_view name, std::string_view user)
{
	name = baseName(name);
	if (user.empty())
		user = name;
	if (auto known = blueprints_.find(name); known != blueprints_.end())
		return known->second;
	std::string ownKey = std::string(name) + " for " + std::string(user);
	if (auto known = blueprints_.find(ownKey); known != blueprints_.end())
		return known->second;
	auto from = source(name);
	if (!from)
		return nullptr;
	std::string key(name);
	// A key that is already there means that reading this layout, further up the calls, has led
	// back to it.
	if (!reading_.insert(key).second) {
		reportFault(from->file + ": the layout \"" + key + "\" stands on itself");
		return nullptr;
	}
	BlueprintReader reader(*this, from->file, std::string(user));
	auto read =
		from->line ? reader.read(key, *from->line) : reader.read(key, from->text.empty() ? files().read(from->file) : from->text);
	reading_.erase(key);
	// The right key is known only after reading: "frame" serves all when it makes no use of the
	// user's name, else it is kept as "frame for menu" for menu alone.
	return blueprints_[reader.usesName() ? ownKey : key] = read;
}

Ref<Node> Layouts::load(std::string_view name)
{
	auto from = blueprint(name);
	if (!from)
		return {};
	Ref<Node> root = from->make();
	root->addChild(make<WidgetManager>(), 0, "_widgetManager");
	return root;
}

void Layouts::readStyles()
{
	// Set before the reading, so that a question for a colour in the midst of it sees what is
	// there so far instead of starting over.
	if (std::exchange(stylesRead_, true))
		return;
	for (auto &line :
		 readLines(files().read("art/palette.art"), [](int, const std::string &) {})) // the pictures' colours are the texts' too
		for (auto &color : line.deeper)
			if (color.words.size() == 2 && color.words[1].text.size() == 7 && color.words[1].text[0] == '#')
				colors_.emplace(color.words[0].text, readSetting<Color>(color.words[1].text));
	auto readFile = [&](const std::string &path) {
		auto report = [&](int line, const std::string &problem) {
			reportFault(path + ":" + std::to_string(line) + ": " + problem);
		};
		auto lines = readLines(files().read(path), report);
		std::vector<const Line *> colors;
		for (auto &line : lines) {
			auto &words = line.words;
			if (words[0].text == "color" && words.size() == 2 && words[1].hasValue) { // color gold=#e8b64c
				try {
					// Replaces a colour of the same name, so style files win over the palette read
					// before them.
					colors_.insert_or_assign(words[1].text, readSetting<Color>(words[1].value));
				} catch (const std::invalid_argument &problem) {
					report(line.number, problem.what());
				}
				continue;
			}
			Style style{path, line.number, {}, {}};
			size_t at = 1;
			// "title : big size=20" has big as its base and its own words from the fourth on;
			// without the colon they begin at the second.
			if (words.size() > 2 && words[1].plain() && words[1].text == ":") {
				style.base = words[2].text;
				at = 3;
			}
			style.words.assign(words.begin() + static_cast<std::ptrdiff_t>(at), words.end());
			for (auto &more : line.deeper)
				style.words.insert(style.words.end(), more.words.begin(), more.words.end());
			auto [other, isNew] = styles_.emplace(words[0].text, std::move(style));
			if (!isNew)
				report(line.number, "the style \"" + words[0].text + "\" stands in " + other->second.file + ":" +
										std::to_string(other->second.line) + " as well");
		}
	};
	std::set<std::string> read; // an update's file takes the place of the packaged one
	for (auto &folder : files().searchPaths())
		for (auto &entry : files().listAll(folder + "styles"))
			if (entry.name.ends_with(".style") && read.insert(entry.name).second)
				readFile(folder + "styles/" + entry.name);
}

const Layouts::Style *Layouts::style(std::string_view name)
{
	readStyles();
	auto at = styles_.find(name);
	return at == styles_.end() ? nullptr : &at->second;
}

const Color *Layouts::color(std::string_view name)
{
	readStyles();
	auto at = colors_.find(name);
	return at == colors_.end() ? nullptr : &at->second;
}

} // namespace engine
