#pragma once

#include "engine/base/Enum.h"

// Attributes of a child.
namespace game::PrinceDef::AttributeType {

NAMED(attack);
NAMED(defence);
NAMED(health);
NAMED(critical);
NAMED(criticalDamage);
NAMED(mana);
NAMED(cure);

} // namespace game::PrinceDef::AttributeType
