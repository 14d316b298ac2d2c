#pragma once

#include <functional>

namespace game {

// Tells which parts of a HintSum can be reached: what waits behind a door that is still closed lights no dot.
//
//	const HintDoor doors{gHintType::CASTLE, [](int hint) { return isOpenFor(hint); }};
struct HintDoor {
	using IsOpen = std::function<bool(int hint)>;
	HintDoor(int sum, IsOpen isOpen);
};

} // namespace game
