#pragma once

#include "engine/widget/PressLook.h"
#include "engine/widget/Widget.h"

#include <array>

namespace engine {

class Sprite;

// A box with a tick that a tap sets and clears.
class CheckBox : public Widget {
public:
	enum Part { background, backgroundPressed, cross, backgroundDisabled, crossDisabled };

	CheckBox();
	explicit CheckBox(std::string_view backgroundPicture, std::string_view crossPicture);
	~CheckBox() override;
	const char *kind() const override { return "CheckBox"; }

	void loadTexture(Part part, std::string_view picture); // "": none
	const Ref<Sprite> &getRenderer(Part part);             // made when it is asked for the first time
	void setSelected(bool selected);                       // tells nobody
	bool isSelected() const { return selected_; }
	// One listener: what the player has done.
	void addEventListener(std::function<void(CheckBox &, bool selected)> callback) { callback_ = std::move(callback); }
	void setContentSize(Size size) override;
	using Node::setContentSize;

protected:
	bool liftedOn(const Touch &touch) const override;
	void onTouch(TouchPhase phase, const Touch &touch) override;
	void onEnabled() override { showState(); }
	void onExit() override { pressLook_.settle(); }
	void onDispose() override;
	Ref<Node> makeClone() const override { return make<CheckBox>(); }
	void copyTo(Node &copy) const override;

private:
	void showState();

	std::array<Ref<Sprite>, 5> pictures_;
	std::function<void(CheckBox &, bool)> callback_;
	PressLook pressLook_;
	double switchedAt_ = -1e9;
	bool selected_ = false, down_ = false;
};

} // namespace engine
