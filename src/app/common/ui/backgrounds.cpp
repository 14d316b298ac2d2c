/*
 * Gives a sprite its new picture at once and, where possible, runs a shader on it that blends from
 * the old picture for the given seconds. programOf finds or builds the shader; bgTransitions feeds
 * it the textures and areas of both frames and takes it off at the end.
 */
#include "app/common/ui/backgrounds.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Program.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game::UIUtil {

// Each way of turning is a program of its own, out of one text.
static Ref<Program> programOf(std::string_view transition)
{
	std::string key = "bgTransitions_" + std::string(transition);
	if (auto known = director().pictures().program(key))
		return known;
	std::string text = files().read("Shaders/bgTransitions.fsh"), name = "TURN_" + std::string(transition);
	// The blank after the name keeps a transition from matching a longer name that begins with it.
	if (transition.empty() || text.find("#ifdef " + name + " ") == std::string::npos) {
		reportOnce("transition " + std::string(transition), "no transition " + std::string(transition));
		return {};
	}
	return director().pictures().addProgram(key, "", "#define " + name + "\n" + text);
}

static std::array<float, 4> placeOf(const SpriteFrame &frame)
{
	Point low = frame.textureAt(0, 0), high = frame.textureAt(1, 1);
	return {float(low.x), float(low.y), float(high.x - low.x), float(high.y - low.y)};
}

void bgTransitions(const Ref<Sprite> &sprite, std::string_view frameName, std::string_view transition, double seconds,
				   std::string_view map)
{
	constexpr int turning = 10010; // the tag of what ends it
	Ref<SpriteFrame> from = sprite->getSpriteFrame();
	sprite->setSpriteFrame(frameName, false);
	Ref<SpriteFrame> to = sprite->getSpriteFrame();
	Ref<Program> program = programOf(transition);
	for (auto &frame : {from, to})
		if (frame)
			director().pictures().finish(*frame);
	// An area of origin and extent cannot describe a rotated frame, so such pictures change
	// without a transition.
	if (!program || !from || !to || from->rotated || to->rotated)
		return;
	auto state = make<ProgramState>(program);
	if (Ref<SpriteFrame> other = map.empty() ? from : frameNamed(map)) {
		state->set("_MapTex", other->texture);
		state->set("_Map", placeOf(*other));
	}
	state->set("_FromTex", from->texture);
	state->set("_From", placeOf(*from));
	state->set("_To", placeOf(*to));
	state->set("_Seconds", float(seconds));
	sprite->setProgramState(state);
	// Otherwise the end of an earlier transition would take off the new program too soon.
	sprite->stopActionByTag(turning);
	sprite->run(sequence({delay(seconds), call([sprite = sprite.get(), from, to] { sprite->setProgramState(nullptr); })}),
				turning);
}

} // namespace game::UIUtil
