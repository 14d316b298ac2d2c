#pragma once

#include "engine/base/Value.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

// Pictures, colours and what the device is, by the names that the game knows them.
namespace game {

namespace COLOR3 {
inline constexpr Color WHITE{255, 255, 255}, BLACK{0, 0, 0}, RED{255, 0, 0}, GREEN{0, 255, 0}, BLUE{0, 0, 255},
	YELLOW{255, 255, 0};
inline constexpr Color GREE{166, 166, 166}, ORANGE{255, 127, 0}, MAGENTA{255, 0, 255};
} // namespace COLOR3
inline constexpr Color COLOR_TRANSPARENT{0, 0, 0, 0};
inline constexpr Point CCPointZero{};
inline constexpr Size CCSizeZero{};
inline constexpr Rect CCRectZero{};

bool isandroid();
bool isios();

// The screen as older code measures it: c_ from its middle, the others from its lower left corner.
struct Display {
	struct Config { // what an older program was made for
		std::string CONFIG_SCREEN_AUTOSCALE = "FIXED_WIDTH";
		std::optional<double> DISPLAY_CONFIG_SCREEN_WIDTH = {}, DISPLAY_CONFIG_SCREEN_HEIGHT = {};
		double CONFIG_SCREEN_HEIGHT = 960;
	};
	Display(); // that of the present screen
	void resetConfig(const Config &config);

	double width = 0, height = 0;
	double cx = 0, c_left = 0, c_right = 0, c_top = 0, c_bottom = 0;
	double left = 0, right = 0, top = 0, bottom = 0;

private:
	void measure(double designHeight);
};

namespace util {

void sleep(double seconds); // the whole game stands still meanwhile: for tools
double gettime();           // seconds since 1970, with fractions
double calRuntime(const std::function<void()> &func, std::string_view title = {}); // how long it takes, also to the console

Ref<Texture> addTextureCache(const std::string &fileName);    // nothing when it can't be read
Ref<SpriteFrame> addSpriteFrame(const std::string &fileName); // the whole picture, named as its file without folders
void removeUnusedTextures();
// The pictures of a sheet, path + ".plist" with path + ".png". With a callback it is read while the game goes on.
void addSpriteFrames(const Owner &owner, const std::string &path, std::function<void()> handler = {});

struct ParticleParams {
	std::string plist;
	Point pos = {}, scale = {1, 1};
	ParticleSystem::PositionType posType = ParticleSystem::PositionType::relative;
	double rotate = 0;
};
Ref<ParticleSystem> createParticle(const ParticleParams &v); // nothing when nothing is known of the file

// A text of differently styled parts, in lines of that width.
struct RichPart {
	std::string text = {};
	std::optional<Color> fontColor = {}; // white
	std::optional<double> fontSize = {}; // 16
	std::string font = {};               // "title"; else the usual one
};
Ref<Text> createRichText(const std::vector<RichPart> &parts, double width = 0,
						 const RichPart &defaults = {}); // what the parts themselves leave out

// How large the whole game is drawn, in place of its own choice, also in windows of another size. Without a size the choice is
// the game's again.
void setDesignResolutionSize(double width = 0, double height = 0, DesignFit mode = DesignFit::showAll);

} // namespace util
} // namespace game
