#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"

#include <functional>

namespace game {

// Gives a layout's button the game's blue look: its own pictures while it is pressed and not, and a glow, its child
// "btnLoopAni", that rests meanwhile.
class StyleButton : public View {
public:
	enum class ButtonStyle { BLUE = 1 };

	explicit StyleButton(Node &button);
	void init(std::function<void()> backHandle, const Value &btnName = {}, ButtonStyle style = ButtonStyle::BLUE);
};

} // namespace game
