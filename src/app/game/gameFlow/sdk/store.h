#pragma once

namespace game {

// All that this system's page offers now would have to be bought, and the machine has no store.
bool lacksStore(int systemID);

} // namespace game
