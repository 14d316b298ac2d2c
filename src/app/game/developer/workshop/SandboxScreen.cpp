/*
 * Keeps a stage in the middle of the screen for a subclass to fill, and a debug window beside it.
 * resetGame() removes the old stage before initStage() fills the new one. The window is added only
 * if setWindow() gave a title before the screen is entered.
 */
#include "app/game/developer/workshop/SandboxScreen.h"

#include "engine/debug/DebugGui.h"
#include "engine/node/Director.h"

#include <imgui/imgui.h>

namespace game::developer {

SandboxScreen::SandboxScreen(Node &layout) : testPanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	on("btnReset", [this] { resetGame(); });
}

void SandboxScreen::onEnterOther()
{
	testPanel::onEnterOther();
	resetGame();
	if (!title_.empty())
		addDebugWindow(scope(), "func_name_" + _name, [this] {
			ImVec2 room = ImGui::GetIO().DisplaySize;
			ImGui::SetNextWindowPos({10, 90}, ImGuiCond_FirstUseEver);
			ImGui::SetNextWindowSize({room.x - 20, float(height_)}, ImGuiCond_FirstUseEver);
			if (ImGui::Begin(title_.c_str()))
				window();
			// ImGui wants End() after each Begin(), even one that returned false.
			ImGui::End();
		});
}

void SandboxScreen::resetGame()
{
	if (nodeStageRoot)
		nodeStageRoot->removeFromParent();
	nodeStageRoot = make<Node>();
	Size screen = director().screen().realSize;
	nodeStageRoot->setPosition(node.toNode({screen.width / 2, screen.height / 2}));
	node.addChild(nodeStageRoot, 1, "nodeStageRoot");
	initStage();
}

} // namespace game::developer
