#pragma once

#include "engine/draw/ClippingNode.h"
#include "engine/draw/RenderTexture.h"

// Pictures of the screen, round pictures, and things that shine.
namespace game {

struct ScreenShot {
	double sampleScale = 1;    // so many times smaller than the screen
	double blurRadius = 8;
	bool isBlur = false;       // whenever it is drawn
};
Ref<RenderTexture> ZadaDCreateScreenShot(const ScreenShot &how); // in the middle of the screen
Ref<RenderTexture> ZadaDCreateBlurScreenShot();                  // blurred once and for all

// Only what lies in a circle about the picture's middle is shown; without a radius it is as wide as the picture. A picture that
// stands somewhere goes, and its copy stands clipped in its place.
struct CircleClip {
	Ref<ClippingNode> clip;
	Ref<Sprite> picture;
};
CircleClip ZadaDClipCircleImg(const std::string &picture, std::optional<double> radius = {});
CircleClip ZadaDClipCircleImg(const Ref<Sprite> &picture, std::optional<double> radius = {});

// Adds its light to what lies behind it.
void ZadaDMixtureGLONE(const Ref<Node> &target);
void ZadaDMixtureGLONEByParent(const Node &target); // pictures and particles called "G_..." below plain nodes
void ZadaDSetNodeArrayAdditive(const NodeList &nodeArray, bool cascaded = false); // pictures and streaks; cascaded: and all below

} // namespace game
