#pragma once

#include "app/constdef/CommonBtnDef.h"
#include "engine/base/Value.h"
#include "engine/draw/Program.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"
#include "engine/widget/Button.h"

// Things that are drawn by GPU programs of their own (res/Shaders).
namespace game {

// What programs take for a colour.
inline std::array<float, 4> c4fFromc3b(Color color)
{
	return {float(color.r) / 255, float(color.g) / 255, float(color.b) / 255, float(color.a) / 255};
}

namespace ShaderUtil {
Ref<Program> getOrCreateProgram(const std::string &shaderName); // built once
}

// A program's settings as data gives them: a list of {attr, name, value}. What the program lacks is passed over.
//
//	float, vec2, vec3, vec4, mat4   numbers
//	texture                         a picture's name. With hasMipmap; antiAliasTex; texParam: two filters ("linear" or "nearest")
//	                                and two wraps ("repeat" or "clamp"), for squares whose side is a power of two
//	#texture                        a texture, as a handle. With hasMipmap
//	function                        a function that gives any of these numbers, as they are now
//	timeuv                          {kU, kV}: so much is added each second
void ZadaDSetProgramStateParam(const Ref<ProgramState> &programState, const Value &param);
void ZadaDStartUvAnimation(Node &node, const Value &timeKuvs); // a list of {name, kU, kV}

// What is drawn so: a picture by its name, which gets a sprite, or a sprite that stands somewhere.
struct PictureOrSprite {
	PictureOrSprite(const char *picture) : sprite(make<Sprite>(picture)) {}
	PictureOrSprite(const std::string &picture) : sprite(make<Sprite>(picture)) {}
	PictureOrSprite(const Ref<Sprite> &shown) : sprite(shown) {}
	Ref<Sprite> sprite;
};

// A sprite with a program and settings of its own: sprite->as<ShaderSprite>()->setHue(120). A setter changes nothing whose
// program doesn't know it. The sprite's picture gets a texture for itself, since many programs look beyond its edges.
class ShaderSprite : public View {
public:
	using View::View;
	void start(const char *shaderName);
	template <class T> void set(const char *uniform, T value) { state_->set(uniform, value); }

	void setHue(double degrees);
	void setLightPos(Point world); // of a lamp, and where rays come from
	void setLightColor(Vec3 color) { set("LightColor", std::array{float(color.x), float(color.y), float(color.z)}); }
	void setLightRange(double points) { set("LightRange", float(points)); }
	void setUVSpeed(double x, double y) { set("offset", std::array{float(x), float(y)}); } // whole pictures a second
	void setMoveSpeed(double of255) { node.setOpacity(of255); }
	void setIntensity(double times) { set("intensity", float(times)); }
	void setAmount(double amount) { set("_Amount", float(amount)); } // of what has dissolved: 0 to 1
	void setDissColor(Color color);
	void setDissTexture(const Ref<Texture> &texture) { set("_DissolveSrc", texture); } // dark parts go first

private:
	Ref<ProgramState> state_;
};

Ref<Sprite> ZadaDCreateStrokeSprite(const PictureOrSprite &of, Color color = {}, double threshold = 0.01, double radius = 0.001);
Ref<Sprite> ZadaDCreateHueSprite(const PictureOrSprite &of);
Ref<Sprite> ZadaDCreateLightSprite(const PictureOrSprite &of);
Ref<Sprite> VellDcreateUVSprite(const PictureOrSprite &of, double xSpeed, double ySpeed); // its picture runs through it
Ref<Sprite> VellDcreateMarchSprite(const PictureOrSprite &of, double moveSpeed);          // upwards; 0 to 255
Ref<Sprite> ZadaDCreateIntensitySprite(const PictureOrSprite &of);
Ref<Sprite> ZadaDCreateGodRaySprite(const PictureOrSprite &of);
Ref<Sprite> ZadaDCreateDissolveSprite(const PictureOrSprite &of);
struct WaterRipples { // of each axis
	double timeFactorU = 1, texFactorU = 10, ampFactorU = 0.01, timeFactorV = 1, texFactorV = 10, ampFactorV = 0.01;
};
Ref<Sprite> ZadaDCreateWaterNode(const PictureOrSprite &of, const WaterRipples &ripples = {});
Ref<Sprite> ZadaDCreateGraySprite(const PictureOrSprite &of);
Ref<Sprite> ZadaDNormalSprite(const PictureOrSprite &of); // without any of these

// Pictures and buttons turn gray; other nodes stay as they are.
void ZadaDSetNodeGray(Node &node, bool isGray);
void ZadaDSetGray(Node &node, bool isGray, bool cascaded = false); // and all below
void ZadaDSetArrayGray(const NodeList &nodeArray, bool isGray);
void setButtonGrayUseTexture(Button &btn, const CommonBtnDef::TextureSet &textures, bool isGray); // by the pictures of its style

} // namespace game
