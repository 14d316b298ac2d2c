/*
 * Chooses and opens font files by a JSON table. A font name goes through family, which gives a set
 * of files; face then picks the file for one character, and open loads each file once and keeps
 * it. families_ and numbers_ are caches, so the setters drop whatever their change makes stale.
 * fonts() makes the shared instance on first use and ties its end to the director's scheduler.
 */
#include "engine/text/Fonts.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"
#include "engine/text/NumberFont.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/uscript.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine {

// --- one file

Face::Face(FT_LibraryRec_ *library, const std::string &path, int index)
{
	hb_blob_t *blob = hb_blob_create_from_file(path.c_str()); // mapped, not read
	unsigned length = 0;
	const char *data = hb_blob_get_data(blob, &length);
	// An empty file skips FreeType and leaves drawer null, which GlyphCache::rasterize checks for.
	// The shaper exists even then, but finds no glyphs.
	if (length > 0 &&
		FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte *>(data), FT_Long(length), index, &drawer) != 0) {
		drawer = nullptr;
		reportOnce("font " + path, "broken font: " + path);
	}
	hb_face_t *face = hb_face_create(blob, unsigned(index)); // an empty one for an empty file
	shaper = hb_font_create(face);
	unitsPerEm = std::max(1u, hb_face_get_upem(face));
	hb_face_destroy(face); // the font keeps it, and it keeps the data
	hb_blob_destroy(blob);
}

Face::~Face()
{
	// The drawer goes first, since it reads the memory that the shaper keeps alive.
	if (drawer)
		FT_Done_Face(drawer);
	hb_font_destroy(shaper);
}

uint32_t Face::glyph(char32_t character) const
{
	hb_codepoint_t found = 0;
	// Glyph 0 is a font's sign for a missing character, so it also serves as "not found", and
	// has() relies on that.
	return hb_font_get_nominal_glyph(shaper, character, &found) ? found : 0;
}

// --- all of them

struct Fonts::Table {
	Value value;
	// Only the symbol fonts found at the start, in the order in which face() tries them.
	std::vector<std::string> symbols;
};

namespace {

Fonts *current = nullptr;

// Changes ASCII letters only, so the bytes of other UTF-8 characters stay whole.
std::string lowerCase(std::string_view text)
{
	std::string lower(text);
	for (char &c : lower)
		if (c >= 'A' && c <= 'Z')
			c += 'a' - 'A';
	return lower;
}

// Chinese, Japanese and Korean scripts share the name "Han", together with their punctuation and
// full-width forms, which Unicode mostly counts to no single script. Others get Unicode's short
// name, such as "Arab".
std::string scriptOf(char32_t character)
{
	UErrorCode error = U_ZERO_ERROR;
	UScriptCode script = uscript_getScript(UChar32(character), &error);
	if (script == USCRIPT_HAN || script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA || script == USCRIPT_HANGUL ||
		script == USCRIPT_BOPOMOFO || (character >= 0x3000 && character <= 0x303f) ||
		(character >= 0xff00 && character <= 0xffef))
		return "Han";
	return uscript_getShortName(script);
}

// Where other systems than Debian keep their fonts, by file name: looked up once, when the table's folders lack one.
const std::map<std::string, std::string> &filesElsewhere()
{
	static const auto all = [] {
		std::map<std::string, std::string> found;
		const char *home = std::getenv("HOME");
		for (const std::string &folder : {std::string("/usr/share/fonts"), std::string("/usr/local/share/fonts"),
										  (home ? home : "") + std::string("/.local/share/fonts")}) {
			std::error_code error;
			constexpr auto options = std::filesystem::directory_options::skip_permission_denied;
			// An error ends the walk of this folder without throwing. emplace keeps the first file
			// of a name, so earlier folders win.
			for (std::filesystem::recursive_directory_iterator entry(folder, options, error), end; !error && entry != end;
				 entry.increment(error))
				found.emplace(entry->path().filename().string(), entry->path().string());
		}
		return found;
	}();
	return all;
}

} // namespace

Fonts &fonts()
{
	if (!current) {
		auto made = std::make_shared<Fonts>();
		current = made.get();
		// The captured pointer keeps the instance alive after this function returns. Once current
		// is cleared, the next call of fonts() would make a new instance.
		director().scheduler().onDestroyed(*made, [made]() mutable {
			current = nullptr;
			made.reset();
		});
	}
	return *current;
}

Fonts::Fonts() : table_(std::make_unique<Table>())
{
	std::ifstream file(FileUtils::defaultPackagedPath() + "fonts/fonts.json");
	std::stringstream text;
	text << file.rdbuf();
	auto decoded = Json::decode(text.str());
	if (!decoded)
		reportTrouble("fonts/fonts.json: " + decoded.error);
	table_->value = decoded.value;
	// Checked before FreeType is opened: the destructor doesn't run when a constructor throws, so
	// the library would never be closed.
	if (std::string usual = table_->value["families"]["body"]["files"].at(1).toText(); pathOf(usual).empty())
		throw MissingFont("The font " + usual + " is missing. Debian has it in the package fonts-noto-core.");
	FT_Init_FreeType(&library_);
	for (const Value &name : table_->value["symbols"].items())
		if (!pathOf(name.toText()).empty())
			table_->symbols.push_back(name.toText());
		else
			reportTrouble("font " + name.toText() + " isn't installed: some signs are empty squares");
	UErrorCode error = U_ZERO_ERROR;
	// Opened once, as lineBreaks only gives it new text each time.
	breaks_ = ubrk_open(UBRK_LINE, "en", nullptr, 0, &error);
}

Fonts::~Fonts()
{
	endLife();
	if (breaks_)
		ubrk_close(breaks_);
	// The stroker, the number fonts and the faces all depend on the library, so they must go
	// before it. Left to the members' own destructors, they would go after it.
	glyphs.clear();
	numbers_ = {};
	faces_.clear();
	FT_Done_FreeType(library_);
}

const FontFamily &Fonts::family(std::string_view fontName)
{
	// Put in before the look-up, so families_ is keyed by real names and stays right when the
	// default font changes.
	if (fontName.empty())
		fontName = default_;
	if (auto known = families_.find(fontName); known != families_.end())
		return known->second;
	std::string lower = lowerCase(fontName), chosen = "body";
	// The first rule whose text occurs anywhere in the lowered name wins, so the table's order
	// matters and its texts must be in lower case.
	for (const Value &rule : table_->value["names"].items())
		if (lower.find(rule.at(1).text()) != lower.npos) {
			chosen = rule.at(2).toText();
			break;
		}
	const Value &row = table_->value["families"][chosen];
	FontFamily made;
	made.name = chosen;
	// A family with fewer than four files repeats its last one: with two, the places 0 to 3 take
	// files 1, 2, 2, 2, counted from 1 as lists are.
	for (size_t i = 0; i < made.files.size(); i++)
		made.files[i] = row["files"].at(int64_t(std::min(i, row["files"].size() - 1)) + 1).toText();
	made.others = row["others"].toText("sans");
	made.bold = row["bold"].toBool();
	made.fixed = row["fixed"].toBool();
	if (made.fixed)
		made.lineHeight = 1.2;
	// A ratio set for this name goes before the table's. setBaseLineRatio erases the family so
	// that this line runs again.
	made.baseLine = baseLines_.contains(fontName) ? baseLineRatio(fontName) : row["baseLine"].toReal(made.baseLine);
	return families_.emplace(fontName, std::move(made)).first->second;
}

bool Fonts::isBold(std::string_view fontName) const
{
	std::string lower = lowerCase(fontName);
	for (const Value &word : table_->value["boldNames"].items())
		if (lower.find(word.text()) != lower.npos)
			return true;
	return false;
}

void Fonts::applyDrawn(std::string_view fontName, TextStyle &style) const
{
	// The case counts here, unlike in family. The first rule that fits sets the look; without one
	// the style stays untouched.
	for (const Value &rule : table_->value["drawn"].items())
		if (fontName.find(rule.at(1).text()) != fontName.npos) {
			const Value &look = rule.at(2);
			auto color = [&](const char *name) { return readColor(look[name].text()).value_or(Color()); };
			style.size = look["size"].toReal(30);
			style.gradient = {{color("top"), color("bottom")}};
			style.outline = {color("outline"), look["width"].toReal()};
			return;
		}
}

NumberFont &Fonts::numbers(const TextStyle &style)
{
	auto &all = numbers_[size_t(style.bold ? 1 : 0) + (style.italic ? 2 : 0)];
	auto known = all.find(style.font);
	if (known == all.end()) {
		const FontFamily &own = family(style.font);
		// '0' is ASCII, so face() stops at the family's own file and no fallback is searched.
		Face &drawn = face(own, style.bold || own.bold || isBold(style.font), style.italic, '0', nullptr);
		known = all.emplace(style.font, std::make_unique<NumberFont>(drawn, own)).first;
	}
	return *known->second;
}

void Fonts::setDefaultFont(std::string fontName)
{
	// Styles without a font name are kept under "", so their number fonts would go on showing the
	// old default.
	numbers_ = {};
	default_ = std::move(fontName);
}

std::string Fonts::pathOf(const std::string &file) const
{
	for (const Value &folder : table_->value["folders"].items())
		if (std::string path = folder.toText() + file; std::ifstream(path).good())
			return path;
	auto elsewhere = filesElsewhere().find(file);
	return elsewhere == filesElsewhere().end() ? std::string() : elsewhere->second;
}

Face *Fonts::open(const std::string &file, int index)
{
	// Kept under the name that was asked for, even when another file stands in, so a missing font
	// is searched for only once.
	auto &face = faces_[{file, index}];
	if (!face) {
		std::string path = pathOf(file);
		if (path.empty()) {
			reportOnce("font " + file, "missing font file " + file);
			path = pathOf(table_->value["families"]["body"]["files"].at(2).toText()); // its bold letters, rather than none
			if (path.empty())
				path = pathOf(table_->value["families"]["body"]["files"].at(1).toText());
			// The index belonged to the missing file and may not exist in the one that replaces
			// it.
			index = 0;
		}
		face = std::make_unique<Face>(library_, path, index);
		// The new entry is already counted, so ids begin at 1. Faces are removed only in the
		// destructor, which keeps the ids unique for the glyph cache's keys.
		face->id = int(faces_.size());
	}
	return face.get();
}

// Goes from the most fitting font to the least: the neighbour for joining characters, the family's
// own file, the script's font, the neighbour again, the symbol fonts and a last Han font. If none
// has the character, the own file is returned and shows its sign for a missing one.
Face &Fonts::face(const FontFamily &family, bool bold, bool italic, char32_t character, Face *neighbour)
{
	// marks, joiners and blanks stay with the letter before them
	if (neighbour &&
		(character == ' ' || character == 0x200d || character == 0x200c || (character >= 0x300 && character < 0x370)) &&
		neighbour->has(character))
		return *neighbour;
	Face *own = open(family.files[size_t(bold ? 1 : 0) + (italic ? 2 : 0)]);
	// ASCII stays in the own file even when it lacks the character.
	if (own->has(character) || character < 0x80)
		return *own;
	std::string script = scriptOf(character);
	const Value &row = table_->value["scripts"][family.others][script];
	// Where the family's kind has no row for this script, "sans" steps in.
	const Value &file = row ? row : table_->value["scripts"]["sans"][script];
	if (file) {
		// A Han file is a collection of several fonts, and the language decides which; one that
		// isn't listed takes 2.
		int index = script == "Han" ? table_->value["collections"][language_].toInt(2) : 0;
		if (Face *face = open(file.at(bold || family.bold ? 2 : 1).toText(), index); face->has(character))
			return *face;
	}
	if (neighbour && neighbour->has(character))
		return *neighbour;
	for (auto &symbols : table_->symbols)
		if (Face *face = open(symbols); face->has(character))
			return *face;
	const Value &last = table_->value["scripts"]["sans"]["Han"];
	if (Face *face = open(last.at(bold ? 2 : 1).toText(), 2); face->has(character))
		return *face;
	return *own;
}

void Fonts::setLanguage(std::string language)
{
	language_ = std::move(language);
	// Opened faces may stay, as their key holds the index and another language's face gets an
	// entry of its own.
	numbers_ = {};
}

void Fonts::setBaseLineRatio(std::string_view fontName, double ratio)
{
	baseLines_[std::string(fontName)] = ratio;
	// Number fonts are made from a family, so they go before it is erased. References that
	// family() gave out for this name end here too.
	numbers_ = {};
	families_.erase(std::string(fontName));
}

double Fonts::baseLineRatio(std::string_view fontName)
{
	auto set = baseLines_.find(fontName);
	return set != baseLines_.end() ? set->second : FontFamily().baseLine;
}

std::vector<int> Fonts::lineBreaks(std::u16string_view text)
{
	std::vector<int> found;
	UErrorCode error = U_ZERO_ERROR;
	ubrk_setText(breaks_, text.data(), int(text.size()), &error);
	if (U_FAILURE(error))
		return found;
	// The start isn't among the results, but the end is: "a b" gives 2 and 3. Empty text gives
	// nothing.
	for (int at = ubrk_next(breaks_); at != UBRK_DONE; at = ubrk_next(breaks_))
		found.push_back(at);
	return found;
}

} // namespace engine
