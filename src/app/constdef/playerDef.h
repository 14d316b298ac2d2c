/*
 * Numbers the kinds of word, surname, male and female, from 1.
 */
#pragma once

#include "engine/base/Enum.h"

namespace game::playerDef {

ENUM(WordType, SURNAME = 1, MALE, FEMALE);

} // namespace game::playerDef
