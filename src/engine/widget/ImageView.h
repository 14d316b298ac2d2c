#pragma once

#include "engine/widget/Widget.h"

namespace engine {

class Sprite;

// A picture that can be touched. Its size is the picture's, or stays as it has been set.
class ImageView : public Widget {
public:
	ImageView();
	explicit ImageView(std::string_view picture);
	~ImageView() override;
	const char *kind() const override { return "ImageView"; }

	void loadTexture(std::string_view picture); // "": none
	const Ref<Sprite> &getRenderer() const { return picture_; }
	void setContentSize(Size size) override; // no longer follows the picture
	using Node::setContentSize;
	void setAdapted(bool adapted);
	bool isAdapted() const { return adapted_; }

protected:
	explicit ImageView(const Ref<Sprite> &picture);
	virtual void place(); // the picture in the widget
	Ref<Node> makeClone() const override { return make<ImageView>(); }
	void copyTo(Node &copy) const override;

private:
	Ref<Sprite> picture_;
	bool adapted_ = true;
};

} // namespace engine
