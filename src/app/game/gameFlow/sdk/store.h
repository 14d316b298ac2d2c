#pragma once

namespace game {

bool hasStore(); // a machine without one sells nothing; developers have one that always pays

// All that this system's page offers now would have to be bought, and the machine has no store.
bool lacksStore(int systemID);

} // namespace game
