#include "app/game/battleView/GemBoardView.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

// What the board tells of a move: the count of its matches, lights in the columns, the veil of the enemies' turn.
namespace game {

using namespace engine;

void GemBoardView::playBoomGemColEffect(const std::vector<GemPtr> &boomList)
{
	std::map<int, bool> columns;
	for (auto &gem : boomList)
		if (!std::exchange(columns[gem->col], true))
			effects.play("auxiliary1025", {convRL2Pos(1, gem->col).x, areaRect_.top()}, 0);
}

// From the second match of a move on.
void GemBoardView::updateShowCombo(int combo)
{
	showCombo = combo;
	if (combo < 2 || !comboNode)
		return;
	comboNode->setVisible(true);
	comboNode->find<Label>("comboLabel")->setString(std::to_string(combo));
	comboNode->stopAllActions();
	comboNode->setOpacity(255);
	comboNode->setScale(1.5);
	double size = 1 + (std::min(combo, 10) - 2) * 0.08;
	comboNode->run(sequence({eased(scaleTo(0.25, size), "outBack"), delay(1.2), fadeOut(0.3), hide()}));
}

void GemBoardView::setBoardMaskVisible(bool visible)
{
	boardMask_->stopAllActions();
	boardMask_->setVisible(visible);
}

void GemBoardView::setBoardMaskVisibleWithFade(bool visible)
{
	boardMask_->stopAllActions();
	if (visible) {
		boardMask_->setOpacity(0);
		boardMask_->setVisible(true);
		boardMask_->run(fadeTo(0.2, 100));
	} else {
		boardMask_->run(sequence({fadeOut(0.2), hide()}));
	}
}

} // namespace game
