#pragma once

#include "engine/base/Owner.h"
#include "engine/text/FontModelMgr.h"
#include "engine/text/GlyphCache.h"

#include <array>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;
struct UBreakIterator;

namespace engine {

class NumberFont;
struct TextStyle;

// One font file, opened; serves every size.
class Face {
public:
	Face(FT_LibraryRec_ *library, const std::string &path, int index);
	~Face();
	Face(const Face &) = delete;
	Face &operator=(const Face &) = delete;
	bool has(char32_t character) const { return glyph(character) != 0; }
	uint32_t glyph(char32_t character) const;

	hb_font_t *shaper = nullptr; // in font units
	FT_FaceRec_ *drawer = nullptr;
	double unitsPerEm = 1000;
	int id = 0; // small and unique, for keys
};

struct FontFamily {
	std::string name;
	std::array<std::string, 4> files; // regular, bold, italic, bold italic
	std::string others;
	bool fixed = false, bold = false;
	double lineHeight = 1.3, baseLine = 0.28; // in parts of the size; the base line counts from the line's bottom
};

// Without the usual font nothing can be read.
struct MissingFont : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// All fonts of the program, found by the table res/fonts/fonts.json. Made by the first text that needs
// them; ends with the director.
class Fonts : public Owner {
public:
	Fonts();
	~Fonts();

	const FontFamily &family(std::string_view fontName); // never fails: an unknown name is the body font
	bool isBold(std::string_view fontName) const;
	// A font of drawn digits (.fnt) or a picture of characters has a look of its own, size and colours included.
	static bool isDrawn(std::string_view fontName) { return fontName.ends_with(".fnt") || fontName.ends_with(".png"); }
	void applyDrawn(std::string_view fontName, TextStyle &style) const;
	// The font of all labels that name none; "": the body font again.
	void setDefaultFont(std::string fontName);
	// The file that shows a character: the family's own, else by script, else any that has it.
	Face &face(const FontFamily &family, bool bold, bool italic, char32_t character, Face *neighbour);

	// Decides the shapes of ideographs and the direction of texts that have none: "ar", "zh-CN"...
	void setLanguage(std::string language);
	const std::string &language() const { return language_; }
	bool isRightToLeft() const { return language_ == "ar" || language_ == "fa"; }

	void setBaseLineRatio(std::string_view fontName, double ratio);
	double baseLineRatio(std::string_view fontName);

	FontModelMgr models;
	GlyphCache glyphs;
	FT_LibraryRec_ *library() const { return library_; }

	// Positions before which a line may begin; text in UTF-16.
	std::vector<int> lineBreaks(std::u16string_view text);

	NumberFont &numbers(const TextStyle &style); // made for the first number in it

private:
	std::string pathOf(const std::string &file) const; // "": it isn't installed
	Face *open(const std::string &file, int index = 0);

	struct Table;
	std::unique_ptr<Table> table_;
	FT_LibraryRec_ *library_ = nullptr;
	UBreakIterator *breaks_ = nullptr;
	std::map<std::string, FontFamily, std::less<>> families_; // by font name
	std::map<std::pair<std::string, int>, std::unique_ptr<Face>> faces_;
	std::map<std::string, double, std::less<>> baseLines_;
	std::string language_ = "en", default_;
	std::array<std::map<std::string, std::unique_ptr<NumberFont>, std::less<>>, 4>
		numbers_; // like a family's files; by font name
};

Fonts &fonts();

} // namespace engine
