#pragma once

#include "engine/draw/ClippingNode.h"
#include "engine/draw/RenderTexture.h"

// Pictures of the screen, round ones, shade with a hole in it, pictures that can be pressed, and things that shine.
namespace game {

struct ScreenShot {
	double sampleScale = 1; // so many times smaller than the screen
	double blurRadius = 8;
	int sampleNum = 5;   // points on each side that the blur looks at, up to 8
	bool isBlur = false; // whenever it is drawn
};
Ref<RenderTexture> ZadaDCreateScreenShot(const ScreenShot &how); // in the middle of the screen
Ref<RenderTexture> ZadaDCreateBlurScreenShot();                  // blurred once and for all

// A picture of a node, such as a figure, in its place and above it; the node is hidden. updateRTT() takes it anew.
Ref<RenderTexture> ZadaDCreateSpineRTT(const Ref<Node> &node);
void updateRTT(RenderTexture &picture, const Ref<Node> &node);

// Only what lies in a circle about the picture's middle is shown; without a radius it is as wide as the picture. A picture that
// stands somewhere goes, and its copy stands clipped in its place.
struct CircleClip {
	Ref<ClippingNode> clip;
	Ref<Sprite> picture;
};
CircleClip ZadaDClipCircleImg(const std::string &picture, std::optional<double> radius = {});
CircleClip ZadaDClipCircleImg(const Ref<Sprite> &picture, std::optional<double> radius = {});

// The whole screen in shade but for a round hole, in points of the screen.
Ref<ClippingNode> ZadaDCreateClipNode(Point hole = {480, 650}, double radius = 100);
// A picture's shape as a shade, in the middle of the screen: where the picture is clear, the screen is seen.
Ref<Sprite> ZadaDCreateMaskSprite(const std::string &mask);

// A picture that is a button, for what has no layout: it pales while it is pressed, and a movable one follows the finger.
struct SpriteButton {
	std::string name = {}; // written on it
	bool movable = false;
	std::function<void(Node &button)> listener = {}; // clicked
};
Ref<Sprite> ZadaDCreateButton(const std::string &picture, SpriteButton options = {});

// Adds its light to what lies behind it.
void ZadaDMixtureGLONE(const Ref<Node> &target);
void ZadaDMixtureGLONEByParent(const Node &target); // pictures and particles called "G_..." below plain nodes
void ZadaDSetNodeArrayAdditive(const NodeList &nodeArray, bool cascaded = false); // pictures and streaks; cascaded: and all below

} // namespace game
