#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Windows over the game for developers, drawn anew each frame with Dear ImGui:
//
//	addDebugWindow(*this, "statistics", [this] {
//		ImGui::SetNextWindowSize({400, 300}, ImGuiCond_FirstUseEver);
//		if (ImGui::Begin("Statistics###statistics", &isOpen_))
//			ImGui::Text("battles: %d", battles_);
//		ImGui::End();
//	});
//
// The function is called once a frame until its owner ends or the window is removed; another function under the same key takes
// its place. An error in it is reported and stops no other window. Touches, wheel and keys that a window wants don't reach the
// game. Players' builds are without this folder, so only the developers' screens may use it.
void addDebugWindow(const Owner &owner, std::string key, std::function<void()> draw);
void removeDebugWindow(std::string_view key);

} // namespace engine
