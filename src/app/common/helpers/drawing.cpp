/*
 * Captures the screen or a node into textures, cuts pictures into circles, and makes shades,
 * simple buttons and glowing blends. The captures rely on order: a node is shown, moved, drawn,
 * put back and hidden, with its picture standing in for it. Clipping draws a circle as the stencil
 * and hangs the content beneath the clip. The blend helpers differ in how they choose nodes, but
 * all end in ZadaDMixtureGLONE.
 */
#include "app/common/helpers/drawing.h"

#include "app/common/ShaderUtil.h"
#include "app/common/ui/BlurBackground.h"
#include "app/common/util/nodes.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/MotionStreak.h"
#include "engine/draw/Particles.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

#include <typeinfo>

namespace game {

Ref<RenderTexture> ZadaDCreateScreenShot(const ScreenShot &how)
{
	Size screen = director().screen().realSize;
	// A larger sampleScale means a smaller texture: 2 turns a screen 1280 wide into 640.
	auto shot = RenderTextureUtil::createScreenshotRenderTexture(int(screen.width / how.sampleScale),
																 int(screen.height / how.sampleScale));
	if (how.isBlur) {
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("blur"));
		state->set("resolution", std::array{float(screen.width), float(screen.height)});
		state->set("blurRadius", float(how.blurRadius));
		state->set("sampleNum", float(how.sampleNum));
		// The blur belongs to the sprite, not to the texture: the stored pixels stay sharp and are
		// blurred whenever the sprite is drawn.
		shot->getSprite().setProgramState(state);
	}
	return shot;
}

Ref<RenderTexture> ZadaDCreateBlurScreenShot()
{
	auto shot = ZadaDCreateScreenShot({.blurRadius = 10, .isBlur = true});
	auto blurred = RenderTextureUtil::createFullScreenRenderTexture(shot->getTexture()->width(), shot->getTexture()->height());
	// Drawing the blurred sprite once into a second texture fixes the result there, so showing it
	// later costs no more blurring.
	blurred->drawOnce(shot);
	return blurred;
}

Ref<RenderTexture> ZadaDCreateSpineRTT(const Ref<Node> &node)
{
	constexpr int above = 10;
	Rect box = node->cascadeBox();
	// Rounded up so that a fraction of a pixel at the edge is not cut off. Later calls of
	// updateRTT keep this size, even if the node's box has grown.
	auto picture = make<RenderTexture>(int(std::ceil(box.width)), int(std::ceil(box.height)));
	if (Node *parent = node->getParent())
		parent->addChild(picture, above);
	updateRTT(*picture, node);
	return picture;
}

void updateRTT(RenderTexture &picture, const Ref<Node> &node)
{
	// The previous update left the node hidden, and it must be visible to be drawn.
	node->setVisible(true);
	Rect box = node->cascadeBox();
	Point place = node->getPosition();
	// Brings the box's lower left corner to the texture's origin: with the box at (30, 40), a node
	// at (50, 60) is drawn at (20, 20). The box is measured before this move because the picture
	// is placed by it afterwards.
	node->setPosition(place - Point{box.x, box.y});
	picture.drawOnce(node);
	node->setPosition(place);
	node->setVisible(false);
	picture.setPosition(box.centre());
}

// --- circles

static CircleClip clipped(const Ref<Sprite> &picture, std::optional<double> radius)
{
	auto circle = make<DrawNode>();
	Size size = picture->getContentSize();
	Point anchor = picture->getAnchorPoint();
	// The sprite stands at the clip's origin, so its middle depends on its anchor: 0 for anchor
	// 0.5, and 50 for anchor 0 at width 100 and scale 1. The default radius is half the width
	// before scaling.
	Point middle{size.width * (0.5 - anchor.x) * picture->getScaleX(), size.height * (0.5 - anchor.y) * picture->getScaleY()};
	circle->dot(middle, radius.value_or(size.width / 2), {});
	CircleClip made{make<ClippingNode>(circle), picture};
	made.clip->addChild(picture, 0);
	return made;
}

CircleClip ZadaDClipCircleImg(const std::string &picture, std::optional<double> radius)
{
	return clipped(make<Sprite>(picture), radius);
}

CircleClip ZadaDClipCircleImg(const Ref<Sprite> &picture, std::optional<double> radius)
{
	// The clip gets a copy; it takes over the original's position, parent and z-order, so the copy
	// itself goes to zero. These are read before the original leaves its parent.
	Ref<Sprite> copy{static_cast<Sprite *>(picture->clone().get())};
	copy->setPosition(0, 0);
	CircleClip made = clipped(copy, radius);
	made.clip->setPosition(picture->getPosition());
	if (Node *parent = picture->getParent())
		parent->addChild(made.clip, picture->getLocalZOrder());
	picture->removeFromParent();
	return made;
}

// --- shade

Ref<ClippingNode> ZadaDCreateClipNode(Point hole, double radius)
{
	auto circle = make<DrawNode>();
	circle->dot(hole, radius, {});
	auto clip = make<ClippingNode>(circle);
	// Inverted, the circle becomes the one place where the shade is not drawn.
	clip->setInverted(true);
	auto shade = make<ColorLayer>(Color{0, 0, 0, 150}, director().screen().realSize);
	shade->setAnchorPoint({0, 0});
	clip->addChild(shade);
	return clip;
}

Ref<Sprite> ZadaDCreateMaskSprite(const std::string &mask)
{
	auto shade = make<Sprite>(mask);
	shade->setColor({0, 0, 0, 255});
	shade->setOpacity(200);
	shade->setPosition(director().screen().centre());
	return shade;
}

Ref<Sprite> ZadaDCreateButton(const std::string &picture, SpriteButton options)
{
	constexpr double pale = 128;
	auto button = make<Sprite>(picture);
	if (!options.name.empty()) {
		auto text = make<Label>(options.name);
		text->setTextColor({0, 0, 0, 255});
		text->setPosition(util::centerNode(button));
		button->addChild(text);
	}
	// Shared because the last touch point has to outlive this function and last from one touch
	// event to the next.
	auto finger = std::make_shared<Point>();
	util::addTouch(
		*button,
		[finger, options = std::move(options)](Node &pressed, TouchPhase phase, Point world) {
			bool isOver = phase == TouchPhase::ended || phase == TouchPhase::cancelled;
			pressed.setOpacity(isOver ? 255 : pale);
			// Both points are converted to the parent's space before they are subtracted, so a
			// scaled parent does not change how far the button follows. The finger is stored in
			// every phase, which makes the first move count from where the touch began.
			if (Node *parent = pressed.getParent(); parent && phase == TouchPhase::moved && options.movable)
				pressed.setPosition(pressed.getPosition() + parent->toNode(world) - parent->toNode(*finger));
			*finger = world;
			// A cancelled touch restores the opacity but does not call the listener.
			if (phase == TouchPhase::ended && options.listener)
				options.listener(pressed);
		},
		true);
	return button;
}

// --- light

void ZadaDMixtureGLONE(const Ref<Node> &target)
{
	if (!target)
		return;
	const Look *look = target->ownLook();
	// Where opacity does not modify the colour, the blend itself must weigh the source by its
	// alpha, or faded parts would shine at full strength.
	target->setBlendFunc(!look || look->opacityModifiesColor ? Blend::additive() : Blend{Blend::srcAlpha, Blend::one});
}

void ZadaDMixtureGLONEByParent(const Node &target)
{
	for (auto &child : target.getChildren()) {
		// The exact type is meant: only plain nodes are searched further, so children of sprites,
		// widgets and other derived nodes are not reached.
		if (typeid(*child) == typeid(Node))
			ZadaDMixtureGLONEByParent(*child);
		else if ((child->getName() == "G" || child->getName().starts_with("G_")) &&
				 (dynamic_cast<Sprite *>(child.get()) || dynamic_cast<ParticleSystem *>(child.get())))
			ZadaDMixtureGLONE(child);
	}
}

void ZadaDSetNodeArrayAdditive(const NodeList &nodeArray, bool cascaded)
{
	// Names do not matter here, unlike in ZadaDMixtureGLONEByParent, and cascading enters nodes of
	// every type.
	for (auto &node : nodeArray)
		if (dynamic_cast<Sprite *>(node.get()) || dynamic_cast<MotionStreak *>(node.get()))
			ZadaDMixtureGLONE(node);
	if (cascaded)
		for (auto &node : nodeArray)
			ZadaDSetNodeArrayAdditive(node->getChildren(), true);
}

} // namespace game
