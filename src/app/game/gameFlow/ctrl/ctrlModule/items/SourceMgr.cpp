#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"

namespace game {

const Controller<SourceMgr> entry{"SourceMgr", Stage::EARLY};

} // namespace game
