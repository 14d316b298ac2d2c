#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"

namespace game {

const Controller<SourceMgr> sourceMgrEntry{"SourceMgr", Stage::EARLY};

} // namespace game
