#pragma once

#include "engine/base/Value.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/Particles.h"

#include <map>
#include <optional>
#include <vector>

// Lights, particles and small motions that screens put on buttons, icons and figures. Effects of a layout's own timeline
// are played with ZadaDPlayCreatorAnim.
namespace game {

// The hourglass beside a time left turns again and again. Labels that count (TimeText, LiveText) turn theirs by themselves.
void ZadaDShowCountDownIconAni(const Ref<Node> &icon);
void turnHourglassBeside(const Node &label); // every hourglass under the same parent

// Fades out and in, for ever; with both opacities between these.
struct Blink {
	double fadeIn = 1, fadeOut = 1, delay = 0.5;
	std::optional<double> beginOpacity = {}, endOpacity = {};
};
void ZadaDFadeINOUT(const Ref<Node> &node, const Blink &options = {});

// --- several particle systems and layouts as one node
struct EffectEntry {
	std::string plist = {};    // of a particle system, or
	std::string fileName = {}; // a layout
	Point pos = {}, scale = {1, 1};
	double rotate = 0;
	int zorder = 0;
	ParticleSystem::PositionType posType = ParticleSystem::PositionType::relative;
	double delay = 0;           // before it begins
	std::optional<int> tp = {}; // how many particles; else the file's number times tpScale
	double tpScale = 1;
	std::string name = {};
	std::optional<Blend> blend = {};   // else its own
	std::optional<bool> autocull = {}; // whether it draws nothing while it lies outside the picture
	std::string shader = {};           // a GPU program by its name...
	Value param = {};                  // ...and its settings, as ZadaDSetProgramStateParam takes them
};
Ref<Node> ZadaDCreateEffectNode(const std::vector<EffectEntry> &entries, const std::string &folder = "particle/",
								bool autoRemoveOnFinish = false);
void ZadaDResetEffectNode(const Node &container);                             // begins again from nothing
void ZadaDStopEffectNode(const Node &container);                              // what flies flies on
void ZadaDSetParticleAutoCull(const NodeList &nodes, bool culls);             // of particles and meshes
void ZadaDResetEffectTime(const Ref<ParticleSystem> &system, double seconds); // begins again each time they have passed

// The same on the bones of a figure in space (loadModel), which they follow. A group is made once, and later only shown again.
using BoneEffects = std::map<std::string, std::vector<EffectEntry>>; // by the bones' names; lengths in the figure's units
void ZadaDCreatePuEffect(Node &figure, const BoneEffects &effects, const std::string &group = "default");
void ZadaDCreatePuEffectGroups(Node &figure, const std::vector<std::string> &groups,
							   const std::map<std::string, BoneEffects> &effects); // those groups, by their names
void VellHidePuEffect(Node &figure, const std::vector<std::string> &groups, bool removes = false);

// --- effects that are always the same
void ZadaDCreateFireEffectNode(const Ref<Node> &left,
							   const Ref<Node> &right);  // a brazier's flames on each; nothing unless there are both
void ZadaDRechargeBtnEffect(Node &button);               // glitters, once and for all
Ref<Node> ZadaDGetFightingEffect(bool hasSparks = true); // two swords that strike each other again and again

// A jet of fire that comes and goes.
struct JetFire {
	Ref<Node> node;
	void fadeIn(double seconds) const;
	void fadeOut(double seconds) const;
};
JetFire ZadaDGetCommonJetFireNode(bool isMirrored = false);

// A diamond about its parent's origin, half as high as it is wide, as it marks a place on the ground. An animated one glows, or
// draws itself anew every two seconds.
Ref<Node> ZadaDCreateDiamondNode(double width, bool isAnimated);
Ref<Node> ZadaDCreateActionDiamondNode(double width, bool isAnimated, Color color = {255, 255, 255, 255});

// --- motions
// Runs around an ellipse about its parent's origin, a turn in 2 / speed seconds.
struct EllipseRun {
	double a = 0, b = 0; // half its width and height
	bool clockwise = false;
	double speed = 1;
};
Ref<Node> ZadaDCreateEllipseRunNode(const Ref<Node> &runner, const EllipseRun &options);

// A finger that shows where to tap.
struct Finger {
	bool hideEffect = false, stopAction = false, hideFinger = false;
	int times = 0; // after so many taps it goes; 0: never
};
Ref<Node> ZadaDFingerAction(const Finger &options = {});

} // namespace game
