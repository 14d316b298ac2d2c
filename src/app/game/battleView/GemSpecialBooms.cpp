/*
 * Plays an elemental effect on the cell of each triggered special gem, then one shared sound, and
 * holds the sequence for 0.2 s.
 */
#include "app/common/read/gemRead.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/GemBoardView.h"
#include "app/game/gameFlow/sdk/soundAux.h"

// What special gems set off before the others burst.
namespace game {

Tab GemBoardView::tabBoomSpecialAct(const std::vector<GemPtr> &, const Value &triggerBoomSList)
{
	// The sound and the pause do not depend on the list, so they come even when it is empty.
	return flow([=, this](Context &) -> Flow<> {
		for (const Value &special : triggerBoomSList.items())
			effects.play("effect_gem_special_" + gemRead::getElementWord(special["gemFactionType"].toInt()),
						 convRL2Pos(special["row"].toInt(), special["col"].toInt()), BattleDef::zOrder::Z_EFFECT_GEMATTACKER_MAX + 1);
		soundAux->playName("sound_battle_gem_special4");
		co_await g_t::delay(0.2);
	});
}

} // namespace game
