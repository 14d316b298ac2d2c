#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Value.h"
#include "engine/draw/DrawNode.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// Edges, shadows and lines of labels, for code; layouts set them by themselves.
namespace game {

// Records for the styles of richText.h.
inline Value ZadaDGetOutlineCfg(const Value &color = "#000000", double size = 1)
{
	return Value::table({{"color", color}, {"size", size}});
}
inline Value ZadaDGetStrokeCfg(double size = 1)
{
	return ZadaDGetOutlineCfg("#000000", size);
}
inline Value ZadaDGetShadowParam(const Value &color = "#000000", double blur = 1, double x = 1, double y = 1)
{
	return Value::table({{"color", color}, {"size", blur}, {"x", x}, {"y", y}});
}

void ZadaDShowOutlLine(Label &label, Color color = {0, 0, 0}, double size = 1);
void ZadaDShowShadow(Label &label, Color color = {0, 0, 0}, Point offset = {1, 1}, double blur = 1);
void ZadaDHideEffect(Label &label); // all of them
void setButtonTitleOutline(Button &btn, Color color);

// The font of all labels that name none.
ENUM(TextFontType, Undefined = -1, System, Default, Custom); // only Custom has a name of its own
namespace TextFontTypeStr {
inline constexpr const char *System = "system", *Default = "default";
}
void ZadaDSetGlobalTextFontType(int type);
void ZadaDSetGlobalTextFontName(const std::string &fontName);

// A line of its own colour under a text, or anywhere on its label. It has no ends given: as long as the label. Called again, it
// is another line.
struct UnderLine {
	Color color{251, 201, 166};
	double width = 1;
	std::optional<Point> from = {}, to = {};
};
Ref<DrawNode> ZadaDDrawTextUnderLine(Label &label, const UnderLine &line = {});
void ZadaDHideTextUnderLine(Label &label, bool isRemove = false);

// A label by its description.
struct GroupLabel {
	std::string text = {}, font = {};
	double size = 20;
	Color color = {};
	HAlign align = HAlign::left;
	VAlign valign = VAlign::top;
	Size dimensions = {};
	std::optional<Point> position = {};
	Overflow overflow = Overflow::none;
	bool isWrapEnabled = true;
	std::optional<TextStyle::Line> outline = {};
	std::optional<TextStyle::Shadow> shadow = {};
};
Ref<Label> ZadaDCreateGroupLabel(const GroupLabel &params);

namespace TextUtil {
Ref<Label> change2GroupLabel(Label &label, const std::string &text = {}); // a new one in its place that looks the same
void change2HtmlText(Label &label);                                       // from now on it shows markup
} // namespace TextUtil

} // namespace game
