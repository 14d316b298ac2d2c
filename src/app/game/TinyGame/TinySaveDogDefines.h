#pragma once

#include "engine/base/Enum.h"
#include "engine/physics/PhysicsShape.h"

// What the data files of the line game's stages call things: see docs/smallgames.md.
namespace game::TinySaveDogDefines {

ENUM(EActorType, Node = 1, Sprite);
ENUM(EPhysicsBodyTag, Default = 0, Dog, Wasp, Water, PaintedLine, NormalBlock, Nest);
ENUM(EPhysicsShapeType, Circle = 1, Box, Polygon, EdgeSegment, EdgeBox, EdgePolygon, EdgeChain);

namespace PhysicsMaterial {
inline constexpr engine::PhysicsMaterial Default{0.1, 0.5, 0.5}, Dog{0.78, 0, 0}, Wasp{100, 0, 0}, Line{0.78, 0, 0};
}

} // namespace game::TinySaveDogDefines
