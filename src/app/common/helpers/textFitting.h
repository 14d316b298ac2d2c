#pragma once

#include "app/common/helpers/richText.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

// Texts that fit their room, whatever the language or what a player is called. Labels do much of it by themselves:
// they wrap, get smaller or higher, and have outlines and shadows.
namespace game {

// --- cut short. The label shows the result, "Long na...". With a deviation of 0 it may be longer than the limit by its last
// character; usually it stays 20 points within it.
struct Omission {
	std::string text;
	bool isCut = false;
};
Omission ZadaDConvertOmissionText(Label &label, double width, const std::string &text, double deviation = -20);
Omission ZadaDConvertOmissionTextHeight(Label &label, double height, const std::string &text, double deviation = -20);
std::string ZadaDConvertOmissionHtmlText(const Label &label, const std::string &text, double width); // keeps all elements

// --- as much room as it needs
double ZadaDGetTextLen(const Label &label); // in one line
// Wraps at that width, or its own, and is as high as its lines. The second is also no wider than they are.
double ZadaDGetAutoHeightLabel(Label &label, std::optional<double> width = {});
Size ZadaDGetAutoHeightLabelNew(Label &label, std::optional<double> width = {});
void ZadaDSetTextWidthHeight(Label &label, Size size); // gets smaller until it fits
// Takes the first of these font models with which the text fits into one line; with the last one it wraps.
double ZadaDGetLabelWithFont(Label &label, const std::vector<std::string> &fontModels, double maxWidth);
void ZadaDAutoSizeButtonText(Button &button, std::optional<Size> size = {});
void ZadaDAutoSizeButtonTextByContent(Button &button);

// --- shown in a special way
// Letter by letter, one each so many frames. Another text on the same label ends it without a word.
void ZadaDTalkModelShowText(Label &label, const std::string &text, int speed = 1, std::function<void()> callback = {});
// "3/10" with a colour that tells whether it is enough.
struct RatioText {
	int64_t num1 = 0, num2 = 0;
	int i18nText = 140032;
	std::string fontName1 = {}, fontName2 = {};
	Value color1 = {}, color2 = {};
	// red for less than the second number, or for 0; else green
	bool defaultCompareFont = false, defaultZeroFont = false, defaultCompareColor = false, defaultZeroColor = false;
};
void ZadaDStandardRatioLabel(Label &label, const RatioText &params);
struct WaveLabel { // rises and goes
	Color color = {0, 255, 0};
	Point pos = {};
	int zOrder = 1;
	double fontSize = 24, duration = 1, moveH = 80;
};
Ref<Label> ZadaDCreateWaveLabel(const std::string &text, Node &parent, const WaveLabel &params = {});
void ShadowOpacity(Node &node, bool blinks, double startOpacity = 255);
Ref<EditBox> ZadaDChangeToEditBox(TextField &field, TextField::Mode inputMode = TextField::Mode::any,
								  std::function<void(EditBox &, EditBoxEvent)> func = {}); // takes its place

// --- places on the map that a text names: "345:678", "X:345 Y:678", "k:12x:345,y:678"
struct MapPlace {
	int64_t x = 0, y = 0;
	std::optional<int64_t> k = {}; // the kingdom
	bool operator==(const MapPlace &) const = default;
};
std::vector<MapPlace> ZadaDGetCoordinateFromText(std::string_view text, int64_t limitX = INT64_MAX, int64_t limitY = INT64_MAX);

} // namespace game
