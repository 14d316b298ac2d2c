/*
 * Enters SourceMgr among the controllers of the EARLY stage.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/SourceMgr.h"

namespace game {

const Controller<SourceMgr> entry{"SourceMgr", Stage::EARLY};

} // namespace game
