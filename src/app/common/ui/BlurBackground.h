#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/node/View.h"

namespace game {

class basePanel;

// Behind a screen: a blurred copy of the views that it covers, with a black veil when that is asked for.
class BlurBackground : public Node {
public:
	explicit BlurBackground(bool blackBlur = true);

	// Draws the copy anew: all visible views of the back stack but its top, then the source with its bars.
	void customRender(const ViewRef<basePanel> &source);
	void hideBackground(); // the copy, not the veil; until the next drawing

protected:
	virtual void blur() const;
	Ref<RenderTexture> copy_;

private:
	void renderCapture();
	bool onRendering_ = false;
};

// The same as a pane of frosted glass: only within the sprite, which may be a nine-slice, and darker if asked for.
class MaskBlurBackground : public BlurBackground {
public:
	explicit MaskBlurBackground(const Ref<Sprite> &mask, double blackValue = 1); // 0: black

private:
	void blur() const override;
};

// Pictures of what is on the screen.
namespace RenderTextureUtil {
Ref<RenderTexture> createFullScreenRenderTexture(int width, int height); // that covers the screen
Ref<RenderTexture> createScreenshotRenderTexture(int width, int height);
Ref<RenderTexture> createBlurScreenshot(double downScale = 4);
} // namespace RenderTextureUtil

} // namespace game
