#pragma once

#include "engine/draw/ColorLayer.h"
#include "engine/draw/RenderTexture.h"
#include "engine/node/View.h"

namespace game {

// Shows another node through a mask along which it fades: a figure whose lower part goes. The node itself is hidden, and stays
// so. Screens mostly give the node a mask of its own instead: setMask() in engine/node/Node.h.
//
//	auto faded = make<Node>();
//	faded->as<commonMaskRender>()->createMask({.node = figure, .needTimer = true});
class commonMaskRender : public View {
public:
	using View::View;
	struct Params {
		std::optional<Size> size =
			{}; // of what is seen, from the lower-left corner of the node's parent; as large as the screen unless set
		Ref<Node> node = {};
		bool needTimer = false; // drawn anew each frame; else it stands still
	};
	void createMask(const Params &params); // also with another node
	void updateTime();
	Ref<RenderTexture> getSpineRender(const Ref<Node> &spine) const; // as it stands now
	void stopTimeHandle();

private:
	Ref<Node> source_;
	Size size_;
	Ref<Sprite> maskCal_;
	Scheduler::Handle timeHandle_ = 0;
};

// The same by blending: above the mask's picture the node is whole, beside it nothing is seen.
class commonMaskRender_bak : public View {
public:
	explicit commonMaskRender_bak(Node &node);
	struct Params {
		std::optional<Size> size = {};
		Ref<Node> node = {};
		bool needTimer = false;
		std::string maskIcon = "SinglePicture/maskTest_01.png"; // stands at the lower edge, as wide as the size
	};
	void createMask(const Params &params);
	void updateTime();
	Ref<RenderTexture> getSpineRender(const Ref<Node> &spine) const;
	Ref<RenderTexture> maskedSpriteWithSprite(Sprite &textureSprite, const Ref<Sprite> &maskSprite) const;
	void stopTimeHandle();

private:
	Ref<Node> source_;
	Size size_;
	Ref<ColorLayer> bgLayer_;
	Ref<Sprite> maskSprite_, maskCal_;
	Scheduler::Handle timeHandle_ = 0;
};

} // namespace game
