/*
 * Holds one sprite as a part of the widget and stretches it over the widget's size. Loading a
 * picture or adapting takes the size from the picture; setContentSize() ends that. Both ways
 * finish in place().
 */
#include "engine/widget/ImageView.h"

#include "engine/draw/Sprite.h"

namespace engine {

ImageView::ImageView() : ImageView(make<Sprite>()) {}

ImageView::ImageView(const Ref<Sprite> &picture) : picture_(picture)
{
	setAnchorPoint({0.5, 0.5});
	addPart(picture_);
}

ImageView::ImageView(std::string_view picture) : ImageView()
{
	loadTexture(picture);
}
ImageView::~ImageView() = default;

void ImageView::loadTexture(std::string_view picture)
{
	if (picture.empty())
		picture_->setSpriteFrame(Ref<SpriteFrame>());
	else
		picture_->setSpriteFrame(picture);
	setAdapted(adapted_);
}

void ImageView::setContentSize(Size size)
{
	adapted_ = false;
	Widget::setContentSize(size);
	place();
}

void ImageView::setAdapted(bool adapted)
{
	adapted_ = adapted;
	// Widget's version is called by name, because the override here would clear adapted_ again.
	if (adapted && picture_->getSpriteFrame())
		Widget::setContentSize(picture_->getPictureSize());
	place();
}

void ImageView::place()
{
	Size size = getContentSize();
	picture_->setContentSize(size);
	picture_->setPosition(size.width / 2, size.height / 2);
}

void ImageView::copyTo(Node &copy) const
{
	auto &image = static_cast<ImageView &>(copy);
	Ref<Node> picture = picture_->clone();
	// The copy was made with a sprite of its own, which has to go before the clone takes its
	// place.
	image.picture_->removeFromParent(false);
	image.picture_ = static_cast<Sprite *>(picture.get());
	image.addPart(picture);
	Widget::copyTo(copy);
	image.adapted_ = adapted_;
}

} // namespace engine
