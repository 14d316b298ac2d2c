#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/media/Skeleton.h"
#include "engine/node/View.h"

namespace game {

// What a banner's cloth shows: its own picture, and all that is written on it, drawn into one texture each frame. The cloth is
// drawn with that texture, so the writing follows its folds. The node that this stands on is hidden; it only feeds the texture.
class CollectPageContent : public View {
public:
	explicit CollectPageContent(Node &content);
	void extend(const Ref<engine::Skeleton> &flag, const std::string &file); // and what it is made of

private:
	void draw();
	void followPage();

	static constexpr double side = 512; // of the texture, in points and pixels
	Ref<Node> holder_ = make<Node>(), board_ = make<Node>();
	Ref<Sprite> page_ = make<Sprite>();
	Ref<engine::RenderTexture> picture_ = make<engine::RenderTexture>(int(side), int(side));
	Ref<engine::Skeleton> flag_;
	std::string file_;
};

} // namespace game
