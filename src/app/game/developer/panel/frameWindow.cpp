/*
 * Opens or closes a debug window with the frame rate, the number of nodes and objects, and the
 * measured zones. zones().isOn is both the switch for measuring and the sign that the window is
 * open, so its two states have to change together.
 */
#include "app/game/developer/panel/frameWindow.h"

#include "app/common/ui/UIMgr.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Zones.h"
#include "engine/debug/DebugGui.h"
#include "engine/node/Director.h"

#include <imgui/imgui.h>

namespace game::developer {

namespace {

constexpr const char *frameWindow = "frames";
constexpr double zonesKept = 5; // seconds
double zonesSince = 0;

int countNodes(const Node &node)
{
	// The node itself counts, so a leaf gives 1 and a node with two leaves gives 3.
	int count = 1;
	for (const Ref<Node> &child : node.getChildren())
		count += countNodes(*child);
	return count;
}

// What has been measured in the last seconds, in milliseconds.
void showZones()
{
	// All figures start anew together after five seconds, so they cover between zero and five
	// seconds, not a sliding span.
	if (double now = ImGui::GetTime(); now - zonesSince > zonesKept) {
		zones().times.clear();
		zonesSince = now;
	}
	for (auto &[name, times] : zones().times)
		ImGui::Text("%6.2f at most, %6.2f in all, %4d x %s %s", times.longest * 1000, times.sum * 1000, times.count, name.data(),
					times.slowest.c_str());
}

} // namespace

void switchFrameWindow()
{
	if (zones().isOn)
		return removeDebugWindow(frameWindow);
	zones().isOn = true;
	auto off = [] { zones().isOn = false; }; // also when the game starts anew
	// The callback owns the guard, so measuring ends when the window's callback is destroyed. That
	// is why the closing branch above doesn't touch isOn. The pointer is shared so that copies of
	// the callback switch off once, with the last of them.
	addDebugWindow(*gUIMgr, frameWindow, [atEnd = std::make_shared<AtEnd<decltype(off)>>(off)] {
		const ImVec2 lowerLeft{0, 1};
		ImGui::SetNextWindowPos({10, ImGui::GetIO().DisplaySize.y - 10}, ImGuiCond_Always, lowerLeft); // no button stands there
		ImGui::Begin("###frames", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
		ImGui::Text("%.1f frames a second", double(ImGui::GetIO().Framerate));
		ImGui::Text("%d nodes, %d objects", countNodes(director().scene()), Object::living());
		showZones();
		ImGui::End();
	});
}

} // namespace game::developer
