#include "app/common/ShaderUtil.h"

#include "app/common/util/util.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"
#include "engine/widget/Button.h"
#include "engine/widget/ImageView.h"

namespace game {

namespace {

template <size_t count> std::array<float, count> numbersOf(const Value &list)
{
	std::array<float, count> numbers{};
	for (size_t i = 0; i < count; i++)
		numbers[i] = float(list.at(int64_t(i) + 1).toReal());
	return numbers;
}

// By how many numbers there are.
void setNumbers(ProgramState &state, const std::string &uniform, const Value &value)
{
	switch (value.isNumber() ? 1 : value.size()) {
	case 1: state.set(uniform, float(value.isNumber() ? value.toReal() : value.at(1).toReal())); break;
	case 2: state.set(uniform, numbersOf<2>(value)); break;
	case 3: state.set(uniform, numbersOf<3>(value)); break;
	case 4: state.set(uniform, numbersOf<4>(value)); break;
	case 16: state.set(uniform, numbersOf<16>(value)); break;
	default: reportOnce("uniform " + uniform, "no setting of a program: " + uniform + " = " + value.dump());
	}
}

void setTexture(ProgramState &state, const Value &entry, const Ref<Texture> &texture)
{
	if (!texture)
		return;
	bool mipmaps = entry["hasMipmap"].toBool() || texture->hasMipmaps();
	if (mipmaps != texture->hasMipmaps() || entry["antiAliasTex"].toBool())
		texture->setFilter(Texture::Filter::smooth, mipmaps);
	int side = texture->height();
	if (const Value &how = entry["texParam"]; how && texture->width() == side && (side & (side - 1)) == 0) {
		auto wrap = [&](int64_t at) { return how.at(at) == "repeat" ? Texture::Wrap::repeat : Texture::Wrap::edge; };
		texture->setFilter(how.at(2) == "nearest" ? Texture::Filter::nearest : Texture::Filter::smooth, mipmaps);
		texture->setWrap(wrap(3), wrap(4));
	}
	state.set(entry["name"].toText(), texture);
}

Point ratesOf(const Value &record)
{
	return {(record["kU"] ? record["kU"] : record["ku"]).toReal(), (record["kV"] ? record["kV"] : record["kv"]).toReal()};
}

// One sprite with that program; nothing when there is none to draw.
Ref<Sprite> drawnBy(const char *shaderName, const PictureOrSprite &of, const std::function<void(ShaderSprite &)> &set = {})
{
	if (!of.sprite)
		return {};
	auto view = of.sprite->as<ShaderSprite>();
	view->start(shaderName);
	if (set)
		set(*view);
	return of.sprite;
}

} // namespace

Ref<Program> ShaderUtil::getOrCreateProgram(const std::string &shaderName)
{
	return director().pictures().programNamed(shaderName);
}

void ZadaDSetProgramStateParam(const Ref<ProgramState> &programState, const Value &param)
{
	if (!programState || !programState->program) {
		log("ZadaDSetProgramStateParam(program, programState, param) invalid program or programState");
		return;
	}
	for (const Value &entry : param.items()) {
		std::string attr = entry["attr"].toText(), name = entry["name"].toText();
		const Value &value = entry["value"];
		if (attr == "texture")
			setTexture(*programState, entry, director().pictures().ownTexture(value.toText()));
		else if (attr == "#texture" && value.as<Ref<Texture>>())
			setTexture(*programState, entry, *value.as<Ref<Texture>>());
		else if (attr == "timeuv")
			programState->move(name, ratesOf(value));
		else if (attr == "vec4" && !programState->program->hasUniform(name))
			log("Error!  vec4 set failed!" + name);
		else if (attr == "float" || attr == "vec2" || attr == "vec3" || attr == "vec4" || attr == "mat4")
			setNumbers(*programState, name, value);
		else if (attr == "function" && programState->program->hasUniform(name))
			setNumbers(*programState, name, value.call());
	}
}

void ZadaDStartUvAnimation(Node &node, const Value &timeKuvs)
{
	if (auto &state = node.getProgramState())
		for (const Value &one : timeKuvs.items())
			state->move(one["name"].toText(), ratesOf(one));
}

// --- sprites

void ShaderSprite::start(const char *shaderName)
{
	auto &sprite = static_cast<Sprite &>(node);
	Pictures &pictures = director().pictures();
	if (Ref<SpriteFrame> frame = sprite.getSpriteFrame()) {
		pictures.finish(*frame);
		if (frame->texture && frame->texture->atlasPage)
			sprite.setTexture(pictures.ownTexture(frame->name), false);
	}
	state_ = make<ProgramState>(ShaderUtil::getOrCreateProgram(shaderName));
	node.setProgramState(state_);
}

void ShaderSprite::setHue(double degrees)
{
	std::vector<double> rows = util::hueMatrix(degrees * M_PI / 180);
	const char *names[] = {"mat3_1", "mat3_2", "mat3_3"};
	for (size_t i = 0; i < 3; i++)
		set(names[i], std::array{float(rows[i * 3]), float(rows[i * 3 + 1]), float(rows[i * 3 + 2])});
}

void ShaderSprite::setLightPos(Point world)
{
	set("LightPos", std::array{float(world.x), float(world.y)});
	Size size = node.getContentSize();
	Point inside = node.toNode(world);
	set("u_lightPos", std::array{float(inside.x / size.width), float(1 - inside.y / size.height)}); // from the upper left
}

void ShaderSprite::setDissColor(Color color)
{
	set("_DissColor", std::array{float(color.r) / 255, float(color.g) / 255, float(color.b) / 255});
}

Ref<Sprite> ZadaDCreateStrokeSprite(const PictureOrSprite &of, Color color, double threshold, double radius)
{
	return drawnBy("stroke", of, [&](ShaderSprite &sprite) {
		sprite.set("u_outlineColor", std::array{float(color.r), float(color.g), float(color.b)});
		sprite.set("u_threshold", float(threshold));
		sprite.set("u_radius", float(radius));
	});
}

Ref<Sprite> ZadaDCreateHueSprite(const PictureOrSprite &of)
{
	return drawnBy("hue", of, [](ShaderSprite &sprite) { sprite.setHue(0); });
}

Ref<Sprite> ZadaDCreateLightSprite(const PictureOrSprite &of)
{
	return drawnBy("light", of, [](ShaderSprite &sprite) {
		sprite.setLightPos({0, 0});
		sprite.setLightColor({1, 1, 1});
		sprite.setLightRange(100);
	});
}

Ref<Sprite> VellDcreateUVSprite(const PictureOrSprite &of, double xSpeed, double ySpeed)
{
	return drawnBy("uvMove", of, [&](ShaderSprite &sprite) { sprite.setUVSpeed(xSpeed, ySpeed); });
}

Ref<Sprite> VellDcreateMarchSprite(const PictureOrSprite &of, double moveSpeed)
{
	return drawnBy("marchMove", of, [&](ShaderSprite &sprite) {
		sprite.node.look().opacityModifiesColor = false; // its opacity is its speed
		sprite.node.lookChanged();
		sprite.setMoveSpeed(moveSpeed);
	});
}

Ref<Sprite> ZadaDCreateIntensitySprite(const PictureOrSprite &of)
{
	return drawnBy("intensity", of, [](ShaderSprite &sprite) { sprite.setIntensity(1); });
}

Ref<Sprite> ZadaDCreateGodRaySprite(const PictureOrSprite &of)
{
	return drawnBy("godRay", of, [](ShaderSprite &sprite) {
		sprite.set("u_num_sample", 50);
		sprite.set("u_Weight", 0.1f);
		sprite.set("u_lightPos", std::array{0.f, 0.f});
	});
}

Ref<Sprite> ZadaDCreateDissolveSprite(const PictureOrSprite &of)
{
	return drawnBy("dissolve", of, [](ShaderSprite &sprite) {
		sprite.setDissTexture(static_cast<Sprite &>(sprite.node).getTexture());
		sprite.set("_DissColor", std::array{0.9f, 0.48f, 0.1f});
		sprite.set("_ColorAnimate", std::array{1.f, 0.f, 0.f});
		sprite.setAmount(0);
		sprite.set("_StartAmount", 0.1f);
		sprite.set("_Illuminate", 0.f);
	});
}

Ref<Sprite> ZadaDCreateWaterNode(const PictureOrSprite &of, const WaterRipples &ripples)
{
	return drawnBy("water2", of, [&](ShaderSprite &sprite) {
		sprite.set("timeFactorU", float(ripples.timeFactorU));
		sprite.set("texFactorU", float(ripples.texFactorU));
		sprite.set("ampFactorU", float(ripples.ampFactorU));
		sprite.set("timeFactorV", float(ripples.timeFactorV));
		sprite.set("texFactorV", float(ripples.texFactorV));
		sprite.set("ampFactorV", float(ripples.ampFactorV));
	});
}

Ref<Sprite> ZadaDCreateGraySprite(const PictureOrSprite &of)
{
	if (of.sprite)
		ZadaDSetNodeGray(*of.sprite, true);
	return of.sprite;
}

Ref<Sprite> ZadaDNormalSprite(const PictureOrSprite &of)
{
	if (of.sprite) {
		of.sprite->setGray(false);
		of.sprite->setProgramState({});
	}
	return of.sprite;
}

// --- gray

void ZadaDSetNodeGray(Node &node, bool isGray)
{
	if (!dynamic_cast<Sprite *>(&node) && !dynamic_cast<ImageView *>(&node) && !dynamic_cast<Button *>(&node))
		return;
	node.setHsl(0, -100, 0);
	node.setGray(isGray);
}

void ZadaDSetGray(Node &node, bool isGray, bool cascaded)
{
	ZadaDSetNodeGray(node, isGray);
	if (cascaded)
		for (auto &child : node.getChildren())
			ZadaDSetGray(*child, isGray, true);
}

void ZadaDSetArrayGray(const NodeList &nodeArray, bool isGray)
{
	for (auto &node : nodeArray)
		ZadaDSetNodeGray(*node, isGray);
}

void setButtonGrayUseTexture(Button &btn, const CommonBtnDef::TextureSet &textures, bool isGray)
{
	if (isGray)
		btn.loadTextures(textures.DISABLEDNORMAL, textures.DISABLEDPRESSED, textures.DISABLEDNORMAL);
	else
		btn.loadTextures(textures.NORMAL, textures.PRESSED, textures.NORMAL);
}

} // namespace game
