/*
 * Reads named text styles from JSON and lays them over a label's style. addFontModel cleans the
 * values as it stores them, so applyTo has only to tell what is set from what isn't: an empty
 * font, an empty optional or a zero leaves the label's own.
 */
#include "engine/text/FontModelMgr.h"

#include "engine/base/Faults.h"
#include "engine/files/Json.h"
#include "engine/text/Fonts.h"

namespace engine {

namespace {

std::optional<Color> colorOf(const Value &row)
{
	if (row.isText())
		return readColor(row.text());
	if (row.isNumber())
		return Color::of(uint32_t(row.toWhole()));
	if (!row.isTable())
		return {};
	// A missing part counts as 255. Clamping comes before narrowing, so 300 becomes 255 and not
	// 44.
	auto part = [&](const char *name) { return uint8_t(std::clamp(row[name].toInt(255), 0, 255)); };
	return Color{part("r"), part("g"), part("b"), 255};
}

} // namespace

FontModelMgr &FontModelMgr::getInstance()
{
	return fonts().models;
}

void FontModelMgr::addFontModel(std::string_view json)
{
	auto decoded = Json::decode(json);
	const Value &row = decoded.value;
	if (!decoded || !row["name"]) {
		reportFault("font model without a name: " + (decoded ? std::string(json) : decoded.error));
		return;
	}
	Model model;
	model.name = row["name"].toText();
	// The prefix is joined on here, so a later change of it doesn't reach models already stored.
	if (row["font"])
		model.font = prefix_ + row["font"].toText();
	model.color = colorOf(row["color"]);
	model.fontSize = std::clamp(row["fontSize"].toReal(), 0.0, 500.0);
	model.lineHeight = std::max(0.0, row["lineHeight"].toReal());
	if (row["outline"])
		model.outline = {colorOf(row["outlineColor"]).value_or(Color{0, 0, 0, 255}), std::max(0.0, row["outline"].toReal())};
	// A second row of the same name overwrites the first in place, so pointers from find stay
	// valid until clear.
	models_[model.name] = model;
}

const FontModelMgr::Model *FontModelMgr::find(std::string_view name) const
{
	auto found = models_.find(name);
	return found == models_.end() ? nullptr : &found->second;
}

void FontModelMgr::Model::applyTo(TextStyle &style) const
{
	if (!font.empty())
		style.font = font;
	if (color)
		style.color = *color;
	if (fontSize > 0)
		style.size = fontSize;
	if (lineHeight > 0)
		style.lineHeight = lineHeight;
	if (outline)
		style.outline = *outline;
}

} // namespace engine
