#pragma once

#include "engine/widget/TextField.h"

namespace engine {

class Sprite;

enum class EditBoxEvent { began, changed, ended, returned };

// A text field in a frame. Its listener hears of the whole edit: began, changed with each key, returned when
// enter was pressed, ended.
class EditBox : public TextField {
public:
	explicit EditBox(Size size = {200, 40}, std::string_view backgroundPicture = {});
	~EditBox() override;
	const char *kind() const override { return "EditBox"; }

	void setBackground(std::string_view picture); // stretched to the box; "": none
	const Ref<Sprite> &getBackground() const { return background_; }
	void setContentSize(Size size) override;
	using Node::setContentSize;
	// One listener, called for what the player does, not for setString().
	void addEditBoxEventListener(std::function<void(EditBox &, EditBoxEvent)> callback) { editCallback_ = std::move(callback); }

protected:
	void tellText(TextFieldEvent event) override;
	void onReturn() override;
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<EditBox>(); }
	void copyTo(Node &copy) const override;

private:
	void tellEdit(EditBoxEvent event);

	Ref<Sprite> background_;
	std::function<void(EditBox &, EditBoxEvent)> editCallback_;
};

} // namespace engine
