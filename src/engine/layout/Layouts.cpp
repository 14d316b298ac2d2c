#include "engine/layout/Layouts.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Blueprint.h"

#include <stdexcept>

namespace engine {

namespace {

Layouts *current = nullptr; // the client's

constexpr std::string_view ending = ".layout";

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

Layouts::Layouts() : former_(current) { current = this; }

Layouts::~Layouts()
{
	if (current == this)
		current = former_;
}

void Layouts::forget()
{
	found_ = stylesRead_ = false;
	paths_.clear();
	blueprints_.clear();
	styles_.clear();
	colors_.clear();
}

void Layouts::define(std::string name, std::string text)
{
	blueprints_.clear(); // others may stand on it
	defined_[std::move(name)] = std::move(text);
}

void Layouts::findFiles()
{
	if (std::exchange(found_, true))
		return;
	for (auto &folder : files().searchPaths())
		for (auto &entry : files().listAll(folder + "layouts"))
			if (!entry.isFolder && entry.name.ends_with(ending)) {
				std::string path = folder + "layouts/" + entry.name;
				auto [other, isNew] = paths_.emplace(baseName(path), path);
				if (!isNew && other->second.starts_with(folder)) // an update's file may replace the packaged one
					log("two layouts of one name: " + other->second + " and " + path);
			}
}

std::string Layouts::path(std::string_view name)
{
	findFiles();
	name = baseName(name);
	if (auto file = paths_.find(name); file != paths_.end())
		return file->second;
	return defined_.contains(name) ? std::string(name) + std::string(ending) : std::string();
}

std::vector<std::string> Layouts::names()
{
	findFiles();
	std::vector<std::string> all;
	for (auto &entry : paths_)
		all.push_back(entry.first);
	return all;
}

std::shared_ptr<const Blueprint> Layouts::blueprint(std::string_view name)
{
	name = baseName(name);
	if (auto known = blueprints_.find(name); known != blueprints_.end())
		return known->second;
	std::string path = this->path(name), key(name);
	if (path.empty())
		return nullptr;
	if (!reading_.insert(key).second) {
		log(path + ": the layout stands on itself");
		return nullptr;
	}
	auto own = defined_.find(key);
	auto read = BlueprintReader(*this, path).read(key, own != defined_.end() ? own->second : files().read(path));
	reading_.erase(key);
	return blueprints_[key] = read;
}

Ref<Node> Layouts::load(std::string_view name)
{
	auto from = blueprint(name);
	if (!from)
		return {};
	Ref<Node> root = from->make(nullptr);
	root->addChild(make<WidgetManager>(), 0, "_widgetManager");
	return root;
}

void Layouts::readStyles()
{
	if (std::exchange(stylesRead_, true))
		return;
	auto readFile = [&](const std::string &path) {
		auto report = [&](int line, const std::string &problem) { log(path + ":" + std::to_string(line) + ": " + problem); };
		auto lines = readLines(files().read(path), report);
		std::vector<const Line *> colors;
		for (auto &line : lines) {
			auto &words = line.words;
			if (words[0].text == "color" && words.size() == 2 && words[1].hasValue) { // color gold=#e8b64c
				try {
					colors_.insert_or_assign(words[1].text, readSetting<Color>(words[1].value));
				} catch (const std::invalid_argument &problem) {
					report(line.number, problem.what());
				}
				continue;
			}
			Style style{path, line.number, {}, {}};
			size_t at = 1;
			if (words.size() > 2 && words[1].plain() && words[1].text == ":") {
				style.base = words[2].text;
				at = 3;
			}
			style.words.assign(words.begin() + static_cast<std::ptrdiff_t>(at), words.end());
			for (auto &more : line.deeper)
				style.words.insert(style.words.end(), more.words.begin(), more.words.end());
			auto [other, isNew] = styles_.emplace(words[0].text, std::move(style));
			if (!isNew)
				report(line.number, "the style \"" + words[0].text + "\" stands in " + other->second.file + ":" + std::to_string(other->second.line) + " as well");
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
