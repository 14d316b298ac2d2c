/*
 * Tells which platform and screen the game runs on, and passes requests for textures, frames,
 * particles, styled text and the design size on to the engine. A Display starts from the real
 * screen size, and resetConfig may put fixed sizes in its place; after either, measure derives the
 * edges from width and height. Sprite frames are kept in the director's picture store under short
 * names, so a later request for the same name gets the frame that is already there.
 */
#include "app/common/util/display.h"

#include "app/common/math/Color.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"

#include <chrono>
#include <thread>

namespace game {

bool isandroid()
{
	return device().platform == "android";
}

bool isios()
{
	return device().platform == "ios";
}

// The screen's own height serves as the design height here, so bottom starts at 0.
Display::Display() : width(director().screen().realSize.width), height(director().screen().realSize.height)
{
	measure(height);
}

// Changes nothing unless the mode is FIXED_WIDTH and at least one of the two sizes is given. A
// size that is not given keeps its present value.
void Display::resetConfig(const Config &config)
{
	const auto &fixedWidth = config.DISPLAY_CONFIG_SCREEN_WIDTH, &fixedHeight = config.DISPLAY_CONFIG_SCREEN_HEIGHT;
	if (config.CONFIG_SCREEN_AUTOSCALE != "FIXED_WIDTH" || (!fixedWidth && !fixedHeight))
		return;
	width = fixedWidth.value_or(width);
	height = fixedHeight.value_or(height);
	measure(config.CONFIG_SCREEN_HEIGHT);
}

// Reads width and height, so they must be set before the call.
void Display::measure(double designHeight)
{
	cx = c_right = width / 2;
	c_left = -cx;
	c_top = height / 2;
	c_bottom = -c_top;
	left = 0;
	right = width;
	top = height;
	// The one edge that depends on the design height: 960 on a screen 1136 high gives (960 - 1136)
	// / 2 = -88, while top stays 1136.
	bottom = (designHeight - height) / 2;
}

namespace util {

void sleep(double seconds)
{
	std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

// This is the wall clock, which can jump when the system time is set; calRuntime measures with the
// steady clock instead.
double gettime()
{
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double calRuntime(const std::function<void()> &func, std::string_view title)
{
	auto start = std::chrono::steady_clock::now();
	func();
	double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
	log(format("%s -------use time %f", {title, seconds}));
	return seconds;
}

Ref<Texture> addTextureCache(const std::string &fileName)
{
	return director().pictures().load(fileName);
}

// The name without folders is the key, so "ui/a.png" and "map/a.png" share whichever frame was
// stored first. When the picture can't be loaded the result is null and nothing is stored, so a
// later call tries again.
Ref<SpriteFrame> addSpriteFrame(const std::string &fileName)
{
	auto &pictures = director().pictures();
	// Without a slash rfind gives npos, and npos + 1 wraps to 0: the whole name is kept.
	std::string name = fileName.substr(fileName.rfind('/') + 1);
	Ref<SpriteFrame> frame = pictures.loadedFrame(name);
	if (frame)
		return frame;
	if (auto texture = pictures.load(fileName)) {
		frame = frameOf(texture);
		pictures.addFrame(name, frame);
	}
	return frame;
}

void removeUnusedTextures()
{
	director().pictures().dropUnused();
}

void addSpriteFrames(const Owner &owner, const std::string &path, std::function<void()> handler)
{
	auto &pictures = director().pictures();
	if (!handler) {
		pictures.addSheet(path + ".plist");
		return;
	}
	// The lambda holds its own copies of path and handler, because it may run after this call has
	// returned. The sheet is added before the handler runs, so the handler can already use its
	// frames.
	pictures.load(owner, path + ".png", [&pictures, path, handler = std::move(handler)](const Ref<Texture> &texture) {
		pictures.addSheet(path + ".plist", texture);
		handler();
	});
}

Ref<ParticleSystem> createParticle(const ParticleParams &v)
{
	Ref<ParticleSystem> particles = ParticleSystem::named(v.plist);
	if (!particles)
		return nullptr;
	particles->setPosition(v.pos);
	particles->setScaleX(v.scale.x);
	particles->setScaleY(v.scale.y);
	particles->setRotation(v.rotate);
	particles->setPositionType(v.posType);
	return particles;
}

// Goes through the text once, so the & of an entity just written is not escaped again: "a<b"
// becomes "a&lt;b".
static std::string escaped(std::string_view text)
{
	std::string out;
	for (char c : text)
		out += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '"' ? "&quot;" : std::string(1, c);
	return out;
}

// Each style is looked up in the part, then in the defaults, then in the constants here. A part
// with empty text takes the default text. A size of 16 at a label scale of 1.5 is written as 24.
Ref<Text> createRichText(const std::vector<RichPart> &parts, double width, const RichPart &defaults)
{
	constexpr Color white{255, 255, 255};
	constexpr double usualSize = 16;
	double perPoint = director().screen().labelScaleFactor; // sizes in markup are the label's pixels
	std::string markup;
	for (const RichPart &part : parts) {
		const std::string &text = part.text.empty() ? defaults.text : part.text;
		bool isTitle = (part.font.empty() ? defaults.font : part.font) == "title";
		Color color = part.fontColor.value_or(defaults.fontColor.value_or(white));
		double size = part.fontSize.value_or(defaults.fontSize.value_or(usualSize));
		markup += format("<font color=\"%s\" size=\"%d\" face=\"%d\" >%s</font>",
						 {math::RGB2HtmlColor(color), std::lround(size * perPoint), isTitle ? 1 : 0, escaped(text)});
	}
	auto label = make<Text>();
	label->setHtml(true);
	if (width > 0)
		label->setDimensions(width, 0);
	label->setString(markup);
	return label;
}

void setDesignResolutionSize(double width, double height, DesignFit mode)
{
	director().setDesignResolution({width, height}, mode);
}

} // namespace util
} // namespace game
