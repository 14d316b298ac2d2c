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
					View::childOf<Label>(button, "labLv")->setFontModelName(isSelected ? chosenFont : otherFont);
				}};
}

} // namespace game
