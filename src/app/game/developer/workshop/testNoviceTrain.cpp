#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleGuide.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/developer/workshop/NoviceTrainConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/widget/EditBox.h"
#include "server/BattleEnum.h"

namespace game::developer {

void NoviceTrainConfig::startNoviceTrainGuide(int id)
{
	Value row = gConfig->getServerConfig("novice_train", id, true);
	if (!row || gBattleMgr->isBattleRunning())
		return;
	bool isFast = isOn("isFastPass"); // one wave, which is won without lessons
	gBattleMgr->StartPVEBattle(Value::table({{"battleType", BattleTypeEnum::LOCAL_NOVICE_TRAIN},
											 {"chapterType", ChapterDef::ChapterType::CT_NOVICE_TRAINING},
											 {"sectionID", row["sectionID"]},
											 {"party", ctrl<HeroPartyCtrl>().getParty()},
											 {"waveCount", isFast ? Value(1) : Value()},
											 {"isLocal", true}}));
	gGamePlay->call("noviceTrain", flow([isFast](Context &) -> Flow<> {
						while (gBattleMgr->isBattleRunning() && !(GameBattle::current() && gBattleMgr->battleView()))
							co_await g_t::delay(0);
						auto view = GameBattle::current() ? gBattleMgr->battleView() : nullptr;
						if (view && isFast)
							view->autoBattle->setAutoBattleEnable(true);
						else if (view)
							view->guide->startLessons();
					}));
}

namespace {

class testNoviceTrain : public testPanel {
public:
	explicit testNoviceTrain(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		on("btnPlay", [this] {
			if (auto id = numberIn<int>(child<EditBox>("boxTrainID")->getString()))
				NoviceTrainConfig::startNoviceTrainGuide(*id);
		});
	}
};

const Screen<testNoviceTrain> testNoviceTrainScreen{"testNoviceTrain"};

} // namespace

} // namespace game::developer
