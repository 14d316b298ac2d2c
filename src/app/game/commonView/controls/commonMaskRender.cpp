/*
 * Draws a hidden node into a texture and shows that texture faded by a mask. commonMaskRender
 * leaves the fading to a shader program on its sprite; commonMaskRender_bak blends mask and
 * picture into a second texture. In both, createMask() hides the source and prepares the sprites,
 * and updateTime() makes the picture, once or at each call of the timer.
 */
#include "app/game/commonView/controls/commonMaskRender.h"

#include "app/common/ShaderUtil.h"
#include "engine/draw/DrawState.h"
#include "engine/node/Director.h"

namespace game {

namespace {

// A node as it stands in its parent: so many points from that one's lower-left corner, in so many pixels each.
Ref<RenderTexture> capture(const Ref<Node> &node, Size size, double density)
{
	// Rounded up so that a broken size loses no edge: 100.3 points at a density of 2 need 201
	// pixels.
	auto target = make<RenderTexture>(int(std::ceil(size.width * density)), int(std::ceil(size.height * density)));
	target->setVirtualViewport({0, 0}, {0, 0, 1, 1}, {0, 0, density, density});
	target->drawOnce(node);
	return target;
}

Size screenSize()
{
	return director().screen().realSize;
}

} // namespace

void commonMaskRender::createMask(const Params &params)
{
	size_ = params.size.value_or(screenSize());
	source_ = params.node;
	source_->setVisible(false);
	// Sprite and program are made once; a later call only changes the source, the size and the
	// timer.
	if (!maskCal_) {
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("spineGradientMask"));
		ZadaDSetProgramStateParam(
			state, Value::list({Value::table({{"attr", "texture"},
											  {"name", "_Mask"},
											  {"value", "SinglePicture/maskTest_01.png"},
											  {"texParam", Value::list({"linear", "linear", "repeat", "repeat"})}}),
								Value::table({{"attr", "float"}, {"name", "_flipY"}, {"value", 1}})}));
		maskCal_ = make<Sprite>();
		maskCal_->setFlippedY(true);
		maskCal_->setProgramState(state);
		node.addChild(maskCal_, 0, "maskCal");
	}
	// A timer from an earlier call must go first, or its handle would be overwritten and it would
	// run on beside the new one.
	stopTimeHandle();
	if (params.needTimer)
		timeHandle_ = node.schedule([this](double) { updateTime(); });
	else
		updateTime();
}

Ref<RenderTexture> commonMaskRender::getSpineRender(const Ref<Node> &spine) const
{
	return capture(spine, size_, director().screen().contentScaleFactor);
}

void commonMaskRender::updateTime()
{
	if (!source_)
		return;
	maskCal_->setTexture(getSpineRender(source_)->getTexture());
	// The texture has size_ times the screen's density in pixels, so the sprite is set to the size
	// in points: at a density of 2, 600 pixels fill 300 points.
	maskCal_->setContentSize(size_);
}

void commonMaskRender::stopTimeHandle()
{
	node.unschedule(std::exchange(timeHandle_, 0));
}

// --- by blending

commonMaskRender_bak::commonMaskRender_bak(Node &on) : View(on), bgLayer_(make<ColorLayer>(Color{255, 255, 255, 255}))
{
	bgLayer_->setVisible(false);
	node.addChild(bgLayer_);
}

void commonMaskRender_bak::createMask(const Params &params)
{
	size_ = params.size.value_or(screenSize());
	source_ = params.node;
	source_->setVisible(false);
	// The mask is made anew on each call, as maskIcon may differ.
	if (maskSprite_)
		maskSprite_->removeFromParent();
	maskSprite_ = make<Sprite>(params.maskIcon);
	maskSprite_->setAnchorPoint({0.5, 0});
	// Overwrites what the target holds, alpha included, instead of mixing with it.
	maskSprite_->setBlendFunc({Blend::one, Blend::zero});
	maskSprite_->setVisible(false);
	double width = maskSprite_->getContentSize().width;
	// Stretched to the full width; a picture without width keeps a scale of 1, which avoids
	// dividing by zero.
	maskSprite_->setScale(width > 0 ? size_.width / width : 1);
	node.addChild(maskSprite_);
	bgLayer_->setContentSize(size_);
	// The opaque layer begins where the mask ends: a mask of 512 by 256 on a width of 1024 is
	// doubled, so the layer starts at 512.
	bgLayer_->setPosition(0, maskSprite_->getContentSize().height * maskSprite_->getScale());
	stopTimeHandle();
	if (params.needTimer)
		timeHandle_ = node.schedule([this](double) { updateTime(); });
	else
		updateTime();
}

Ref<RenderTexture> commonMaskRender_bak::getSpineRender(const Ref<Node> &spine) const
{
	return capture(spine, size_, 1);
}

Ref<RenderTexture> commonMaskRender_bak::maskedSpriteWithSprite(Sprite &textureSprite, const Ref<Sprite> &maskSprite) const
{
	auto target = make<RenderTexture>(int(std::ceil(size_.width)), int(std::ceil(size_.height)));
	auto picture = make<Sprite>(textureSprite.getTexture());
	picture->setFlippedY(true);
	picture->setPosition(size_.width / 2, size_.height / 2);
	// Multiplies the picture by the alpha already in the target, so layer and mask have to be
	// drawn before it. An alpha of 0.25 leaves a quarter of the colour, 0 leaves nothing.
	picture->setBlendFunc({Blend::dstAlpha, Blend::zero});
	maskSprite->setPosition(size_.width / 2, 0);
	target->begin();
	target->draw(bgLayer_);
	target->draw(maskSprite);
	target->draw(picture);
	target->end();
	return target;
}

void commonMaskRender_bak::updateTime()
{
	if (!source_)
		return;
	Ref<Texture> masked = maskedSpriteWithSprite(getSpineRender(source_)->getSprite(), maskSprite_)->getTexture();
	if (!maskCal_) {
		maskCal_ = make<Sprite>(masked);
		maskCal_->setFlippedY(true);
		node.addChild(maskCal_, 0, "maskCal");
	}
	maskCal_->setTexture(masked);
}

void commonMaskRender_bak::stopTimeHandle()
{
	node.unschedule(std::exchange(timeHandle_, 0));
}

} // namespace game
