#include "app/common/util/display.h"

#include "app/common/math/Color.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/node/Director.h"

#include <chrono>

#ifdef __APPLE__
#include <TargetConditionals.h>
#endif

namespace game {

bool isandroid()
{
#ifdef __ANDROID__
	return true;
#else
	return false;
#endif
}

bool isios()
{
#if defined(__APPLE__) && TARGET_OS_IPHONE
	return true;
#else
	return false;
#endif
}

namespace util {

using engine::Ref;

double gettime()
{
	return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double calRuntime(const std::function<void()> &func, std::string_view title)
{
	auto start = std::chrono::steady_clock::now();
	func();
	double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
	engine::log(engine::format("%s -------use time %f", {title, seconds}));
	return seconds;
}

Ref<engine::Texture> addTextureCache(const std::string &fileName)
{
	return engine::director().pictures().load(fileName);
}

Ref<engine::SpriteFrame> addSpriteFrame(const std::string &fileName)
{
	auto &pictures = engine::director().pictures();
	std::string name = fileName.substr(fileName.rfind('/') + 1);
	Ref<engine::SpriteFrame> frame = pictures.loadedFrame(name);
	if (frame)
		return frame;
	if (auto texture = pictures.load(fileName)) {
		frame = engine::frameOf(texture);
		pictures.addFrame(name, frame);
	}
	return frame;
}

void removeUnusedTextures()
{
	engine::director().pictures().dropUnused();
}

static std::string escaped(std::string_view text)
{
	std::string out;
	for (char c : text)
		out += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '"' ? "&quot;" : std::string(1, c);
	return out;
}

Ref<engine::Text> createRichText(const std::vector<RichPart> &parts, double width)
{
	double perPoint = engine::director().screen().labelScaleFactor; // sizes in markup are the label's pixels
	std::string markup;
	for (const RichPart &part : parts)
		markup += engine::format("<font color=\"%s\" size=\"%d\" >%s</font>",
								 {math::RGB2HtmlColor(part.fontColor), std::lround(part.fontSize * perPoint), escaped(part.text)});
	auto label = engine::make<engine::Text>();
	label->setHtml(true);
	if (width > 0)
		label->setDimensions(width, 0);
	label->setString(markup);
	return label;
}

} // namespace util
} // namespace game
