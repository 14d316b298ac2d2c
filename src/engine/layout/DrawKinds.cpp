/*
 * Makes colour layers, 3D worlds, clipping nodes, particles and motion streaks known to layouts by
 * name. The constants do this as they are initialised, and nothing here refers to them afterwards.
 * Each set() ties the name of a setting to a function that applies the value to a finished node.
 */
#include "engine/draw/ClippingNode.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Kinds.h"
#include "engine/space/World3D.h"

// Colour layers, stencils, effects and worlds in layouts.
namespace engine {

namespace {

// A single colour fills both ends of the gradient, because the reader for colour pairs repeats it.
const auto layer =
	layoutKind<ColorLayer>("ColorLayer", "Widget").set("ground", [](ColorLayer &l, std::pair<Color, Color> colors) {
		l.setGradient(colors.first, colors.second);
	});

const auto world = layoutKind<World3D>("World3D");

const auto clipping =
	layoutKind<ClippingNode>("ClippingNode")
		.set("stencil",
			 [](ClippingNode &n, const std::string &picture) { n.setStencil(make<Sprite>(picture)), n.setAlphaThreshold(0.1); })
		.set("inverted", [](ClippingNode &n, bool inverted) { n.setInverted(inverted); });

const auto particles = layoutKind<ParticleSystem>("Particles")
						   .set("file", [](ParticleSystem &p, const std::string &file) { p.setEmitterNamed(file); })
						   .set("count", [](ParticleSystem &p, int count) { p.setTotalParticles(count); })
						   .set("delay", [](ParticleSystem &p, double seconds) { p.startAfter(seconds); });

// The frame is looked up when the setting is applied to a streak, not when its text is read.
const auto streak = layoutKind<MotionStreak>("MotionStreak")
						.set("fade", [](MotionStreak &s, double seconds) { s.setFadeTime(seconds); })
						.set("width", [](MotionStreak &s, double width) { s.setWidth(width); })
						.set("picture", [](MotionStreak &s, const std::string &name) { s.setPicture(frameNamed(name)); });

} // namespace

} // namespace engine
