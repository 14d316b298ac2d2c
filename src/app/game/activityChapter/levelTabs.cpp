#include "app/game/activityChapter/levelTabs.h"

#include "engine/node/View.h"
#include "engine/text/Label.h"

namespace game {

commonTableUI::Options levelTabs(const Ref<Node> &parent, int selected, const std::string &chosenFont,
								 const std::string &otherFont, std::function<void(int level)> chosen)
{
	return {.parent = parent,
			.tableNames = {"btnLv1", "btnLv2", "btnLv3"},
			.enableClickAction = 0.97,
			.selectedIndex = selected,
			.tableChangleCallback = [chosen = std::move(chosen)](int level, auto) { chosen(level); },
			.btnUpdateCallback =
				[chosenFont, otherFont](Button &button, bool isSelected) {
					button.setTouchEnabled(!isSelected);
					View::childOf<Node>(button, "iconChoose")->setVisible(isSelected);
					View::childOf<Node>(button, "iconUnChoose")->setVisible(!isSelected);
					auto label = View::childOf<Label>(button, "labLv"); // dark on the bright one
					label->setTextColor(isSelected ? Color{74, 44, 22} : Color{255, 246, 224});
					label->enableOutline({28, 20, 40}, isSelected ? 0 : 3);
				}};
}

} // namespace game
