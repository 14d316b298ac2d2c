#pragma once

#include "engine/base/Enum.h"

// Layers of the interface, and the drawing orders of a scene's panel and of a screen.
namespace game {

ENUM(gUILevelSet, floor = 3, background = 10, second, Popup, top = 99, panel);
ENUM(gZOrderDef, scenePanel = 0, basePanel = 100);

} // namespace game
