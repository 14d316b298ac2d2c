#include "app/common/ui/backgrounds.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Program.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game::UIUtil {

// In the order of the program's branches.
static constexpr std::string_view ways[] = {"crazyParametricFun", "dreamy",		"ripple",		   "burn",	  "simpleZoom",
											"glitchMemories",	  "circleopen", "directionalwipe", "filmBurn"};

static std::array<float, 4> placeOf(const SpriteFrame &frame)
{
	Point low = frame.textureAt(0, 0), high = frame.textureAt(1, 1);
	return {float(low.x), float(low.y), float(high.x - low.x), float(high.y - low.y)};
}

void bgTransitions(const Ref<Sprite> &sprite, std::string_view frameName, std::string_view transition, double seconds)
{
	constexpr int turning = 10010; // the tag of what ends it
	Ref<SpriteFrame> from = sprite->getSpriteFrame();
	sprite->setSpriteFrame(frameName, false);
	Ref<SpriteFrame> to = sprite->getSpriteFrame();
	auto way = std::find(std::begin(ways), std::end(ways), transition);
	if (way == std::end(ways))
		reportOnce("transition " + std::string(transition), "no transition " + std::string(transition));
	if (way == std::end(ways) || !from || !to || from->rotated || to->rotated)
		return;
	auto state = make<ProgramState>(director().pictures().programNamed("bgTransitions"));
	state->set("_FromTex", from->texture);
	state->set("_From", placeOf(*from));
	state->set("_To", placeOf(*to));
	state->set("_Way", float(way - std::begin(ways) + 1));
	state->set("_Seconds", float(seconds));
	sprite->setProgramState(state);
	sprite->stopActionByTag(turning);
	sprite->run(sequence({delay(seconds), call([sprite = sprite.get()] { sprite->setProgramState(nullptr); })}), turning);
}

} // namespace game::UIUtil
