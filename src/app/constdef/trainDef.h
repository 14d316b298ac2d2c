#pragma once

#include "app/constdef/produceDef.h"

namespace game::trainDef {

using produceDef::SynthesisType;
namespace ImgAddCount = produceDef::ImgAddCount;

} // namespace game::trainDef
