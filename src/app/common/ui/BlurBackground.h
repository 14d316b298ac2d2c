#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/node/View.h"

namespace game {

class basePanel;

// Behind a screen: a blurred copy of the views that it covers, with a black veil when that is asked for.
class BlurBackground : public engine::Node {
public:
	explicit BlurBackground(bool blackBlur = true);

	// Draws the copy anew: all visible views of the back stack but its top, then the source with its bars.
	void customRender(const engine::ViewRef<basePanel> &source);
	void hideBackground(); // the copy, not the veil; until the next drawing

private:
	void renderCapture();
	bool onRendering_ = false;
	engine::Ref<engine::RenderTexture> copy_;
};

} // namespace game
