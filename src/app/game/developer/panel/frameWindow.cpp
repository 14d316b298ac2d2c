#include "app/game/developer/panel/frameWindow.h"

#include "app/common/ui/UIMgr.h"
#include "engine/debug/DebugGui.h"
#include "engine/node/Director.h"

#include <imgui/imgui.h>

namespace game::developer {

namespace {

constexpr const char *frameWindow = "frames";
bool isFrameWindowOpen = false;

int countNodes(const Node &node)
{
	int count = 1;
	for (const Ref<Node> &child : node.getChildren())
		count += countNodes(*child);
	return count;
}

} // namespace

void switchFrameWindow()
{
	if (isFrameWindowOpen)
		removeDebugWindow(frameWindow);
	else
		addDebugWindow(*gUIMgr, frameWindow, [] {
			ImGui::SetNextWindowPos({10, ImGui::GetIO().DisplaySize.y - 80}, ImGuiCond_FirstUseEver); // no button stands there
			ImGui::Begin("###frames", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
			ImGui::Text("%.1f frames a second", double(ImGui::GetIO().Framerate));
			ImGui::Text("%d nodes, %d objects", countNodes(director().scene()), Object::living());
			ImGui::End();
		});
	isFrameWindowOpen = !isFrameWindowOpen;
}

} // namespace game::developer
