#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/node/View.h"

namespace game {

// What a banner's cloth shows: its pattern, and all that is written on it, drawn into one picture each frame, so that it can
// follow the cloth's folds. The node that it stands on is hidden; it only feeds the picture.
class CollectPageContent : public View {
public:
	static constexpr Size size{200, 430}; // of the cloth, in points

	explicit CollectPageContent(Node &content);
	void setPattern(const std::string &picture);
	void draw();
	const Ref<engine::Texture> &texture() const { return picture_->getTexture(); } // upside down

private:
	Ref<Node> holder_ = make<Node>();
	Ref<engine::RenderTexture> picture_;
};

} // namespace game
