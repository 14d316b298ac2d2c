/*
 * Turns UTF-8 or styled text into placed glyphs, bars and boxes. Shaper cuts the characters into
 * paragraphs and shapes them once, at the style's own size, into clusters kept in text order;
 * lines are then filled from those clusters as often as needed, so that shrinking and balancing
 * try many widths without shaping again. compose() runs the steps in order: shape, fill or shrink,
 * balance, measure, then place line by line from the top, with y growing upwards. Shaper and
 * LinePlacer work in unscaled units and the layout's scale is multiplied in on placing. Carets
 * come from the same lines.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"
#include "engine/text/NumberFont.h"

#include <fribidi.h>
#include <hb.h>

namespace engine {

// Decodes by the lead byte and goes on after a bad sequence at the byte that broke it, so that one
// is read again as a possible start: e2 82 41 gives U+FFFD and then "A".
std::u32string toCharacters(std::string_view utf8)
{
	std::u32string characters;
	characters.reserve(utf8.size());
	for (size_t i = 0; i < utf8.size();) {
		auto byte = static_cast<unsigned char>(utf8[i]);
		// The number of bytes that must follow, or -1 for a byte that can't lead. 0xc0 and 0xc1
		// are left out because they could but begin overlong forms; from 0xf5 on the value would
		// pass 0x10ffff.
		int more = byte < 0x80                   ? 0
				   : byte >= 0xc2 && byte < 0xe0 ? 1
				   : (byte & 0xf0) == 0xe0       ? 2
				   : byte >= 0xf0 && byte < 0xf5 ? 3
												 : -1;
		// The mask keeps the lead byte's payload: 0x1f, 0x0f or 0x07 for one, two or three bytes
		// more. For e2 82 ac: 2, then 0x82, then 0x20ac.
		char32_t c = more <= 0 ? byte : byte & (0x3f >> more);
		size_t next = i + 1;
		for (int k = 0; k < more; k++, next++) {
			if (next >= utf8.size() || (static_cast<unsigned char>(utf8[next]) & 0xc0) != 0x80) {
				more = -1;
				break;
			}
			c = c << 6 | (static_cast<unsigned char>(utf8[next]) & 0x3f);
		}
		// Two-byte forms need no test here, as the lead byte already ruled out their overlong
		// ones.
		bool overlong = (more == 2 && c < 0x800) || (more == 3 && c < 0x10000);
		characters += more < 0 || overlong || (c >= 0xd800 && c < 0xe000) || c > 0x10ffff ? char32_t(0xfffd) : c;
		i = next;
	}
	return characters;
}

// The lead byte takes the highest bits and the bytes after it six each: U+20AC becomes e2 82 ac.
// Values aren't checked; those that toCharacters() yields are in range and free of surrogates.
std::string toUtf8(std::u32string_view characters)
{
	std::string text;
	for (char32_t c : characters) {
		if (c < 0x80) {
			text += char(c);
		} else if (c < 0x800) {
			text += {char(0xc0 | c >> 6), char(0x80 | (c & 0x3f))};
		} else if (c < 0x10000) {
			text += {char(0xe0 | c >> 12), char(0x80 | (c >> 6 & 0x3f)), char(0x80 | (c & 0x3f))};
		} else {
			text += {char(0xf0 | c >> 18), char(0x80 | (c >> 12 & 0x3f)), char(0x80 | (c >> 6 & 0x3f)), char(0x80 | (c & 0x3f))};
		}
	}
	return text;
}

namespace {

// Blanks may hang over a line's end: next() doesn't break at one, fill() cuts them off there, and
// balance() takes them for the gap between words. The no-break space 0xa0 is not among them, so it
// counts as a letter.
bool isBlank(char32_t c)
{
	return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200a);
}
bool isWide(char32_t c)
{
	return (c >= 0x1100 && c < 0x1200) || (c >= 0x2e80 && c < 0xd7b0) || (c >= 0xf900 && c < 0xfb00) ||
		   (c >= 0xff00 && c < 0xff61) || c >= 0x20000;
}
bool isHangul(char32_t c)
{
	return c >= 0xac00 && c < 0xd7a4;
}
// Follows an emoji; ours have no colours.
bool isSkinTone(char32_t c)
{
	return c >= 0x1f3fb && c <= 0x1f3ff;
}
// shape() gives these neither glyph nor width, and item() lets them go with the font of what
// stands before them. The tab is left out because it counts as a blank.
bool isInvisible(char32_t c)
{
	return c == 0x61c || (c >= 0x200b && c <= 0x200f) || (c >= 0x202a && c <= 0x202e) || (c >= 0x2060 && c <= 0x2069) ||
		   (c >= 0xfe00 && c <= 0xfe0f) || c == 0xfeff || isSkinTone(c) || (c < 0x20 && c != '\t');
}

// What stays together: the glyphs of one or more characters.
struct Cluster {
	// An index into the whole text, not into the paragraph. Where several characters share the
	// cluster it is the first, and the next cluster's character tells where they end.
	size_t character;
	// At the style's full size, with the letter spacing behind it included.
	double advance;
	// A range in Shaper's glyphs. It stays valid when clusters are reversed, since the glyphs
	// themselves don't move.
	uint32_t firstGlyph, glyphs;
	uint32_t style;
	int element;
	uint8_t level; // odd: right to left
	bool breakBefore, blank;
};

struct ShapedGlyph {
	Face *face;
	uint32_t glyph;
	float x, y; // from the cluster's start
};

struct LineMetrics {
	double above = 0, below = 0; // of the base line
	double height() const { return above + below; }
};

struct Line {
	size_t first, last; // clusters; blanks at the end left out
	double width = 0;
	LineMetrics metrics;
	// Set when a word had to be cut or sticks out; shrink() and balance() refuse such lines.
	bool brokeWord = false;
};

// Turns characters into glyphs once; lines are then filled at any size.
class Shaper {
public:
	Shaper(const StyledText &text, const TextDefinition &definition) : text_(text), definition_(definition)
	{
		// Extra line height is shared equally above and below. Size 20 with a family line height
		// of 1.2 is 24 high; with a base line of 0.25 and a wanted height of 30, below is 5 + 3 =
		// 8 and above is 22.
		for (auto &style : text.styles) {
			auto &family = fonts().family(style.font);
			families_.push_back(&family);
			double natural = style.size * family.lineHeight, height = style.lineHeight > 0 ? style.lineHeight : natural;
			double below = style.size * family.baseLine + (height - natural) / 2;
			metrics_.push_back({height - below, below});
		}
		size_t start = 0;
		auto &all = text.characters;
		// Runs one past the end so that the last paragraph is closed too; a text ending in a line
		// feed thereby gets an empty last line. The test i > start keeps an empty paragraph from
		// looking at the one before it.
		for (size_t i = 0; i <= all.size(); i++)
			if (i == all.size() || all[i] == '\n') {
				paragraph(start, i > start && all[i - 1] == '\r' ? i - 1 : i);
				start = i + 1;
			}
	}

	// Fills every paragraph anew and changes nothing in the shaper, so it can be called with one
	// width after another. A maxWidth of 0 or less means no wrapping. With "words" a word too wide
	// for the line sticks out whole instead of being cut.
	std::vector<Line> fill(double maxWidth, bool words) const
	{
		std::vector<Line> lines;
		size_t from = 0;
		for (auto [end, style] : paragraphs_) {
			size_t first = from;
			// The body runs at least once, so an empty paragraph still makes a line.
			do {
				Line line = next(first, end, maxWidth, words);
				// Taken before the blanks are cut off, so the next line begins behind them.
				first = line.last;
				while (line.last > line.first && clusters_[line.last - 1].blank)
					line.last--;
				for (size_t i = line.first; i < line.last; i++)
					line.width += clusters_[i].advance;
				// The spacing behind the last letter isn't part of the line's width.
				if (line.last > line.first)
					line.width -= definition_.letterSpacing;
				measure(line, style);
				lines.push_back(line);
			} while (first < end);
			from = end;
		}
		return lines;
	}

	const std::vector<Cluster> &clusters() const { return clusters_; }
	const std::vector<ShapedGlyph> &glyphs() const { return glyphs_; }
	const FontFamily &family(size_t style) const { return *families_[style]; }

private:
	size_t styleAt(size_t character) const
	{
		for (auto &run : text_.runs)
			if (character < run.end)
				return run.style;
		return text_.runs.empty() ? 0 : text_.runs.back().style;
	}

	// Appends one paragraph's clusters. levels() must come first, as the clusters take their
	// direction from it, and breaks() last, as it marks finished clusters. The runs must be in
	// order and reach at least to the paragraph's end, for the search below moves on until one
	// covers the character.
	void paragraph(size_t from, size_t to)
	{
		size_t length = to - from;
		levels(from, length);
		size_t firstCluster = clusters_.size(), at = from;
		auto run = std::find_if(text_.runs.begin(), text_.runs.end(), [&](auto &r) { return r.end > from; });
		while (at < to) {
			while (run->end <= at)
				++run;
			if (run->element >= 0) {
				auto &element = text_.elements[size_t(run->element)];
				clusters_.push_back({at, element.width + definition_.letterSpacing, 0, 0, uint32_t(run->style), run->element,
									 levels_[at - from], false, false});
				at++;
				continue;
			}
			item(at, std::min(run->end, to), from, to, *run);
		}
		breaks(from, length, firstCluster);
		// The style of the first character, or of the line feed if the paragraph is empty, gives
		// an empty line its height.
		paragraphs_.push_back({clusters_.size(), styleAt(from)});
	}

	// One direction each character; most texts have but one. Figures alone run from left to right everywhere: "+5%".
	void levels(size_t from, size_t length)
	{
		// Holds this paragraph alone, indexed from its first character. Level 0 is left to right
		// and stays so if no character below can turn the direction or if FriBidi fails.
		levels_.assign(length, 0);
		bool turned = false;
		for (size_t i = 0; i < length && !turned; i++) {
			char32_t c = text_.characters[from + i];
			turned = (c >= 0x590 && c < 0x900) || (c >= 0x200e && c <= 0x202e) || (c >= 0x2066 && c <= 0x2069) ||
					 (c >= 0xfb1d && c < 0xff00);
		}
		if (!turned || length == 0)
			return;
		std::vector<FriBidiChar> characters(text_.characters.begin() + long(from),
											text_.characters.begin() + long(from + length));
		std::vector<FriBidiCharType> types(length);
		std::vector<FriBidiBracketType> brackets(length);
		std::vector<FriBidiLevel> found(length);
		auto count = FriBidiStrIndex(length);
		fribidi_get_bidi_types(characters.data(), count, types.data());
		fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
		// A sentence runs as its language does, also when it begins with a foreign name. What has no letter of the language runs
		// as its own first letter does.
		bool isRightToLeft = fonts().isRightToLeft();
		bool isOfLanguage = std::any_of(types.begin(), types.end(), [&](FriBidiCharType type) {
			return FRIBIDI_IS_LETTER(type) && bool(FRIBIDI_IS_RTL(type)) == isRightToLeft;
		});
		// The weak form takes the direction of the first strong letter and falls back to left to
		// right where there is none.
		FriBidiParType base = !isOfLanguage ? FRIBIDI_PAR_WLTR : isRightToLeft ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
		if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &base, found.data()) > 0)
			for (size_t i = 0; i < length; i++)
				levels_[i] = uint8_t(std::max<int>(0, found[i]));
	}

	// The longest stretch of one font and direction from "at" on.
	void item(size_t &at, size_t end, size_t from, size_t to, const StyledText::Run &run)
	{
		auto &style = text_.styles[run.style];
		auto &family = *families_[run.style];
		bool bold = style.bold || family.bold || fonts().isBold(style.font);
		auto &all = text_.characters;
		Face *face = nullptr;
		// The first character always passes the loop, even an invisible one, which is looked up as
		// a blank. So a face is set and "at" moves on by at least one.
		size_t stop = at;
		uint8_t level = levels_[at - from];
		for (; stop < end && levels_[stop - from] == level; stop++) {
			if (isSkinTone(all[stop]) && stop > at) // shaped alone it is a cluster of its own, which can be left out
				break;
			if (isInvisible(all[stop]) && face)
				continue;
			Face *fitting = &fonts().face(family, bold, style.italic, isInvisible(all[stop]) ? ' ' : all[stop], face);
			if (face && fitting != face)
				break;
			face = fitting;
		}
		if (family.fixed)
			fixed(at, stop, *face, run, level);
		else
			shape(at, stop, from, to, *face, run, level);
		at = stop;
	}

	// Ignores the font's own advances: at size 20 a wide character takes 20 and another one 10, so
	// columns line up. Each character is its own cluster, without ligatures.
	void fixed(size_t at, size_t stop, Face &face, const StyledText::Run &run, uint8_t level)
	{
		double size = text_.styles[run.style].size;
		for (; at < stop; at++) {
			char32_t c = text_.characters[at];
			double advance = isInvisible(c) ? 0 : isWide(c) ? size : size / 2;
			clusters_.push_back({at, advance + definition_.letterSpacing, uint32_t(glyphs_.size()), 1, uint32_t(run.style), -1,
								 level, false, isBlank(c)});
			glyphs_.push_back({&face, face.glyph(c), 0, 0});
		}
	}

	void shape(size_t at, size_t stop, size_t from, size_t to, Face &face, const StyledText::Run &run, uint8_t level)
	{
		auto &all = text_.characters;
		hb_buffer_clear_contents(buffer_.get());
		// The whole paragraph goes in as context while just the stretch from at to stop is shaped,
		// so letters at a seam between runs can still take their joined forms. HarfBuzz counts
		// clusters from the start of that context, which is why "from" is added back below.
		hb_buffer_add_utf32(buffer_.get(), reinterpret_cast<const uint32_t *>(all.data() + from), int(to - from),
							unsigned(at - from), int(stop - at));
		hb_buffer_set_direction(buffer_.get(), level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
		// Fills in what is still unset, above all the script; the direction set before is kept.
		// The language is set afterwards and replaces the guessed one.
		hb_buffer_guess_segment_properties(buffer_.get());
		hb_buffer_set_language(buffer_.get(), hb_language_from_string(fonts().language().c_str(), -1));
		hb_shape(face.shaper, buffer_.get(), nullptr, 0);
		unsigned count = 0;
		auto *infos = hb_buffer_get_glyph_infos(buffer_.get(), &count);
		auto *places = hb_buffer_get_glyph_positions(buffer_.get(), &count);
		// From font units to points: at size 20 with 1000 units per em, an advance of 600 becomes
		// 12.
		double unit = text_.styles[run.style].size / face.unitsPerEm;
		size_t firstNew = clusters_.size();
		for (unsigned i = 0; i < count;) {
			unsigned cluster = infos[i].cluster;
			size_t character = from + cluster;
			Cluster made{character, 0,     uint32_t(glyphs_.size()), 0, uint32_t(run.style), -1,
						 level,     false, isBlank(all[character])};
			// Gathers the glyphs that HarfBuzz gave the same cluster number. Offsets count from
			// the cluster's start, hence the advance summed so far. An invisible cluster stays in
			// the list with no glyph and no width, so its characters still have a place in the
			// text.
			for (; i < count && infos[i].cluster == cluster; i++) {
				if (!isInvisible(all[character])) {
					glyphs_.push_back({&face, infos[i].codepoint, float(made.advance + places[i].x_offset * unit),
									   float(places[i].y_offset * unit)});
					made.glyphs++;
					made.advance += places[i].x_advance * unit;
				}
			}
			if (made.glyphs > 0)
				made.advance += definition_.letterSpacing;
			clusters_.push_back(made);
		}
		// HarfBuzz returns such a stretch from left to right, so with its last character first.
		// Clusters are kept in text order, which filling and carets rely on; visualOrder() turns
		// them again.
		if (level % 2)
			std::reverse(clusters_.begin() + long(firstNew), clusters_.end());
	}

	// Marks the clusters before which a line may begin. Without wrapping the marks stay false, and
	// nothing asks for them.
	void breaks(size_t from, size_t length, size_t firstCluster)
	{
		if (!definition_.wrap || definition_.dimensions.width <= 0)
			return;
		std::vector<bool> may(length + 1);
		bool plain = std::all_of(text_.characters.begin() + long(from), text_.characters.begin() + long(from + length),
								 [](char32_t c) { return c < 0x80 && c != '-' && c != '/'; });
		// Plain ASCII without hyphen or slash can break just after a space, which spares the call
		// to the line breaker. In "a  b" that is before the "b", so both spaces stay on the
		// earlier line.
		if (plain) {
			for (size_t i = 1; i < length; i++)
				may[i] = text_.characters[from + i - 1] == ' ' && text_.characters[from + i] != ' ';
		} else {
			// The line breaker counts in UTF-16 units, so positions maps each unit back to its
			// character. One beyond 0xffff takes two units: U+1F600 becomes d83d de00, and both
			// point to the same character.
			std::u16string text;
			std::vector<size_t> positions;
			for (size_t i = 0; i < length; i++) {
				char32_t c = text_.characters[from + i];
				positions.push_back(i);
				if (c >= 0x10000) {
					positions.push_back(i);
					text += char16_t(0xd7c0 + (c >> 10));
					text += char16_t(0xdc00 + (c & 0x3ff));
				} else {
					text += char16_t(c);
				}
			}
			for (int at : fonts().lineBreaks(text))
				if (size_t(at) < positions.size())
					may[positions[size_t(at)]] = true;
			for (size_t i = 1; i < length; i++) // Korean words stay whole, as in print
				if (isHangul(text_.characters[from + i - 1]) && isHangul(text_.characters[from + i]))
					may[i] = false;
		}
		// A break that falls inside a cluster, such as between two letters of a ligature, is lost
		// here, since glyphs can't be cut.
		for (size_t i = firstCluster; i < clusters_.size(); i++)
			clusters_[i].breakBefore = may[clusters_[i].character - from];
	}

	// The line that begins at a cluster, with the blanks at its end.
	Line next(size_t first, size_t end, double maxWidth, bool words) const
	{
		Line line{first, end};
		if (maxWidth <= 0)
			return line;
		// The last letter's spacing may reach over the edge because fill() takes it off again; the
		// tiny addition absorbs rounding.
		double width = 0, slack = maxWidth + 1e-6 + definition_.letterSpacing;
		size_t lastBreak = first;
		for (size_t i = first; i < end; i++) {
			auto &cluster = clusters_[i];
			if (cluster.breakBefore && i > first)
				lastBreak = i;
			width += cluster.advance;
			// Blanks may pass the edge, and the first cluster is taken however wide it is, so each
			// line moves on by at least one and fill() ends. With advances of 10 and a width of
			// 35, "ab cd" overflows at "c" and the line ends before it, at cluster 3; fill() then
			// cuts it to "ab", 20 wide.
			if (cluster.blank || width <= slack || i == first)
				continue;
			line.last = lastBreak;
			if (lastBreak == first) { // a word wider than the line
				line.brokeWord = true;
				if (!words) {
					line.last = i;
				} else {
					// Goes on to the next place to break, so the word stays whole and sticks out.
					while (i < end && !clusters_[i].breakBefore)
						i++;
					line.last = i;
				}
			}
			return line;
		}
		// The loop lets the first cluster pass untested. If nothing but blanks follows, its width
		// is checked here.
		line.brokeWord = first < end && clusters_[first].advance > slack;
		return line;
	}

	// A line is as high as its highest style or picture above the base line plus the lowest below
	// it. Call it once the blanks are cut off: a line left without clusters takes the paragraph's
	// style.
	void measure(Line &line, size_t emptyStyle) const
	{
		auto add = [&](LineMetrics m) {
			line.metrics.above = std::max(line.metrics.above, m.above);
			line.metrics.below = std::max(line.metrics.below, m.below);
		};
		if (line.first == line.last && emptyStyle < metrics_.size())
			add(metrics_[emptyStyle]);
		uint32_t last = UINT32_MAX;
		for (size_t i = line.first; i < line.last; i++) {
			auto &cluster = clusters_[i];
			if (cluster.style != last)
				add(metrics_[last = cluster.style]);
			if (cluster.element >= 0) {
				auto &element = text_.elements[size_t(cluster.element)];
				double low = pictureLow(element, text_.styles[cluster.style].size);
				// At size 20 a picture 24 high has its lower edge at 7.2 - 12 = -4.8, so it needs
				// 19.2 above the base line and 4.8 below.
				add({low + element.height, -low});
			}
		}
	}

public:
	// Pictures stand centred on the capitals.
	static double pictureLow(const TextElement &element, double fontSize)
	{
		return fontSize * 0.36 - element.height / 2 + element.offsetY;
	}

private:
	struct Paragraph {
		size_t end; // cluster
		size_t style;
	};
	struct FreeBuffer {
		void operator()(hb_buffer_t *buffer) const { hb_buffer_destroy(buffer); }
	};
	// Text and definition are held by reference and must outlive the shaper.
	const StyledText &text_;
	const TextDefinition &definition_;
	std::vector<const FontFamily *> families_;
	std::vector<LineMetrics> metrics_;
	std::vector<Cluster> clusters_;
	std::vector<ShapedGlyph> glyphs_;
	std::vector<Paragraph> paragraphs_;
	std::vector<uint8_t> levels_;
	// One buffer serves all calls of shape(), which clears it first.
	std::unique_ptr<hb_buffer_t, FreeBuffer> buffer_{hb_buffer_create()};
};

Size sizeOf(const std::vector<Line> &lines, double spacing)
{
	Size size;
	for (auto &line : lines) {
		size.width = std::max(size.width, line.width);
		size.height += line.metrics.height();
	}
	// Guards the subtraction, which would wrap around for an empty list.
	if (!lines.empty())
		size.height += spacing * double(lines.size() - 1);
	return size;
}

// The order in which clusters stand on the line from left to right.
std::vector<size_t> visualOrder(const std::vector<Cluster> &clusters, const Line &line)
{
	std::vector<size_t> order;
	int highest = 0, lowestOdd = 255;
	for (size_t i = line.first; i < line.last; i++) {
		order.push_back(i);
		highest = std::max<int>(highest, clusters[i].level);
		if (clusters[i].level % 2)
			lowestOdd = std::min<int>(lowestOdd, clusters[i].level);
	}
	// Reverses every stretch at or above a level, from the highest level down to the lowest odd
	// one. Levels 0 0 1 1 2 2 first give 0 1 2 3 5 4 and then 0 1 4 5 3 2: the figures at the end
	// stand left of the right-to-left letters but still read forwards. With no odd level the loop
	// doesn't run.
	for (int level = highest; level >= lowestOdd; level--)
		for (size_t i = 0; i < order.size();) {
			size_t end = i;
			while (end < order.size() && clusters[order[end]].level >= level)
				end++;
			if (end > i)
				std::reverse(order.begin() + long(i), order.begin() + long(end));
			i = std::max(end, i + 1);
		}
	return order;
}

// Writes a line's glyphs, bars and boxes.
class LinePlacer {
public:
	LinePlacer(const StyledText &text, const Shaper &shaper, TextLayout &into) : text_(text), shaper_(shaper), into_(into) {}

	// x is the line's left edge in final points, while the line and its clusters are unscaled and
	// are multiplied by f. The layout's scale must therefore be set before the first call.
	void place(const Line &line, double x, double baseLine)
	{
		double f = into_.scale;
		auto low = float(baseLine - line.metrics.below * f), high = float(baseLine + line.metrics.above * f);
		auto &clusters = shaper_.clusters();
		for (size_t at : visualOrder(clusters, line)) {
			auto &cluster = clusters[at];
			auto &style = text_.styles[cluster.style];
			double width = cluster.advance * f;
			for (uint32_t g = cluster.firstGlyph; g < cluster.firstGlyph + cluster.glyphs; g++) {
				auto &glyph = shaper_.glyphs()[g];
				into_.glyphs.push_back(
					{glyph.face, glyph.glyph, cluster.style, float(x + glyph.x * f), float(baseLine + glyph.y * f), low, high});
			}
			double size = style.size * f;
			if (cluster.element >= 0) {
				auto &element = text_.elements[size_t(cluster.element)];
				into_.boxes.push_back(
					{size_t(cluster.element),
					 {x, baseLine + Shaper::pictureLow(element, style.size) * f, element.width * f, element.height * f}});
			}
			// Drawn cluster by cluster; bar() joins the pieces. At least one point thick, so it
			// stays visible in small text.
			if (style.underline)
				bar({x, baseLine - size * 0.14, width, std::max(1.0, size * 0.06)}, style.color);
			if (style.strike) {
				double thick = style.strikeLine.width > 0 ? style.strikeLine.width * f : std::max(1.0, size * 0.07);
				bar({x, baseLine + size * 0.3 - thick / 2, width, thick},
					style.strikeLine.width > 0 ? style.strikeLine.color : style.color);
			}
			if (int click = clickAt(cluster.character); click >= 0)
				touchable(size_t(click), {x, low, width, double(high - low)});
			x += width;
		}
		// Ends joining at the line's end, so the next line starts bars and boxes of its own.
		lastBar_ = lastBox_ = SIZE_MAX;
	}

private:
	int clickAt(size_t character) const
	{
		for (auto &range : text_.clicks)
			if (character >= range.from && character < range.to)
				return int(range.element);
		return -1;
	}
	void bar(const Rect &area, Color color)
	{
		// lastBar_ is the first bar of this line, not the latest. All from there on are searched
		// because a run both underlined and struck adds its two kinds in turn, and each must find
		// its own predecessor.
		for (size_t i = lastBar_ == SIZE_MAX ? into_.bars.size() : lastBar_; i < into_.bars.size(); i++) {
			auto &last = into_.bars[i];
			if (last.color == color && last.area.y == area.y && last.area.height == area.height &&
				std::abs(last.area.right() - area.x) < 0.01) {
				last.area.width += area.width;
				return;
			}
		}
		lastBar_ = std::min(lastBar_, into_.bars.size());
		into_.bars.push_back({area, color});
	}
	void touchable(size_t element, const Rect &area)
	{
		// lastBox_ marks the latest box of a tapped run on this line. Boxes of pictures don't
		// change it, so a picture inside the run doesn't split the area.
		if (lastBox_ < into_.boxes.size() && into_.boxes[lastBox_].element == element) {
			into_.boxes[lastBox_].area = into_.boxes[lastBox_].area.unite(area);
			return;
		}
		lastBox_ = into_.boxes.size();
		into_.boxes.push_back({element, area});
	}

	const StyledText &text_;
	const Shaper &shaper_;
	TextLayout &into_;
	size_t lastBar_ = SIZE_MAX, lastBox_ = SIZE_MAX;
};

// Finds the place before each character, line by line.
class CaretPlacer {
public:
	explicit CaretPlacer(const std::u32string &text) : text_(text) { places.resize(text.size() + 1); }

	// Of a line and the blanks after it, up to the cluster with which the next one begins.
	void place(const Shaper &shaper, const Line &line, size_t next, Point start, double f)
	{
		auto &clusters = shaper.clusters();
		// Left edges by text order, though they are found in the order of sight.
		std::vector<double> left(line.last - line.first);
		double x = start.x, end = x;
		for (size_t i : visualOrder(clusters, line)) {
			left[i - line.first] = x;
			x += clusters[i].advance * f;
		}
		places[at_] = start; // of an empty line
		for (size_t i = line.first; i < next; i++) {
			const Cluster &cluster = clusters[i];
			// In a right-to-left cluster the caret starts at the right edge and moves left, so the
			// width is negative. Blanks cut from the line have no left edge and go on from where
			// the cluster before them ended.
			bool turned = cluster.level % 2;
			double width = cluster.advance * f * (turned ? -1 : 1),
				   from = i < line.last ? left[i - line.first] - (turned ? width : 0) : end;
			// The next cluster may lie beyond line ends, which belong to no cluster. In "a\n\nb"
			// stop falls from 3 to 1, leaving the line feeds to the code below. A ligature of two
			// letters 10 wide puts its second caret at 5.
			size_t stop = i + 1 < clusters.size() ? clusters[i + 1].character : text_.size();
			while (stop > cluster.character + 1 && (text_[stop - 1] == '\n' || text_[stop - 1] == '\r'))
				stop--;
			for (at_ = cluster.character; at_ < stop; at_++) // several letters may share a glyph
				places[at_] = {from + width * double(at_ - cluster.character) / double(stop - cluster.character), start.y};
			end = from + width;
		}
		// Where the line was wrapped, the next call writes this same place again, so the caret
		// there stands at the start of the new line. After the last line it is the place behind
		// the text.
		places[at_] = {end, start.y};
		if (at_ < text_.size() && text_[at_] == '\r')
			places[++at_] = {end, start.y};
		if (at_ < text_.size() && text_[at_] == '\n')
			at_++;
	}

	std::vector<Point> places;

private:
	const std::u32string &text_;
	// Carried from line to line, so lines must be placed in order and none left out.
	size_t at_ = 0; // characters that are done
};

// What a line leaves free above and below its letters, in parts of their size: that much may reach over the room's edges.
constexpr double leading = 0.25;

// The largest size, in parts of the wanted one, at which the text fits; in steps of one point.
double shrink(const Shaper &shaper, const TextDefinition &definition, std::vector<Line> &lines)
{
	Size room = definition.dimensions;
	auto fits = [&](double f) {
		// Instead of shaping at a smaller size, the room is made larger: at f = 0.5 a width of 100
		// is filled as 200. Spacing is divided by f so that it comes out unscaled. The lines of
		// each try replace those of the last.
		lines = shaper.fill(definition.wrap ? room.width / f : 0, true);
		Size size = sizeOf(lines, definition.lineSpacing / f) * f;
		bool broken = std::any_of(lines.begin(), lines.end(), [](auto &line) { return line.brokeWord; });
		double reach = f == 1 || lines.size() == 1 ? definition.style.size * f * leading : 0; // no room for more lines, though
		return !broken && (room.width <= 0 || size.width <= room.width + 0.01) &&
			   (room.height <= 0 || size.height <= room.height + reach + 0.01);
	};
	if (fits(1))
		return 1;
	// Halves the range of whole point sizes, taking for granted that what fits at one size fits at
	// a smaller one. For size 20 the candidates are 1 to 19, as 20 has just failed.
	int low = 1, high = std::max(2, int(std::ceil(definition.style.size))); // low fits, or nothing does
	while (high - low > 1) {
		int middle = (low + high) / 2;
		(fits(middle / definition.style.size) ? low : high) = middle;
	}
	// Keeps a text smaller than one point from being enlarged.
	double f = std::min(1.0, low / definition.style.size);
	// The last try may have been one that failed, so the lines are filled again for the chosen
	// size.
	fits(f);
	return f;
}

// Where the last line has but one word, makes all lines as narrow as they can be without becoming more or higher.
void balance(const Shaper &shaper, double width, std::vector<Line> &lines)
{
	auto isBroken = [](const std::vector<Line> &all) {
		return std::any_of(all.begin(), all.end(), [](auto &line) { return line.brokeWord; });
	};
	auto &clusters = shaper.clusters();
	int parts = 1; // Chinese has no blanks: there two characters count as a word
	// Starts behind the first cluster, since the break before the line itself doesn't count. A
	// break after a blank means a second word; breaks without one are let pass until there is a
	// third part.
	for (size_t i = lines.back().first + 1; i < lines.back().last; i++)
		if (clusters[i].breakBefore && (clusters[i - 1].blank || ++parts > 2))
			return;
	if (isBroken(lines))
		return;
	double height = sizeOf(lines, 0).height; // a picture may make another line higher
	// "width" is a width known to work and "lines" always belongs to it; "narrow" is taken as too
	// small. Ends when they are within 2 of each other. With a width of 0 nothing is tried.
	for (double narrow = width / 2; width - narrow > 2;) {
		double middle = (narrow + width) / 2;
		std::vector<Line> tried = shaper.fill(middle, true);
		if (tried.size() == lines.size() && !isBroken(tried) && sizeOf(tried, 0).height <= height) {
			lines = std::move(tried);
			width = middle;
		} else {
			narrow = middle;
		}
	}
}

// Carets may be null. Empty text returns early with the room as its size, no lines and no carets
// placed.
TextLayout compose(const StyledText &text, const TextDefinition &definition, CaretPlacer *carets)
{
	TextLayout made;
	made.styles = text.styles;
	made.elements = text.elements;
	Size room = definition.dimensions;
	if (definition.overflow == Overflow::resizeHeight)
		room.height = 0;
	if (text.characters.empty()) {
		made.size = room;
		return made;
	}
	Shaper shaper(text, definition);
	std::vector<Line> lines;
	if (definition.overflow == Overflow::shrink && (room.width > 0 || room.height > 0))
		made.scale = shrink(shaper, definition, lines);
	else
		lines = shaper.fill(definition.wrap ? room.width : 0, false);
	double f = made.scale;
	// The width is passed unscaled, as the clusters are. This must come before the size is taken,
	// as it replaces the lines.
	if (definition.hAlign == HAlign::centre && definition.wrap && lines.size() > 1)
		balance(shaper, room.width / f, lines);
	Size size = sizeOf(lines, definition.lineSpacing / f) * f;
	made.size = {room.width > 0 ? room.width : size.width, room.height > 0 ? room.height : size.height};
	made.lines = int(lines.size());
	double free = made.size.height - size.height;
	// shrink() lets lines reach a little over the room. The excess is then shared by both edges:
	// 36 high in a room of 30 gives free = -6 and top = 33, so 3 stick out above and 3 below.
	VAlign vAlign = free < 0 && definition.overflow == Overflow::shrink ? VAlign::centre : definition.vAlign;
	double top = made.size.height - (vAlign == VAlign::top ? 0 : vAlign == VAlign::centre ? free / 2 : free);
	LinePlacer placer(text, shaper, made);
	for (size_t i = 0; i < lines.size(); i++) {
		Line &line = lines[i];
		double rest = made.size.width - line.width * f;
		double x = definition.hAlign == HAlign::left ? 0 : definition.hAlign == HAlign::centre ? rest / 2 : rest;
		placer.place(line, x, top - line.metrics.above * f);
		if (carets)
			carets->place(shaper, line, i + 1 < lines.size() ? lines[i + 1].first : shaper.clusters().size(),
						  {x, top - line.metrics.above * f}, f);
		// Line heights shrink with the text, the spacing between them doesn't.
		top -= line.metrics.height() * f + definition.lineSpacing;
	}
	return made;
}

StyledText plainText(std::string_view text, const TextDefinition &definition)
{
	StyledText plain;
	plain.characters = toCharacters(text);
	plain.styles.push_back(definition.style);
	plain.runs.push_back({plain.characters.size(), 0});
	return plain;
}

} // namespace

TextLayout layOut(const StyledText &text, const TextDefinition &definition)
{
	return compose(text, definition, nullptr);
}

// Numbers take a shorter way through NumberFont; what it declines is shaped in full.
TextLayout layOut(std::string_view text, const TextDefinition &definition)
{
	if (TextLayout number; NumberFont::layOutNumber(text, definition, number))
		return number;
	return layOut(definition.html ? readMarkup(text, definition.style) : plainText(text, definition), definition);
}

// Does the whole layout and keeps its size, so it costs as much as layOut().
Size measure(std::string_view text, const TextDefinition &definition)
{
	return layOut(text, definition).size;
}

// Goes straight to compose(), since carets need clusters, and reads the text as plain even where
// the definition says html. The result has one place more than the decoded characters, so index it
// by character, not by byte.
std::vector<Point> caretsOf(std::string_view text, const TextDefinition &definition)
{
	StyledText plain = plainText(text, definition);
	CaretPlacer carets(plain.characters);
	compose(plain, definition, &carets);
	return carets.places;
}

} // namespace engine
