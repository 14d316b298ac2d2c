/*
 * Lets the player pick one of three difficulties and passes the number, 1 to 3, to whoever opened
 * the box. The buttons are wired once in the constructor, while onInit fills the panels from the
 * tables of the present titan. The opener's callback is kept in start_ and has to be set after
 * each opening.
 */
#include "app/game/mythTitan/MythTitanDifficulty.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<MythTitanDifficulty> mythTitanDifficultyScreen{"MythTitanDifficulty"};

constexpr const char *panels[] = {"nodeEasy", "nodeNormal", "nodeDifficult"};

// Integer division drops the part below a whole percent: 8750 becomes 87, then 8700.
static std::string wholePercent(int hundredths)
{
	return percentText(hundredths / 100 * 100);
}

MythTitanDifficulty::MythTitanDifficulty(Node &layout) : touchPanel(layout)
{
	for (int difficulty = 1; difficulty <= int(std::size(panels)); difficulty++)
		childOf<Button>(*child(panels[difficulty - 1]), "btnAttack")->setClickCallback([this, difficulty] {
			if (start_)
				start_(difficulty);
		});
}

void MythTitanDifficulty::onInit(const Args &)
{
	// Drops the callback of an earlier opening. One set before this point would be lost, and a tap
	// without one does nothing.
	start_ = {};
	int titanID = ctrl<MythTitanCtrl>().getTitanID();
	auto pictures = MythTitanRead::getMythBossThemeHardScene(titanID);
	NodeList rising;
	for (size_t i = 0; i < std::size(panels); i++) {
		Ref<Node> panel = child(panels[i]);
		rising.push_back(panel);
		// There may be fewer pictures than panels; a panel without one keeps the picture of its
		// layout.
		if (i < pictures.size())
			childOf<Sprite>(*panel, "imgHard")->setSpriteFrame(pictures[i], false);
		if (auto boss = MythTitanRead::getBossActivityCfg(titanID, int(i) + 1)) {
			childOf<Label>(*panel, "labHero")->setString(wholePercent(boss->heroCorrection));
			childOf<Label>(*panel, "labTitan")->setString(wholePercent(boss->titanCorrection));
		}
	}
	UIUtil::showVerticalScrollAni(*this, {.nodes = rising, .singleHeight = 180, .moveDelayTime = 0.05});
	UIUtil::fadeInShowNode(child("nodeBottomTips"), {.fadeInTime = 0.3, .delayTime = 0.5});
}

} // namespace game
