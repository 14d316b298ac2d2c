/*
 * Plays one hunt battle for the stage and party held by HuntCtrl, which must be set before the
 * play begins. A successful start sounds the horn and waits in last(); a failed one sends a
 * message and stops at once.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"

namespace game {

namespace {

// A hunt, from the choice of a party until its battle is over, however that ends.
class HuntBattle : public Play {
public:
	STEPS(HuntBattle, event)
	void BeginPlay(const Value &) override
	{
		const HuntCtrl &hunt = ctrl<HuntCtrl>();
		ChapterTool::fight(hunt.battle, hunt.party, {*this, [this](bool hasBegun) {
														 if (hasBegun) {
															 soundAux->playName("sound_hunt_horn");
															 call("battle", flow(this, &HuntBattle::last));
														 } else {
															 send("MESSAGE_HUNT_START_FAIL");
															 StopPlay({});
														 }
													 }});
	}

private:
	Flow<> last(Context &)
	{
		// Looks again after every zero delay, so the play stops only once BattleMgr has no battle
		// running.
		while (gBattleMgr->isBattleRunning())
			co_await g_t::delay(0);
		StopPlay({});
	}
};
const Playable<HuntBattle> huntBattleEntry{"huntBattle"};

} // namespace

} // namespace game
