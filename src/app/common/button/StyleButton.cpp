/*
 * Titles a layout's button and, for BLUE, gives it pictures, a click handler and a glow that hides
 * from the start of a touch until it ends or is cancelled.
 */
#include "app/common/button/StyleButton.h"

#include "app/common/localized/i18n.h"
#include "engine/widget/Button.h"

namespace game {

StyleButton::StyleButton(Node &button) : View(button) {}

void StyleButton::init(std::function<void()> backHandle, const Value &btnName, ButtonStyle style)
{
	// Unchecked cast: the node given to the constructor must be a Button.
	auto &button = static_cast<Button &>(node);
	button.setLocalTitleText(btnName ? btnName : i18nt(160003));
	if (style != ButtonStyle::BLUE)
		return;
	button.loadTextures("btn_public_03.png", "btn_public_02.png");
	button.setTouchEvent([this](Button &, TouchPhase phase) {
		child("btnLoopAni")->setVisible(phase == TouchPhase::ended || phase == TouchPhase::cancelled);
	});
	button.setClickCallback(std::move(backHandle), "sound_common_button");
}

} // namespace game
