/*
 * Draws pictures from recipes, which are small programs of nested lines found by a picture's name.
 * The constructor reads the .art files through a Reader into palettes, word lists and recipes.
 * draw takes the name apart, finds the recipe that fits best, sets the variables that recipes
 * start with and lets a Run carry out the lines on a Canvas. Run evaluates expressions against a
 * stack of variables, and its chance starts from a hash of the name, so a name gives the same
 * picture again. Stamps, figures and their bounds are remembered behind two locks.
 */
#include "engine/art/Recipes.h"

#include "engine/art/Expression.h"
#include "engine/art/Solids.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLayout.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <charconv>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine {

namespace {

// The place in this list plus 1 is what recipes see as element, so the order matters.
constexpr std::string_view elements[] = {"fire", "ice", "nature", "holy", "dark"};

// FNV-1a with more mixing at the end. It depends on nothing but the bytes, so a name gives the
// same number everywhere; a change here would change the random choices in the pictures.
uint32_t hashOf(std::string_view text)
{
	uint32_t h = 2166136261u;
	for (char c : text)
		h = (h ^ uint8_t(c)) * 16777619u;
	h ^= h >> 15;
	h *= 0x2c1b3c6d;
	return h ^ h >> 13;
}

struct Operation {          // a word with its arguments
	std::string word, text; // text: what stood in quotes
	std::vector<Expression> arguments;
	std::vector<std::pair<std::string, Expression>> named;
};

// A tree: below holds the lines that stand one tab deeper. The word of the shape decides what
// becomes of them, such as the body of a repeat or what a clip cuts.
struct Line {
	int number = 0;
	Operation shape;
	std::vector<Operation> paints;
	std::vector<Line> below;
};

// Cuts at blanks outside of brackets and quotes.
std::vector<std::string> cut(std::string_view text, char at)
{
	std::vector<std::string> parts;
	std::string part;
	int depth = 0;
	bool quoted = false;
	for (char c : text) {
		if (c == '"')
			quoted = !quoted;
		// Brackets within quotes don't count. "fill pick(n, gold, red)" cut at blanks gives two
		// parts, as the blanks between brackets stay. Quotes stay too, because readOperation knows
		// a text by them.
		depth += !quoted ? (c == '(') - (c == ')') : 0;
		if (c == at && depth == 0 && !quoted) {
			if (!part.empty())
				parts.push_back(std::exchange(part, {}));
		} else {
			part += c;
		}
	}
	if (!part.empty())
		parts.push_back(part);
	return parts;
}

// The first token is the word, a quoted one the text, and the rest are expressions, parsed once
// here and evaluated at each drawing.
Operation readOperation(std::string_view text)
{
	Operation made;
	for (auto &token : cut(text, ' ')) {
		size_t equals = token.find('=');
		if (made.word.empty()) {
			made.word = token;
		} else if (token.front() == '"') {
			made.text = token.substr(1, token.size() - 2);
		} else if ((made.word == "draw" || made.word == "use" || made.word == "ball") && equals != token.npos &&
				   token.find('(') > equals) {
			// In these words = names a value, as in c=gold. Behind an open bracket, or after other
			// words, it is left to the expression, where it compares.
			made.named.emplace_back(token.substr(0, equals), readExpression(std::string_view(token).substr(equals + 1)));
		} else {
			made.arguments.push_back(readExpression(token));
		}
	}
	return made;
}

} // namespace

// What a picture's name says.
struct Recipes::Name {
	std::string full;               // without folder and ending
	std::vector<std::string> words; // in small letters, split at "_" and capitals
	std::vector<int> numbers;
	Size size;       // of a suffix like _300x80
	int element = 0; // 1 to 5
	// The hash of full, without folder, ending and size, so the random choices are the same at
	// each size asked for.
	uint32_t seed = 0;

	// "#ui/btn_gold_3_300x80.png" becomes btn_gold_3 with the words btn and gold, the number 3 and
	// a size of 300 by 80. The ending has to go first, or the size would not stand at the end.
	explicit Name(std::string_view name)
	{
		if (name.starts_with('#'))
			name.remove_prefix(1);
		if (size_t slash = name.rfind('/'); slash != name.npos)
			name.remove_prefix(slash + 1);
		if (size_t dot = name.rfind('.'); dot != name.npos && dot > 0)
			name = name.substr(0, dot);
		if (size_t last = name.rfind('_'); last != name.npos) {
			int width = 0, height = 0;
			const char *end = name.data() + name.size();
			// Both numbers must be above 0 and nothing may follow them; otherwise the suffix stays
			// part of the name.
			auto [x, error] = std::from_chars(name.data() + last + 1, end, width);
			if (error == std::errc() && x < end && *x == 'x')
				if (auto [stop, wrong] = std::from_chars(x + 1, end, height);
					wrong == std::errc() && stop == end && width > 0 && height > 0) {
					size = {double(std::min(width, 2048)), double(std::min(height, 2048))};
					name = name.substr(0, last);
				}
		}
		full = name;
		seed = hashOf(full);
		split();
		for (size_t i = 0; i < std::size(elements); i++)
			if (has(elements[i]))
				element = int(i) + 1;
	}
	bool has(std::string_view word) const { return std::find(words.begin(), words.end(), word) != words.end(); }

private:
	// "SnowWolf2_red" gives the words snow, wolf and red and the number 2. A part begins where a
	// capital follows a small letter or where letters and digits meet, so a run of capitals stays
	// together.
	void split()
	{
		std::string word;
		auto flush = [&] {
			if (word.empty())
				return;
			// A number too large for an int leaves this 0, which still takes its place in the
			// list.
			int number = 0;
			if (std::isdigit(static_cast<unsigned char>(word[0]))) {
				std::from_chars(word.data(), word.data() + word.size(), number);
				numbers.push_back(number);
			} else {
				words.push_back(word);
			}
			word.clear();
		};
		for (size_t i = 0; i < full.size(); i++) {
			auto c = static_cast<unsigned char>(full[i]);
			auto before = i > 0 ? static_cast<unsigned char>(full[i - 1]) : '_';
			if (!std::isalnum(c)) {
				flush();
				continue;
			}
			if (std::isdigit(c) != std::isdigit(before) || (std::isupper(c) && std::islower(before)))
				flush();
			word += char(std::tolower(c));
		}
		flush();
	}
};

// Has to stay where it is in memory once made, since exact_ and the Reader's levels hold plain
// pointers to it or into it; hence the unique_ptr around each.
struct Recipes::Recipe {
	std::string pattern;
	bool isPart = false; // of other pictures; none by itself
	bool half = false;   // large and soft: half the pixels do
	double finest = 100; // pixels a point; more would take too long
	Size size;
	// A first value below 0 means that there are no such edges, and draw then scales the picture
	// instead of laying it out for its size.
	double middle[4] = {-1, 0, 0, 0}; // left, top, right, bottom edges that keep their size
	std::vector<Line> lines;
	bool fits(std::string_view name) const
	{
		// Just the first * is a wildcard, and it may stand for nothing. The check of the length
		// keeps both ends from sharing letters: "ab*ba" doesn't fit "aba".
		size_t star = pattern.find('*');
		if (star == pattern.npos)
			return pattern == name;
		std::string_view before = std::string_view(pattern).substr(0, star), after = std::string_view(pattern).substr(star + 1);
		return name.size() >= before.size() + after.size() && name.starts_with(before) && name.ends_with(after);
	}
};

// --- reading the files

Recipes::Recipes()
{
	namespace fs = std::filesystem;
	std::vector<fs::path> found;
	// With an error code a folder that can't be opened gives an empty loop instead of an
	// exception.
	std::error_code none;
	for (auto &entry : fs::directory_iterator(FileUtils::defaultPackagedPath() + "art", none))
		if (entry.path().extension() == ".art")
			found.push_back(entry.path());
	// A directory has no fixed order. Sorted, later files replace colours, words and exact names
	// of earlier ones in the same way on every device.
	std::sort(found.begin(), found.end());
	for (auto &path : found) {
		std::stringstream text;
		text << std::ifstream(path).rdbuf();
		add(path.filename().string(), text.str());
	}
}

// Stands here because deleting through a unique_ptr needs the complete Recipe.
Recipes::~Recipes() = default;

// Takes a file line by line: sections of words, or recipes whose lines stand deeper the more they belong to others.
struct Recipes::Reader {
	Recipes &into;
	std::string section = {};
	std::vector<std::unique_ptr<Recipe>> current = {}; // several patterns may share the lines
	// levels[k] is the list to which a line with k + 1 tabs is added.
	std::vector<std::vector<Line> *> levels = {};

	bool isSection() const { return section == "palette" || section == "words" || section == "symbols" || section == "families"; }

	// A line without tabs opens something new; the others belong to what was opened last. Recipe
	// lines are cut at "|" first: the shape stands before it and its paints behind.
	void take(std::string_view line, int number)
	{
		size_t depth = std::min(line.find_first_not_of('\t'), line.size());
		line.remove_prefix(depth);
		if (depth == 0)
			heading(cut(line, ' '));
		else if (isSection())
			entry(cut(line, ' '));
		else
			shape(cut(line, '|'), depth, number);
	}

	// "btn_* btn_other_01 180x66 middle 34 28 34 30", "part crown 100x100" or a section's name
	void heading(const std::vector<std::string> &parts)
	{
		// Must come first: it stores the recipes read before, whose patterns would otherwise share
		// the new lines.
		finish();
		section = parts[0];
		if (isSection())
			return;
		Recipe common;
		common.size = {100, 100};
		common.isPart = parts[0] == "part";
		// Settings are gathered in common and handed out after the loop, so they hold for all
		// patterns of the line, wherever they stand in it. What is no setting is a pattern.
		for (size_t i = common.isPart; i < parts.size(); i++) {
			int width = 0, height = 0;
			if (std::sscanf(parts[i].c_str(), "%dx%d", &width, &height) == 2) {
				common.size = {double(width), double(height)};
			} else if (parts[i] == "half") {
				common.half = true;
			} else if (parts[i] == "finest" && i + 1 < parts.size()) {
				common.finest = readExpression(parts[++i]).constant.number;
			} else if (parts[i] == "middle") {
				for (int k = 0; k < 4 && i + 1 < parts.size(); k++)
					common.middle[k] = readExpression(parts[++i]).constant.number;
			} else {
				current.push_back(std::make_unique<Recipe>());
				current.back()->pattern = parts[i];
			}
		}
		for (auto &recipe : current) {
			common.pattern = recipe->pattern;
			*recipe = common;
		}
		// Just the first recipe collects the lines; finish copies them to the others.
		if (!current.empty())
			levels = {&current[0]->lines};
	}

	// Colours, words and families replace earlier entries of the same name, while symbols are
	// added to the list. Nothing is looked up here, so a colour has to be written out.
	void entry(const std::vector<std::string> &parts)
	{
		if (section == "palette") {
			if (parts.size() != 2)
				throw Problem{"a name and a colour are expected"};
			into.palette_[parts[0]] = readExpression(parts[1]).constant.color;
		} else if (section == "families") {
			into.families_[parts[0]].assign(parts.begin() + 1, parts.end());
		} else if (section == "symbols") {
			into.symbols_.insert(into.symbols_.end(), parts.begin(), parts.end());
		} else {
			for (auto &word : parts) // the symbol's own name too
				into.words_[word] = parts[0];
		}
	}

	void shape(const std::vector<std::string> &parts, size_t depth, int number)
	{
		if (current.empty())
			throw Problem{"no picture is named yet"};
		if (depth > levels.size())
			throw Problem{"too deep"};
		// Drops the deeper lists before push_back, which may move the lines and would leave
		// pointers into them dangling. If this line can't be read, no list is opened for it, and
		// lines under it are refused as too deep.
		levels.resize(depth);
		Line made;
		made.number = number;
		made.shape = readOperation(parts.at(0));
		for (size_t i = 1; i < parts.size(); i++)
			made.paints.push_back(readOperation(parts[i]));
		levels.back()->push_back(std::move(made));
		levels.push_back(&levels.back()->back().below);
	}

	// Copies the lines to all patterns and stores the recipes. A later one with the same pattern
	// takes over the entry in exact_.
	void finish()
	{
		for (size_t i = 1; i < current.size(); i++)
			current[i]->lines = current[0]->lines;
		for (auto &recipe : current) {
			if (recipe->pattern.find('*') == std::string::npos)
				into.exact_[recipe->pattern] = recipe.get();
			into.recipes_.push_back(std::move(recipe));
		}
		current.clear();
	}
};

void Recipes::add(std::string_view fileName, std::string_view text)
{
	Reader reader{*this};
	int number = 0;
	for (size_t at = 0; at < text.size();) {
		size_t end = std::min(text.find('\n', at), text.size());
		std::string_view line = text.substr(at, end - at);
		at = end + 1;
		number++;
		line = line.substr(0, line.find("//"));
		line = line.substr(0, line.find_last_not_of(" \t\r") + 1);
		if (line.empty())
			continue;
		try {
			reader.take(line, number);
		} catch (const Problem &problem) {
			reportTrouble("art/" + std::string(fileName) + " line " + std::to_string(number) + ": " + problem.text);
		}
	}
	// No heading follows the last recipe, so it is stored here.
	reader.finish();
}

// --- drawing

struct Recipes::Run {
	// The lowest bit is set because the xorshift in random would stay at 0 forever.
	Run(const Recipes &all, const Name &of, Canvas &on) : recipes(all), name(of), canvas(on), chance(of.seed | 1) {}

	const Recipes &recipes;
	const Name &name;
	Canvas &canvas;
	uint32_t chance;
	// How many draw and use lines are at work, one inside the other.
	int depth = 0;
	Solids *solids = nullptr; // the lines build these
	// A stack: the last entry of a name counts, and blocks cut it back to the length that they
	// found.
	std::vector<std::pair<std::string, Term>> variables;

	void set(const std::string &variable, Term value) { variables.emplace_back(variable, std::move(value)); }
	// The upper 24 bits give a number from 0 up to, but without, 1. Each call moves chance on, so
	// an added or moved call changes all random choices after it.
	double random()
	{
		chance ^= chance << 13;
		chance ^= chance >> 17;
		chance ^= chance << 5;
		return (chance >> 8) / 16777216.0;
	}

	Color color(const Term &term) const
	{
		if (term.kind == Term::Kind::color)
			return term.color;
		if (term.kind == Term::Kind::text) {
			auto found = recipes.palette_.find(term.text);
			if (found != recipes.palette_.end())
				return found->second;
			throw Problem{"no colour is called \"" + term.text + "\""};
		}
		throw Problem{"a colour is expected"};
	}
	static double number(const Term &term)
	{
		if (term.kind != Term::Kind::number)
			throw Problem{"a number is expected" +
						  (term.kind == Term::Kind::text ? ", not \"" + term.text + "\"" : std::string())};
		return term.number;
	}
	// A quarter of the way from 100 to 200 gives 125. f is held within 0 to 1, so the bytes can't
	// overflow.
	static Color mix(Color a, Color b, double f)
	{
		f = std::clamp(f, 0.0, 1.0);
		auto one = [&](uint8_t x, uint8_t y) { return uint8_t(std::lround(x + (y - x) * f)); };
		return {one(a.r, b.r), one(a.g, b.g), one(a.b, b.b), one(a.a, b.a)};
	}
	// Above 0 it goes towards white, below towards black, and alpha stays: -22 makes 156 out of
	// 200.
	static Color lighter(Color c, double percent)
	{
		Color to = percent > 0 ? Color{255, 255, 255, c.a} : Color{0, 0, 0, c.a};
		return mix(c, to, std::abs(percent) / 100);
	}

	// Names are looked up from the innermost variable outwards. An unknown one stays a text, which
	// may then serve as a colour of the palette, a symbol or a recipe. Nothing is stored, so an
	// expression with chance in it can differ each time.
	Term value(const Expression &e)
	{
		using Kind = Expression::Kind;
		switch (e.kind) {
		case Kind::constant: return e.constant;
		case Kind::name:
			for (size_t i = variables.size(); i-- > 0;)
				if (variables[i].first == e.constant.text)
					return variables[i].second;
			return e.constant;
		case Kind::call: return call(e);
		default: break;
		}
		// Both sides are evaluated in this order, left first, which keeps the order of the random
		// numbers.
		Term a = value(e.parts[0]), b = value(e.parts[1]);
		if (e.kind == Kind::equal)
			return a.kind == Term::Kind::text || b.kind == Term::Kind::text ? double(a.text == b.text)
																			: double(number(a) == number(b));
		if (a.kind != Term::Kind::number && b.kind == Term::Kind::number) { // a colour made see-through, lighter or darker
			Color c = color(a);
			if (e.kind == Kind::seeThrough) {
				// A percentage of what is there: 50 makes 128 out of an alpha of 255.
				c.a = uint8_t(std::lround(c.a * std::clamp(b.number / 100, 0.0, 1.0)));
				return c;
			}
			return lighter(c, e.kind == Kind::subtract ? -b.number : b.number);
		}
		double x = number(a), y = number(b);
		switch (e.kind) {
		case Kind::add: return x + y;
		case Kind::subtract: return x - y;
		case Kind::multiply: return x * y;
		// Division by 0 gives 0, so no infinity gets into the coordinates.
		case Kind::divide: return y == 0 ? 0.0 : x / y;
		default: return double(x < y);
		}
	}

	Term call(const Expression &e)
	{
		const std::string &f = e.constant.text;
		// Arguments are evaluated when they are asked for, so pick, any and if draw no random
		// numbers for the choices that they don't take.
		auto n = [&](size_t i, double fallback = 0) { return i < e.parts.size() ? number(value(e.parts[i])) : fallback; };
		if (f == "rnd")
			return n(0) + (n(1, 1) - n(0)) * random();
		if (f == "pick") { // by number, from 1, round and round
			if (e.parts.size() < 2)
				throw Problem{"pick needs a number and something to pick from"};
			auto count = long(e.parts.size()) - 1;
			// 5 among three choices gives (5 - 1) % 3 = 1, the second. The remainder can be
			// negative: 0 gives -1, which the next line turns into 2, the third.
			long at = (long(std::floor(n(0))) - 1) % count;
			return value(e.parts[size_t(at < 0 ? at + count : at) + 1]);
		}
		// With no arguments the 1 avoids a remainder by 0, and at() throws the out_of_range that
		// run reports.
		if (f == "any")
			return value(e.parts.at(size_t(random() * double(e.parts.size())) % std::max<size_t>(1, e.parts.size())));
		if (f == "mix")
			return mix(color(value(e.parts.at(0))), color(value(e.parts.at(1))), n(2, 0.5));
		// The word is taken as written and not evaluated, so a variable of the same name doesn't
		// matter.
		if (f == "has")
			return double(name.has(e.parts.at(0).constant.text));
		if (f == "number")
			return n(0) >= 1 && size_t(n(0)) <= name.numbers.size() ? double(name.numbers[size_t(n(0)) - 1]) : n(1);
		if (f == "min")
			return std::min(n(0), n(1));
		if (f == "max")
			return std::max(n(0), n(1));
		// The result follows the sign of the divisor, unlike %: mod(-1, 4) is 3.
		if (f == "mod")
			return n(1) == 0 ? 0.0 : n(0) - n(1) * std::floor(n(0) / n(1));
		if (f == "floor")
			return std::floor(n(0));
		if (f == "sin")
			return std::sin(n(0) * M_PI / 180);
		if (f == "cos")
			return std::cos(n(0) * M_PI / 180);
		if (f == "if")
			return n(0) != 0 ? value(e.parts.at(1)) : value(e.parts.at(2));
		throw Problem{"nothing is called " + f + "()"};
	}

	// --- shapes

	bool shape(const Operation &o, Path &path)
	{
		// An unknown word gives false, so that the caller can name it in its Problem; a known one
		// with too few numbers throws here.
		std::vector<double> a;
		if (o.word == "path") {
			if (!path.parse(o.text))
				throw Problem{"this is no path"};
			if (!o.arguments.empty()) { // at x, y, by a factor
				double s = o.arguments.size() > 2 ? number(value(o.arguments[2])) : 1,
					   sy = o.arguments.size() > 3 ? number(value(o.arguments[3])) : s;
				path = path.through({s, 0, 0, sy, number(value(o.arguments[0])), number(value(o.arguments.at(1)))});
			}
			return true;
		}
		if (o.word == "write") { // what (a word, a value or a quoted text), middle, base line, size, greatest width
			// With a quoted text all arguments are numbers. Otherwise the first one is the text
			// and the numbers start behind it.
			size_t at = o.text.empty() ? 1 : 0;
			if (o.arguments.size() < at + 4)
				throw Problem{"write needs a text and four numbers"};
			auto place = [&](size_t i) { return number(value(o.arguments[at + i])); };
			path = recipes.letters(at ? value(o.arguments[0]).text : o.text, place(2));
			Rect box = path.bounds();
			// Letters shrink but never grow: 200 wide where 150 are allowed gives 0.75. The shift
			// then brings the middle of the scaled box to the wanted place.
			double f = box.width > 0 ? std::min(1.0, place(3) / box.width) : 1;
			path = path.through({f, 0, 0, f, place(0) - (box.x + box.width / 2) * f, place(1)});
			return true;
		}
		// The least count of numbers for each word. Further ones are optional and get their
		// defaults through extra.
		static constexpr std::pair<std::string_view, size_t> known[] = {
			{"way", 5},  {"box", 4},   {"round", 5}, {"circle", 3}, {"oval", 4}, {"star", 5}, {"poly", 4},
			{"line", 4}, {"lines", 6}, {"arc", 5},   {"hills", 6},  {"blob", 4}, {"all", 0}};
		auto found = std::find_if(std::begin(known), std::end(known), [&](auto &k) { return k.first == o.word; });
		if (found == std::end(known))
			return false;
		for (auto &argument : o.arguments)
			a.push_back(number(value(argument)));
		if (a.size() < found->second)
			throw Problem{o.word + " needs " + std::to_string(found->second) + " numbers"};
		auto extra = [&](size_t i, double fallback) { return i < a.size() ? a[i] : fallback; };
		if (o.word == "box")
			path.rectangle({a[0], a[1], a[2], a[3]});
		else if (o.word == "round")
			path.rectangle({a[0], a[1], a[2], a[3]}, a[4]);
		else if (o.word == "circle")
			path.ellipse({a[0], a[1]}, a[2], a[2]);
		else if (o.word == "oval")
			path.ellipse({a[0], a[1]}, a[2], a[3]);
		else if (o.word == "star")
			path.polygon({a[0], a[1]}, a[2], int(a[3]), a[4], extra(5, 0));
		else if (o.word == "poly")
			path.polygon({a[0], a[1]}, a[2], int(a[3]), 0, extra(4, 0));
		else if (o.word == "arc")
			path.arc({a[0], a[1]}, a[2], a[3], a[4]);
		else if (o.word == "all")
			path.rectangle({0, 0, number(value(variable("w"))), number(value(variable("h")))});
		else if (o.word == "hills")
			hills(path, a);
		else if (o.word == "way")
			way(path, a);
		else if (o.word == "blob")
			blob(path, {a[0], a[1]}, a[2], a[3]);
		else {
			// An odd number at the end is ignored. A line stays open, while lines close to a
			// surface.
			for (size_t i = 0; i + 1 < a.size(); i += 2)
				i == 0 ? path.move({a[0], a[1]}) : path.line({a[i], a[i + 1]});
			if (o.word == "lines")
				path.close();
		}
		return true;
	}
	static Expression variable(const char *name)
	{
		Expression e;
		e.kind = Expression::Kind::name;
		e.constant = std::string(name);
		return e;
	}

	// x, y of the mean ridge, width, depth below it, height of the peaks, number of them; sharp above 0 with a seventh
	void hills(Path &path, const std::vector<double> &a)
	{
		bool sharp = a.size() > 6 && a[6] > 0;
		// y grows downwards, so low has the larger y below. The outline starts at the lower left,
		// follows the ridge and ends at the lower right, which makes it a surface to fill.
		int count = std::clamp(int(a[5]), 1, 100);
		double step = a[2] / count;
		path.move({a[0], a[1] + a[3]});
		path.line({a[0], a[1] + (random() - 0.5) * a[4]});
		for (int i = 0; i < count; i++) {
			double left = a[0] + i * step, low = a[1] + a[4] * (0.3 + 0.2 * random()),
				   high = a[1] - a[4] * (0.2 + 0.5 * random());
			if (sharp) {
				double peak = left + step * (0.35 + 0.3 * random());
				path.line({(left + peak) / 2 + step * 0.04, (low + high) / 2 + a[4] * 0.1 * random()});
				path.line({peak, high});
				path.line({(left + step + peak) / 2 - step * 0.05, (low + high) / 2 - a[4] * 0.1 * random()});
				path.line({left + step, low});
			} else {
				path.curve({left + step * 0.3, high}, {left + step * 0.7, high}, {left + step, low});
			}
		}
		path.line({a[0] + a[2], a[1] + a[3]});
		path.close();
	}

	// A road or river on the ground: its width, then the points that it winds through; after 9999 another of the kind begins.
	// Seen from above at an angle, it is narrower where it runs across.
	static void way(Path &path, const std::vector<double> &a)
	{
		std::vector<Point> points;
		// Numbers go in pairs, so i moves on once more inside. 20 0 0 50 40 9999 80 0 90 60 makes
		// two ways, both 20 wide and with two points each.
		for (size_t i = 1; i < a.size(); i++) {
			if (a[i] != 9999 && i + 1 < a.size())
				points.push_back({a[i], a[i + 1]}), i++;
			if (i + 1 >= a.size() || a[i + 1] == 9999)
				oneWay(path, a[0], std::exchange(points, {}));
		}
	}
	static void oneWay(Path &path, double width, const std::vector<Point> &points)
	{
		// Heights are divided by this first, so that the way is built on flat ground, and
		// multiplied at the end. One that runs across the picture is 0.57 of its width thick, one
		// that runs up or down has its full width.
		constexpr double low = 0.57;
		constexpr int steps = 8;
		std::vector<Point> line, left;
		auto at = [&](size_t i) { return Point{points[i].x, points[i].y / low}; };
		for (size_t i = 0; i + 1 < points.size(); i++) {
			// A Catmull-Rom curve from q to r, which passes through all points given. At both ends
			// the end point itself stands in for the missing neighbour.
			Point p = at(i > 0 ? i - 1 : 0), q = at(i), r = at(i + 1), s = at(std::min(i + 2, points.size() - 1));
			// The last piece takes one step more to reach its end; the end of any other piece is
			// the start of the next one. Three points give 8 + 9 = 17.
			for (int k = 0; k < (i + 2 == points.size() ? steps + 1 : steps); k++) {
				double t = double(k) / steps;
				line.push_back(
					(q * 2 + (r - p) * t + (p * 2 - q * 5 + r * 4 - s) * (t * t) + (q * 3 - p - r * 3 + s) * (t * t * t)) * 0.5);
			}
		}
		for (size_t i = 0; i < line.size(); i++) {
			// The direction comes from the neighbours on both sides, and the edges lie half the
			// width away at right angles to it. The least length avoids a division by 0 where
			// points coincide.
			Point along = line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0];
			Point out = Point{-along.y, along.x} * (width / 2 / std::max(1e-6, along.length()));
			Point right = line[i] + out, other = line[i] - out;
			i == 0 ? path.move({right.x, right.y * low}) : path.line({right.x, right.y * low});
			left.push_back({other.x, other.y * low});
		}
		// One edge was drawn forwards above; the other one is followed backwards, so both close
		// into one outline.
		for (size_t i = left.size(); i-- > 0;)
			path.line({left[i].x, left[i].y});
		path.close();
	}

	// Nine corners at uneven distances: a radius of 40 with a wobble of 0.5 puts them between 30
	// and 50 from the middle.
	void blob(Path &path, Point c, double radius, double wobble)
	{
		constexpr int corners = 9;
		Point p[corners];
		for (int i = 0; i < corners; i++) {
			double angle = 2 * M_PI * i / corners, r = radius * (1 + wobble * (random() - 0.5));
			p[i] = {c.x + r * std::cos(angle), c.y + r * std::sin(angle)};
		}
		// The corners just pull the curve, which passes through the middles between them.
		// Neighbouring pieces have the same direction there, so no kink shows.
		path.move((p[corners - 1] + p[0]) * 0.5);
		for (int i = 0; i < corners; i++)
			path.curve(p[i], (p[i] + p[(i + 1) % corners]) * 0.5);
		path.close();
	}

	// --- paint

	std::vector<Color> colors(const Operation &o, size_t from)
	{
		// Gives at least one colour or throws, so callers may take the first one unasked.
		std::vector<Color> made;
		for (size_t i = from; i < o.arguments.size(); i++)
			made.push_back(color(value(o.arguments[i])));
		if (made.empty())
			throw Problem{o.word + " needs a colour"};
		return made;
	}
	double numberAt(const Operation &o, size_t i)
	{
		if (i >= o.arguments.size())
			throw Problem{o.word + " needs more numbers"};
		return number(value(o.arguments[i]));
	}

	// False: "clip", what stands below is cut to the shape.
	bool paint(const Operation &o, const Path &path, std::optional<Canvas::Mask> &mask)
	{
		// Traced once and shared by the paints of a line, until "soft" replaces it for those that
		// follow. The caller needs it after "clip" as well.
		if (!mask)
			mask = canvas.trace(path);
		if (o.word == "fill")
			canvas.fill(*mask, Paint(colors(o, 0)));
		else if (o.word == "across")
			canvas.fill(*mask, Paint(colors(o, 0), Paint::Way::across));
		else if (o.word == "ball") { // colours from a point outwards
			Paint round(colors(o, 0), Paint::Way::round);
			for (auto &[key, e] : o.named)
				(key == "x" ? round.centre.x : key == "y" ? round.centre.y : round.reach) = number(value(e));
			canvas.fill(*mask, round);
		} else if (o.word == "edge")
			canvas.fill(canvas.traceLine(path, numberAt(o, 0)), Paint(colors(o, 1)));
		else if (o.word == "shadow")
			canvas.shadow(*mask, {numberAt(o, 0), numberAt(o, 1)}, numberAt(o, 2), colors(o, 3)[0]);
		else if (o.word == "glow")
			canvas.shadow(canvas.traceLine(path, numberAt(o, 0), numberAt(o, 0)), {}, numberAt(o, 0), colors(o, 1)[0]);
		else if (o.word == "inner")
			canvas.inner(*mask, {numberAt(o, 0), numberAt(o, 1)}, numberAt(o, 2), colors(o, 3)[0]);
		else if (o.word == "body") { // a colour, how far its edges curve, how wide its outline is, how strong its light: what
									 // figures are made of
			Color own = color(value(o.arguments.at(0)));
			// The outline has to be painted before the body, which covers the part of it that lies
			// inside.
			canvas.fill(canvas.traceLine(path, o.arguments.size() > 2 ? numberAt(o, 2) : 2.2),
						Paint(mix(lighter(own, -45), {42, 14, 34, own.a}, 0.62)));
			canvas.fill(*mask, Paint(std::vector<Color>{lighter(own, 7), own, lighter(own, -12)}));
			canvas.light(*mask, numberAt(o, 1), o.arguments.size() > 3 ? numberAt(o, 3) : 0.8);
		} else if (o.word == "lit") // how far its edges curve, how strongly
			canvas.light(*mask, numberAt(o, 0), o.arguments.size() > 1 ? numberAt(o, 1) : 1);
		else if (o.word == "grain")
			canvas.grain(*mask, numberAt(o, 0) / 100, numberAt(o, 1), name.seed);
		else if (o.word == "soft") // how far, how uneven: the edge of what is painted next
			mask = canvas.traceSoft(path, numberAt(o, 0), o.arguments.size() > 1 ? numberAt(o, 1) : 0.6);
		else if (o.word == "clip")
			return false;
		else if (Solids::Kind kind; Solids::kindNamed(o.word, kind))
			canvas.fill(*mask, Solids::ground(materialOf(o)));
		else
			throw Problem{"nothing is painted with " + o.word};
		return true;
	}

	// --- lines

	void run(const std::vector<Line> &lines, bool keepVariables = false)
	{
		// Belongs to this block, so an "else" answers the last "if" of its own depth and not one
		// further in.
		bool lastIf = false;
		// What the lines set is taken off again at the end, unless the caller wants it, as cast
		// does.
		size_t known = variables.size();
		for (auto &line : lines) {
			// A failing line is reported and the next one goes on. So a Problem from nested lines
			// doesn't leave run, and callers get to put back their transform, clip or solids
			// behind it.
			try {
				step(line, lastIf);
			} catch (const Problem &problem) {
				reportOnce("art " + name.full + std::to_string(line.number),
						   "picture " + name.full + ", line " + std::to_string(line.number) + ": " + problem.text);
			} catch (const std::out_of_range &) {
				reportOnce("art " + name.full + std::to_string(line.number),
						   "picture " + name.full + ", line " + std::to_string(line.number) + ": something is missing");
			}
		}
		if (!keepVariables)
			variables.resize(known);
	}

	// --- figures

	void runPart(const char *part, bool keepVariables = false)
	{
		if (auto found = recipes.exact_.find(part); found != recipes.exact_.end())
			run(found->second->lines, keepVariables);
		else
			reportOnce(std::string("art ") + part, "no part is called " + std::string(part));
	}

	// Who a figure is: by chance, then what its file says, then what follows from that.
	void cast(const Figure *figure)
	{
		// Later settings hide earlier ones of the same name, so each step may overrule those
		// before it. The part "tones" comes last because it can build on all of them.
		runPart("cast", true);
		if (name.has("wears") && name.numbers.size() > 1) { // queen_2_wears_14: her own face, the other one's dress
			// For queen_2_wears_14 cast runs with n = 2 and the variables of the face are put
			// aside; then it runs with n = 14, and the face is laid on top.
			std::vector<std::pair<std::string, Term>> face;
			set("n", double(name.numbers.front()));
			runPart("cast", true);
			for (const char *own : {"skin", "hair", "eye", "style", "long", "beard", "look", "brow", "lips"})
				face.emplace_back(own, value(variable(own)));
			set("n", double(name.numbers.back()));
			runPart("cast", true);
			variables.insert(variables.end(), face.begin(), face.end());
		}
		if (figure)
			for (auto &[variable, text] : figure->look)
				set(variable, value(readExpression(text)));
		runPart("tones", true);
	}

	// "figure x y scale": whom the picture's name names, with the feet there, no larger than the picture allows;
	// "figure x y scale attack 0.4" in the midst of a movement. "portrait x y width": its head in such a square.
	void paintFigure(const Operation &o)
	{
		std::string who = whoIn(name.full);
		auto figure = recipes.figure(who);
		if (!figure)
			throw Problem{"there is no figure " + who};
		Figure::Pose pose = figure->atRest();
		bool isHead = o.word == "portrait";
		if (isHead) // its arms hang, whatever it does with them otherwise
			for (size_t i = 0; i < figure->bones.size(); i++)
				if (figure->hangsOn(int(i), "armL") || figure->hangsOn(int(i), "armR"))
					pose.bones[i * Figure::channels + Figure::turn] = 0;
		if (o.arguments.size() > 4)
			if (auto movement = figure->movement(value(o.arguments[3]).text))
				figure->add(*movement, numberAt(o, 4), pose);
		std::vector<Affine> bones;
		figure->place(pose, bones);
		Affine before = canvas.transform;
		double x = numberAt(o, 0), y = numberAt(o, 1), size = numberAt(o, 2);
		if (isHead) {
			Affine head = bones[size_t(std::max(0, figure->bone("head")))];
			Point middle = head(figure->portrait.centre());
			// shown is the width of the portrait's square after the head bone has scaled it. A
			// square 92 wide in a size of 46 gives f = 0.5, and the next line brings its middle to
			// the middle of the wanted one.
			double shown = figure->portrait.width * std::hypot(head.a, head.b), f = size / shown;
			canvas.transform = before * Affine{f, 0, 0, f, x + size / 2 - middle.x * f, y + size / 2 - middle.y * f};
		} else {
			double wide = number(value(variable("w"))), tall = number(value(variable("h")));
			Rect all = recipes.standing(who);
			// The scale asked for gives way where the figure would be wider than the picture or
			// higher than the room for it, judged by its bounds at rest.
			double f = std::min({size * figure->unit, wide * 0.98 / all.width, tall * 0.94 / (figure->origin.y - all.y)});
			// Shifts the figure just far enough to stay within both sides. The max keeps clamp's
			// upper bound from falling below its lower one, which clamp does not allow.
			double left = std::clamp(x - figure->origin.x * f, -all.x * f, std::max(-all.x * f, wide - (all.x + all.width) * f));
			canvas.transform = before * Affine{f, 0, 0, f, left, y - figure->origin.y * f};
		}
		size_t known = variables.size();
		cast(figure.get());
		Affine board = canvas.transform, back = board.inverse();
		auto bent = canvas.bend;
		for (size_t i = 0; i < figure->slots.size(); i++) {
			int bone = figure->slots[i].bones[0];
			if (pose.pictures[i] < 0 || (isHead && (figure->hangsOn(bone, "handL") || figure->hangsOn(bone, "handR"))))
				continue;
			// Brings a point of the canvas back to the board, bends it there with the slot's bones
			// and returns it to the canvas.
			canvas.bend = [&, slot = &figure->slots[i]](Point p) { return board(figure->bend(*slot, bones, back(p))); };
			runPart(figure->pictures[size_t(pose.pictures[i])].c_str());
		}
		canvas.bend = bent;
		canvas.transform = before;
		variables.resize(known);
	}

	// --- solids

	// "solids x y unit turn ink shade": where the ground's middle lies, how large a unit is, how all of it is turned, how
	// dark edges are, and shadows on the ground.
	void paintSolids(const Line &line)
	{
		const Operation &o = line.shape;
		Solids made;
		if (o.arguments.size() > 3)
			made.enter({{}, float(numberAt(o, 3)), 1});
		// While this is set, step offers each line to solid first. The old pointer is put back, so
		// one such block may stand inside another.
		Solids *before = std::exchange(solids, &made);
		run(line.below);
		solids = before;
		double ink = o.arguments.size() > 4 ? numberAt(o, 4) : 0.45;
		double shade = o.arguments.size() > 5 ? numberAt(o, 5) : 1;
		made.paint(canvas, canvas.transform({numberAt(o, 0), numberAt(o, 1)}), numberAt(o, 2) * canvas.scale(), ink, shade);
	}

	// "stamp tree_2 x y": a whole other picture, its lower edge's middle there. It is drawn once for all.
	void stamp(const Operation &o)
	{
		std::string what = value(o.arguments.at(0)).text;
		if (o.arguments.size() > 3) // its number apart
			what += "_" + std::to_string(int(numberAt(o, 3)));
		Point at = canvas.transform({numberAt(o, 1), numberAt(o, 2)});
		Size size = recipes.stampSize(what);
		size = {size.width * canvas.scale(), size.height * canvas.scale()};
		// A picture wholly beside the canvas is left out before any work goes into drawing it. at
		// is the middle of its lower edge, so it reaches half its width to both sides and its
		// height upwards.
		if (at.x + size.width / 2 < 0 || at.x - size.width / 2 > canvas.pixels().width || at.y < 0 ||
			at.y - size.height > canvas.pixels().height)
			return;
		// The picture comes ready at the canvas's scale and is put down as pixels, so it follows
		// the place and the scale of the frame but not its turn.
		const Picture *picture = recipes.stamp(what, canvas.scale());
		if (!picture)
			throw Problem{"no picture is called " + what};
		const Pixels &pixels = picture->pixels;
		canvas.put(pixels, int(std::lround(at.x - pixels.width / 2.0)), int(std::lround(at.y - pixels.height)));
	}

	Solids::Material materialOf(const Operation &o)
	{
		Solids::Material material;
		if (!Solids::kindNamed(o.word, material.kind))
			throw Problem{"no surface is called " + o.word};
		bool hasColor = false, hasSecond = false;
		// The order of numbers and colours among each other is free: a number is the size, the
		// first colour the main one and a further one the second. Without that, the second is the
		// main one made 22 percent darker.
		for (auto &argument : o.arguments) {
			Term term = value(argument);
			if (term.kind == Term::Kind::number) {
				material.size = float(std::max(0.5, term.number));
			} else if (!std::exchange(hasColor, true)) {
				material.color = color(term);
			} else {
				material.second = color(term);
				hasSecond = true;
			}
		}
		if (!hasSecond)
			material.second = lighter(material.color, -22);
		return material;
	}

	bool solid(const Line &line)
	{
		// False lets step try the line as something else, so let, if and repeat work among solids.
		// A "box" is a solid here and not the flat shape, as this is asked first.
		const Operation &o = line.shape;
		static constexpr std::pair<std::string_view, size_t> known[] = {
			{"at", 3},   {"box", 6},   {"gable", 6}, {"roof", 6},    {"hip", 6},   {"lathe", 8},  {"pole", 5},
			{"ball", 4}, {"plate", 5}, {"arch", 5},  {"crenels", 7}, {"crown", 6}, {"sheet", 12}, {"crag", 6}};
		auto found = std::find_if(std::begin(known), std::end(known), [&](auto &k) { return k.first == o.word; });
		if (found == std::end(known))
			return false;
		std::vector<float> a;
		for (auto &argument : o.arguments)
			a.push_back(float(number(value(argument))));
		if (a.size() < found->second)
			throw Problem{o.word + " needs " + std::to_string(found->second) + " numbers"};
		auto extra = [&](size_t i, float fallback) { return i < a.size() ? a[i] : fallback; };
		Solids::Vec at{a[0], a[1], a[2]};
		if (o.word == "at") {
			// The lines below are built in the new place, and leave then brings back the one
			// before.
			Solids::Place before = solids->place();
			solids->enter({at, extra(3, 0), extra(4, 1)});
			run(line.below);
			solids->leave(before);
			return true;
		}
		// Just the first paint counts. A line without one leaves the material as it is.
		if (!line.paints.empty())
			solids->use(materialOf(line.paints[0]));
		if (o.word == "box")
			solids->box(at, a[3], a[4], a[5], extra(6, 1));
		else if (o.word == "gable")
			solids->gable(at, a[3], a[4], a[5]);
		else if (o.word == "roof")
			solids->roof(at, a[3], a[4], a[5], extra(6, 3));
		else if (o.word == "hip")
			solids->hip(at, a[3], a[4], a[5], extra(6, 0), extra(7, 0.15f));
		else if (o.word == "lathe")
			solids->lathe(at, int(a[3]), {a.begin() + 4, a.end()});
		else if (o.word == "pole")
			solids->lathe(at, 12, {a[3], 0, extra(5, a[3]), a[4]});
		else if (o.word == "ball")
			solids->ball(at, a[3], extra(4, a[3]), extra(5, 0), uint32_t(random() * 10000));
		else if (o.word == "plate" || o.word == "arch")
			solids->plate(at, a[3], a[4], extra(6, 1), extra(5, 0), o.word == "arch");
		else if (o.word == "crenels")
			solids->crenels(at, a[3], a[4], a[5], a[6]);
		else if (o.word == "crown")
			solids->crown(at, a[3], a[4], int(a[5]));
		else if (o.word == "sheet")
			solids->sheet(at, {a[3], a[4], a[5]}, {a[6], a[7], a[8]}, {a[9], a[10], a[11]});
		else
			solids->crag(at, a[3], a[4], a[5], extra(6, 0.5f), extra(7, 0.35f), uint32_t(random() * 10000));
		return true;
	}

	void step(const Line &line, bool &lastIf)
	{
		const Operation &o = line.shape;
		if (solids && solid(line))
			return;
		if (o.word == "solids") {
			paintSolids(line);
		} else if (o.word == "stamp") {
			stamp(o);
		} else if (o.word == "figure" || o.word == "portrait") {
			paintFigure(o);
		} else if (o.word == "let") {
			if (o.arguments.size() != 2 || o.arguments[0].kind != Expression::Kind::name)
				throw Problem{"let needs a name and a value"};
			set(o.arguments[0].constant.text, value(o.arguments[1]));
		} else if (o.word == "if") {
			lastIf = numberAt(o, 0) != 0;
			if (lastIf)
				run(line.below);
		} else if (o.word == "else") {
			if (!lastIf)
				run(line.below);
		} else if (o.word == "repeat") {
			// The limit keeps a recipe from running for very long. numberAt throws if there are
			// fewer than two arguments, so the name below is there.
			int count = std::clamp(int(numberAt(o, 1)), 0, 500);
			// The counter runs from 0 to count - 1, hides an outer variable of its name and is
			// taken off after each turn.
			size_t known = variables.size();
			for (int i = 0; i < count; i++) {
				set(o.arguments[0].constant.text, double(i));
				run(line.below);
				variables.resize(known);
			}
		} else if (o.word == "chance") { // the same number gives the same random choices in every picture
			// The new state isn't put back, so it holds for all that is drawn after this line too.
			chance = hashOf(std::to_string(long(numberAt(o, 0)))) | 1;
			for (int i = 0; i < 4; i++)
				random();
		} else if (o.word == "at") {
			// Scales first, then turns by degrees, then shifts, all within the frame so far. One
			// factor serves both directions unless a second is given.
			Affine before = canvas.transform;
			double sx = o.arguments.size() > 2 ? numberAt(o, 2) : 1, sy = o.arguments.size() > 3 ? numberAt(o, 3) : sx;
			double angle = (o.arguments.size() > 4 ? numberAt(o, 4) : 0) * M_PI / 180;
			canvas.transform = before * Affine{std::cos(angle) * sx, std::sin(angle) * sx, -std::sin(angle) * sy,
											   std::cos(angle) * sy, numberAt(o, 0),       numberAt(o, 1)};
			run(line.below);
			canvas.transform = before;
		} else if (o.word == "draw" || o.word == "use") {
			drawOther(o, o.word == "use");
		} else {
			Path path;
			if (!shape(o, path))
				throw Problem{"no shape is called " + o.word};
			std::optional<Canvas::Mask> mask;
			// Paints lie over one another in their order. The lines below a shape are run by
			// "clip" alone, and paints behind it come on top of what they draw.
			for (auto &operation : line.paints)
				if (!paint(operation, path, mask)) {
					canvas.clipTo(*mask);
					run(line.below);
					canvas.unclip();
				}
		}
	}

	// "draw crown x y width height c=gold": another recipe, scaled into a box. "use panel": its lines as if they stood here.
	void drawOther(const Operation &o, bool here)
	{
		Term what = value(o.arguments.at(0));
		auto found = recipes.exact_.find(what.text);
		if (found == recipes.exact_.end())
			throw Problem{"no recipe is called \"" + what.text + "\""};
		// depth starts at 0, so nine levels may stand inside one another and the tenth throws.
		// This ends recipes that lead back to themselves.
		if (depth > 8)
			throw Problem{what.text + " draws itself"};
		const Recipe &other = *found->second;
		Affine before = canvas.transform;
		size_t known = variables.size();
		// The values are worked out with the caller's variables, which stay visible in the other
		// recipe unless these hide them.
		for (auto &[key, e] : o.named)
			set(key, value(e));
		if (here) {
			// "use" changes neither the frame nor w and h, so the lines see the caller's size.
			depth++;
			run(other.lines);
			depth--;
			variables.resize(known);
			return;
		}
		// A width alone keeps the proportions: a recipe of 100 by 50 drawn 40 wide is 20 high.
		double width = o.arguments.size() > 3 ? numberAt(o, 3) : other.size.width,
			   height = o.arguments.size() > 4 ? numberAt(o, 4) : width * other.size.height / other.size.width;
		canvas.transform =
			before * Affine{width / other.size.width, 0, 0, height / other.size.height, numberAt(o, 1), numberAt(o, 2)};
		set("w", other.size.width);
		set("h", other.size.height);
		depth++;
		run(other.lines);
		depth--;
		variables.resize(known);
		canvas.transform = before;
	}
};

// An exact name wins over patterns with *, and parts are passed over in both. The longest pattern
// wins, so btn_gold* comes before btn_*; of equally long ones the first read stays.
const Recipes::Recipe *Recipes::find(const Name &name) const
{
	if (auto exact = exact_.find(name.full); exact != exact_.end() && !exact->second->isPart)
		return exact->second;
	const Recipe *best = nullptr;
	for (auto &recipe : recipes_)
		if (!recipe->isPart && recipe->fits(name.full) && (!best || recipe->pattern.size() > best->pattern.size()))
			best = recipe.get();
	return best;
}

Size Recipes::sizeFor(const Recipe &recipe, const Name &name)
{
	return name.size.width > 0 ? name.size : recipe.size;
}

Size Recipes::sizeOf(std::string_view text) const
{
	Name name(text);
	const Recipe *recipe = find(name);
	return recipe ? sizeFor(*recipe, name) : Size();
}

std::vector<std::string> Recipes::patterns() const
{
	std::vector<std::string> all;
	for (auto &recipe : recipes_)
		if (!recipe->isPart)
			all.push_back(recipe->pattern);
	return all;
}

// sizeOf takes no lock itself, so it may be called while this one is held. Names without a recipe
// are remembered too, with an empty size.
Size Recipes::stampSize(const std::string &name) const
{
	std::lock_guard lock(shared_);
	auto [known, isNew] = stampSizes_.try_emplace(name);
	if (isNew)
		known->second = sizeOf(name);
	return known->second;
}

// The lock is let go while drawing, because the recipe may write letters or stamp other pictures,
// which take shared_ themselves. The scale is part of the key, as pixels fit one scale. Null means
// that no recipe fits.
const Recipes::Picture *Recipes::stamp(const std::string &name, double scale) const
{
	std::string key = name + " " + std::to_string(scale);
	{
		std::lock_guard lock(shared_);
		if (auto known = stamps_.find(key); known != stamps_.end())
			return &known->second;
	}
	Picture picture; // two threads may draw it at once; the first one's stays
	if (!draw(name, scale, picture))
		return nullptr;
	std::lock_guard lock(shared_);
	return &stamps_.emplace(key, std::move(picture)).first->second;
}

// The outlines of a word, its base line at 0.
Path Recipes::letters(std::string_view text, double size) const
{
	// Held for the whole word: the fonts are made at first use, and a FreeType face must not be
	// used by two threads at once.
	std::lock_guard lock(shared_);
	if (!fonts_)
		fonts_ = std::make_unique<Fonts>();
	Path path;
	double x = 0;
	for (char32_t character : toCharacters(text)) {
		Face &face = fonts_->face(fonts_->family("title"), true, false, character, nullptr);
		if (!face.drawer || FT_Load_Glyph(face.drawer, face.glyph(character), FT_LOAD_NO_SCALE | FT_LOAD_NO_BITMAP) != 0)
			continue;
		// FT_LOAD_NO_SCALE gives font units, which f turns into the wanted size: at a size of 50
		// and 1000 units an em, an advance of 600 becomes 30. Fonts count y upwards, hence the
		// minus in at.
		double f = size / face.unitsPerEm;
		struct Into {
			Path &path;
			double f, x;
			Point at(const FT_Vector *p) const { return {x + double(p->x) * f, -double(p->y) * f}; }
		} into{path, f, x};
		FT_Outline_Funcs steps{};
		// FreeType tells where a contour starts but not where it ends. So each start closes the
		// contour before, and the last one is closed after the loop. Returning 0 lets the walk go
		// on.
		steps.move_to = [](const FT_Vector *to, void *user) {
			auto &me = *static_cast<Into *>(user);
			if (!me.path.empty())
				me.path.close();
			me.path.move(me.at(to));
			return 0;
		};
		steps.line_to = [](const FT_Vector *to, void *user) {
			auto &me = *static_cast<Into *>(user);
			me.path.line(me.at(to));
			return 0;
		};
		steps.conic_to = [](const FT_Vector *control, const FT_Vector *to, void *user) {
			auto &me = *static_cast<Into *>(user);
			me.path.curve(me.at(control), me.at(to));
			return 0;
		};
		steps.cubic_to = [](const FT_Vector *first, const FT_Vector *second, const FT_Vector *to, void *user) {
			auto &me = *static_cast<Into *>(user);
			me.path.curve(me.at(first), me.at(second), me.at(to));
			return 0;
		};
		FT_Outline_Decompose(&face.drawer->glyph->outline, &steps, &into);
		x += double(face.drawer->glyph->metrics.horiAdvance) * f;
	}
	if (!path.empty())
		path.close();
	return path;
}

// What the last known word means; a family's number chooses among its symbols. Of a scene it is the first one: "snow" or "night"
// after it tell where and when that is.
std::string Recipes::symbolFor(const Name &name) const
{
	if (auto meant = words_.find(name.full); meant != words_.end())
		return meant->second;
	// Without a known word the hash chooses, so a name keeps its symbol as long as the list stays
	// the same.
	std::string symbol = symbols_.empty() ? std::string("gem") : symbols_[name.seed % symbols_.size()];
	bool isScene = name.has("scene");
	for (auto &word : name.words) {
		// The last number of the name counts from 1 and goes round: 5 among three symbols gives 4
		// % 3 = 1, the second. Without a number it is the first.
		if (auto family = families_.find(word); family != families_.end() && !family->second.empty())
			symbol =
				family->second[size_t(std::max(0, name.numbers.empty() ? 0 : name.numbers.back() - 1)) % family->second.size()];
		else if (auto meant = words_.find(word); meant != words_.end())
			symbol = meant->second;
		else
			continue;
		if (isScene)
			break;
	}
	return symbol;
}

// What every recipe knows.
void Recipes::begin(Run &run, Size size) const
{
	// These go in before any line runs, so a let or a named value of the same name hides them.
	const Name &name = run.name;
	run.set("w", size.width);
	run.set("h", size.height);
	run.set("n", name.numbers.empty() ? 1.0 : double(name.numbers.back()));
	run.set("seed", double(name.seed % 9973));
	run.set("element", double(name.element));
	run.set("symbol", symbolFor(name));
	std::string title = name.words.size() > 1 ? name.words[1] : name.full; // what a word picture says
	std::transform(title.begin(), title.end(), title.begin(),
				   [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
	run.set("title", title);
	if (auto gold = palette_.find("gold"); gold != palette_.end())
		run.set("c", gold->second); // the colour that parts are drawn in unless they are given another
}

// --- figures

std::string Recipes::whoIn(std::string_view name)
{
	if (size_t slash = name.rfind('/'); slash != name.npos)
		name.remove_prefix(slash + 1);
	if (size_t dot = name.rfind('.'); dot != name.npos && dot > 0)
		name = name.substr(0, dot);
	if (name.starts_with("action_"))
		return std::string(name.substr(7));
	// Each is tried once and in this order, so several can go: icon_head_queen becomes queen, but
	// head_icon_queen becomes icon_queen.
	for (std::string_view before : {"item_shard_", "Avatar_", "bust_", "icon_", "full_", "head_", "square_", "battle_"})
		if (name.starts_with(before))
			name.remove_prefix(before.size());
	return std::string(name);
}

std::shared_ptr<const Figure> Recipes::figureFile(const std::string &name) const
{
	// figure calls this with the lock held, and so does reading a figure that is like another.
	// figuresShared_ must therefore be a mutex that one thread can lock repeatedly.
	std::lock_guard lock(figuresShared_);
	if (auto known = figureFiles_.find(name); known != figureFiles_.end())
		return known->second;
	// Stored before reading, so a circle of figures that are like one another finds null and ends.
	// It also remembers names without a file.
	figureFiles_[name] = nullptr; // also for one that is like itself
	if (!FileUtils::isSafeName(name))
		return nullptr;
	for (const char *folder : {"spine/", "spineEffect/", "testSpine/"}) {
		// A file that files() finds for the path is taken instead of the packaged one.
		std::string path = folder + name + ".skel", newer = hasFiles() ? files().fullPath(path) : "";
		std::ifstream file(newer.empty() ? FileUtils::defaultPackagedPath() + path : newer);
		if (!file)
			continue;
		std::stringstream text;
		text << file.rdbuf();
		return figureFiles_[name] =
				   Figure::read(name, text.str(), [this](const std::string &other) { return figureFile(other); });
	}
	return nullptr;
}

// Tries the figure's own files first and then the one that its cast chooses. The answer is kept
// for who, even when it is null.
std::shared_ptr<const Figure> Recipes::figure(const std::string &who) const
{
	std::lock_guard lock(figuresShared_);
	auto [known, isNew] = figures_.try_emplace(who);
	if (!isNew)
		return known->second;
	for (auto &file : {"action_" + who, who})
		if (auto own = figureFile(file))
			return known->second = own;
	Name name(who);
	// cast runs here for its variable "plan", which names the figure file to use. The canvas of
	// one pixel is there because a Run needs one.
	Canvas canvas(1, 1);
	Run run(*this, name, canvas);
	begin(run, {200, 300});
	run.cast(nullptr);
	return known->second = figureFile(run.value(Run::variable("plan")).text);
}

// Draws the parts as they lie on the board, without any bones, and cuts each one out. There is one
// result for each part in the same order, so callers can index them by the number of a picture;
// without a figure they are all empty.
std::vector<Recipes::Part> Recipes::drawParts(const std::string &who, const std::vector<std::string> &parts,
											  double pixelsPerUnit) const
{
	auto figure = this->figure(who);
	if (!figure)
		return std::vector<Part>(parts.size());
	constexpr double beyond = 170; // what weapons and wings need beside the body
	Rect board{figure->box.x - beyond, figure->box.y - beyond, figure->box.width + 2 * beyond, figure->box.height + 2 * beyond};
	Canvas canvas(int(board.width * pixelsPerUnit), int(board.height * pixelsPerUnit), pixelsPerUnit);
	canvas.transform = canvas.transform * Affine{1, 0, 0, 1, -board.x, -board.y};
	Name name(who);
	Run run(*this, name, canvas);
	begin(run, {200, 300});
	run.cast(figure.get());
	std::vector<Part> made;
	for (auto &part : parts) {
		run.runPart(part.c_str());
		PixelRect where;
		Part &one = made.emplace_back();
		one.pixels = canvas.cutOut(where);
		// From pixels back to the board: 60 pixels from the left, at 2 pixels a unit on a board
		// that starts at -130, is -100.
		one.place = {board.x + where.left / pixelsPerUnit, board.y + where.top / pixelsPerUnit, one.pixels.width / pixelsPerUnit,
					 one.pixels.height / pixelsPerUnit};
	}
	return made;
}

// The bounds of the figure's pictures at rest, moved by its bones. The lock is not held while
// drawing, so two threads may both work them out, and the later one overwrites the entry.
Rect Recipes::standing(const std::string &who) const
{
	{
		std::lock_guard lock(figuresShared_);
		if (auto known = standing_.find(who); known != standing_.end())
			return known->second;
	}
	auto figure = this->figure(who);
	if (!figure)
		return {};
	// One pixel covers 5 units here, which is as exact as the bounds can be.
	constexpr double coarse = 0.2;
	auto parts = drawParts(who, figure->pictures, coarse);
	std::vector<Affine> bones;
	figure->place(figure->atRest(), bones);
	Point least{1e9, 1e9}, most{-1e9, -1e9};
	for (auto &slot : figure->slots) {
		if (slot.picture < 0 || slot.name == "shadow" || parts[size_t(slot.picture)].pixels.rgba.empty())
			continue;
		const Rect &place = parts[size_t(slot.picture)].place;
		// corner % 2 picks the left or right edge and corner / 2 the upper or lower one.
		for (int corner = 0; corner < 4; corner++) {
			Point at =
				figure->bend(slot, bones, {place.x + (corner % 2 ? place.width : 0), place.y + (corner / 2 ? place.height : 0)});
			least = {std::min(least.x, at.x), std::min(least.y, at.y)};
			most = {std::max(most.x, at.x), std::max(most.y, at.y)};
		}
	}
	// If no slot had anything to show, least is still above most, and the box from the figure's
	// file serves instead.
	Rect all = least.x < most.x ? Rect{least.x, least.y, most.x - least.x, most.y - least.y} : figure->box;
	std::lock_guard lock(figuresShared_);
	return standing_[who] = all;
}

// 3 pixels a point become 1.5 for a recipe marked half, and finest limits the result. A name
// without a recipe keeps what was asked for.
double Recipes::scaleOf(std::string_view name, double pixelsPerPoint) const
{
	const Recipe *recipe = find(Name(name));
	return recipe ? std::min(recipe->half ? pixelsPerPoint / 2 : pixelsPerPoint, recipe->finest) : pixelsPerPoint;
}

bool Recipes::draw(std::string_view text, double pixelsPerPoint, Picture &into) const
{
	Name name(text);
	const Recipe *recipe = find(name);
	if (!recipe)
		return false;
	Size size = sizeFor(*recipe, name);
	pixelsPerPoint = scaleOf(text, pixelsPerPoint);
	into.scale = pixelsPerPoint;
	Canvas canvas(int(std::lround(size.width * pixelsPerPoint)), int(std::lround(size.height * pixelsPerPoint)), pixelsPerPoint);
	bool stretches = recipe->middle[0] >= 0; // such a recipe is drawn for any size; the others are scaled
	// A recipe of 100 by 100 asked for as 300 by 80 is drawn in its own measures and stretched by
	// 3 and 0.8. One with a middle gets the asked size as w and h and lays itself out, so its
	// edges keep their size.
	if (!stretches)
		canvas.transform =
			canvas.transform * Affine{size.width / recipe->size.width, 0, 0, size.height / recipe->size.height, 0, 0};
	Run run(*this, name, canvas);
	begin(run, stretches ? size : recipe->size);
	run.run(recipe->lines);
	into.pixels = canvas.take();
	into.size = size;
	into.middle = middleOf(*recipe, size);
	return true;
}

// 180 by 66 with the edges 34 28 34 30 leaves a middle at 34, 28 of 112 by 8. It is at least 1 by
// 1, even if the edges are larger than the picture.
Rect Recipes::middleOf(const Recipe &recipe, Size size)
{
	auto *m = recipe.middle;
	if (m[0] < 0)
		return {};
	return {m[0], m[1], std::max(1.0, size.width - m[0] - m[2]), std::max(1.0, size.height - m[1] - m[3])};
}

// Gives what draw tells about a picture, but without pixels and without drawing. Both have to work
// out size, scale and middle alike, or a picture would change its measures once it is drawn.
Recipes::Picture Recipes::outline(std::string_view text, double pixelsPerPoint) const
{
	Name name(text);
	const Recipe *recipe = find(name);
	if (!recipe)
		return {};
	Size size = sizeFor(*recipe, name);
	double scale = std::min(recipe->half ? pixelsPerPoint / 2 : pixelsPerPoint, recipe->finest);
	return {.pixels = {}, .scale = scale, .size = size, .middle = middleOf(*recipe, size)};
}

} // namespace engine
