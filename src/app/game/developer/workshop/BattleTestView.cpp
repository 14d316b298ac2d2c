#include "app/constdef/ChapterDef.h"
#include "app/game/developer/workshop/TeamsScreen.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game::developer {

namespace {

// A battle of the test stage with the player's first party, always the same one. The teams beside it show who fights; what is
// changed there only stands beside the results of the emulator's battles.
class BattleTestView : public TeamsScreen {
public:
	explicit BattleTestView(Node &layout) : TeamsScreen(layout, HeroData::all())
	{
		auto begin = child<Button>("btnTest");
		begin->setCheckReconnect(false);
		begin->setClickCallback([this] { test(); });
		Value heroes = party()["heroInfos"];
		std::vector<Value> keys;
		for (auto [key, hero] : heroes.entries())
			keys.push_back(key);
		std::sort(keys.begin(), keys.end(), [](const Value &a, const Value &b) { return a.toWhole() < b.toWhole(); });
		for (size_t i = 0; i < keys.size(); i++) {
			const Value &hero = heroes[keys[i]];
			if (int place = hero["posID"].toInt(int(i) + 1); place >= 1 && place <= ArmyCountOfTeam)
				choice_.teams.attacker.armyInfos[size_t(place) - 1].heroData = HeroData::of(hero["heroID"].toInt());
		}
		drawTeams();
	}

private:
	static Value party() { return hasCtrl<HeroPartyCtrl>() ? ctrl<HeroPartyCtrl>().getParty() : Value(); }

	void test()
	{
		constexpr int stage = 902000001, randSeed = 5, elimWeightID = 150300043;
		Value battleData = Value::table({{"battleType", BattleTypeEnum::PVE_CHAPTER},
										 {"chapterType", ChapterDef::ChapterType::MAIN},
										 {"sectionID", stage},
										 {"party", party()},
										 {"isLocal", true},
										 {"randSeed", randSeed},
										 {"waveCount", typedTimes()},
										 {"elimWeightID", elimWeightID},
										 {"initElimWeightID", elimWeightID}});
		closePanel();
		gBattleMgr->StartPVEBattle(battleData);
	}
};

const Screen<BattleTestView> battleTestViewScreen{"BattleTestView"};

} // namespace

} // namespace game::developer
