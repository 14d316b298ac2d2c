/*
 * Tints a node through a shader program, for a moment or over time, and can let it dissolve.
 * playColorFlash chains two colorFlashTo actions, and these call setColorFlash at each progress.
 * The effect lives in the node's program state, so flash and dissolve replace each other.
 */
#include "app/game/commonView/effects/colorFlash.h"

#include "engine/draw/Pictures.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

constexpr int tag_flash = 1231;

void setColorFlash(Node &node, Color color, double strength)
{
	// No strength takes the program state off the node, which is how a fade to 0 cleans up after
	// itself.
	if (strength <= 0)
		return node.setProgramState({});
	Ref<Program> program = director().pictures().programNamed("flashColor");
	Ref<ProgramState> state = node.getProgramState();
	// A state that already belongs to this program is used again, so a running flash doesn't make
	// a new one at each progress.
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
			// The cast cuts off fractions: halfway from 0 to 255 is 127.
			auto between = [&](double a, double b) { return static_cast<uint8_t>(lerp(a, b, fraction)); };
			setColorFlash(node, {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b)},
						  lerp(strength, strengthTo, fraction));
		};
	});
}

Ref<Action> dissolveAway(double seconds)
{
	return change(seconds, [](Node &node) -> Progress {
		auto state = make<ProgramState>(director().pictures().programNamed("crumble"));
		state->set("u_glow", std::array<float, 3>{1, 0.6f, 1});
		node.setProgramState(state);
		return [state](double fraction) { state->set("u_amount", static_cast<float>(fraction)); };
	});
}

void playColorFlash(Node &node, Color color, double hold, double fade)
{
	constexpr double strength = 0.15; // they come many times a second, and a brighter one could give somebody a fit
	// A flash that is still running would go on writing its own colour and strength beside the new
	// one.
	node.stopActionByTag(tag_flash);
	node.run(sequence({colorFlashTo(hold, color, color, strength, strength), colorFlashTo(fade, color, color, strength, 0)}),
			 tag_flash);
}

} // namespace game
