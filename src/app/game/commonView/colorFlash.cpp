/*
 * Tints or dissolves one node through the program state it is drawn with. setColorFlash sets up
 * the tint, colorFlashTo calls it for each step of an action, and playColorFlash chains a held and
 * a fading one. dissolveAway puts its own program in the same place, so the effect set last
 * replaces the other.
 */
#include "app/game/commonView/colorFlash.h"

#include "engine/draw/Pictures.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

using namespace engine;

constexpr int tag_flash = 1231;

void setColorFlash(Node &node, Color color, double strength)
{
	if (strength <= 0)
		return node.setProgramState({});
	Ref<Program> program = director().pictures().programNamed("flashColor");
	Ref<ProgramState> state = node.getProgramState();
	// Kept between the steps of a flash; a state of another program, such as dissolve, is
	// replaced.
	if (!state || state->program != program) {
		state = make<ProgramState>(program);
		node.setProgramState(state);
	}
	auto part = [](double of255) { return static_cast<float>(of255 / 255); };
	state->set("u_flashColor", std::array<float, 4>{part(color.r), part(color.g), part(color.b), 1});
	state->set("u_lerp", static_cast<float>(std::min(strength, 1.0)));
}

Ref<Action> colorFlashTo(double seconds, Color from, Color to, double strength, double strengthTo)
{
	return change(seconds, [=](Node &node) -> Progress {
		return [=, &node](double fraction) {
			auto between = [&](double a, double b) { return static_cast<uint8_t>(lerp(a, b, fraction)); };
			setColorFlash(node, {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b)}, lerp(strength, strengthTo, fraction));
		};
	});
}

Ref<Action> dissolveAway(double seconds)
{
	return change(seconds, [](Node &node) -> Progress {
		auto &pictures = director().pictures();
		auto state = make<ProgramState>(pictures.programNamed("dissolve"));
		state->set("_DissolveSrc", pictures.frame("fx_dissolve")->texture);
		state->set("_DissColor", std::array<float, 3>{1, 0.45f, 0.9f});
		state->set("_ColorAnimate", std::array<float, 3>{1, 1, 1});
		state->set("_StartAmount", 0.12f);
		state->set("_Illuminate", 0.8f);
		node.setProgramState(state);
		// Runs from 0.01 to 1.05; the state stays on the node when the action is over.
		return [state](double fraction) { state->set("_Amount", static_cast<float>(std::max(0.01, fraction * 1.05))); };
	});
}

void playColorFlash(Node &node, Color color, double hold, double fade)
{
	// Two flashes at once would both write u_lerp. The fade ends at strength 0, which drops the
	// program.
	node.stopActionByTag(tag_flash);
	node.run(sequence({colorFlashTo(hold, color, color, 0.8, 0.8), colorFlashTo(fade, color, color, 0.8, 0)}), tag_flash);
}

} // namespace game
