#pragma once

#include <vector>

namespace game {

// Where the list of features begins: at the last of the new ones, at a new one that is still locked, or at the first locked one.
// From 1; 0: there is none.
struct PreviewState {
	bool isNew = false, isUnlock = false;
};
int previewStart(const std::vector<PreviewState> &features);

} // namespace game
