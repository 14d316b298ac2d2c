/*
 * Adds a background sprite to a text field and translates the field's events into those of the
 * edit listener. The two overridden hooks, tellText() and onReturn(), both end in tellEdit().
 */
#include "engine/widget/EditBox.h"

#include "engine/draw/Sprite.h"

namespace engine {

EditBox::EditBox(Size size, std::string_view backgroundPicture) : TextField(size)
{
	setBackground(backgroundPicture);
}
EditBox::~EditBox() = default;

void EditBox::setBackground(std::string_view picture)
{
	if (!background_) {
		background_ = make<Sprite>();
		background_->setAnchorPoint({0, 0});
		addPart(background_, true);
	}
	if (picture.empty())
		background_->setSpriteFrame(Ref<SpriteFrame>());
	else
		background_->setSpriteFrame(picture);
	background_->setContentSize(getContentSize());
}

void EditBox::setContentSize(Size size)
{
	TextField::setContentSize(size);
	if (background_)
		background_->setContentSize(size);
}

void EditBox::tellText(TextFieldEvent event)
{
	TextField::tellText(event);
	// A listener told by the base may have disposed the box. Events other than attached and
	// detached count as changed.
	if (alive())
		tellEdit(event == TextFieldEvent::attached   ? EditBoxEvent::began
				 : event == TextFieldEvent::detached ? EditBoxEvent::ended
													 : EditBoxEvent::changed);
}

void EditBox::onReturn()
{
	// Told first, so the listener hears of the return before the keyboard is closed.
	tellEdit(EditBoxEvent::returned);
	if (alive())
		closeKeyboard();
}

void EditBox::tellEdit(EditBoxEvent event)
{
	if (auto callback = editCallback_) // it may replace itself
		callback(*this, event);
}

void EditBox::onDispose()
{
	editCallback_ = nullptr;
	TextField::onDispose();
}

void EditBox::copyTo(Node &copy) const
{
	auto &box = static_cast<EditBox &>(copy);
	// The constructor makes the sprite even without a picture, so the copy has one to receive the
	// frame.
	box.background_->setSpriteFrame(background_->getSpriteFrame());
	TextField::copyTo(copy);
}

} // namespace engine
