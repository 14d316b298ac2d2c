/*
 * Makes the registered managers stage by stage, keeps them in one list, and passes login and
 * logout on to them. tabMgr first makes those of the stage that do not stand yet, then calls
 * onEnterGame.
 */
#include "app/game/gameFlow/mgr/GameMgr.h"

#include "engine/base/Log.h"

namespace game {

GameMgr *gGameMgr = nullptr;

MgrBase *GameMgr::getMgr(std::string_view name) const
{
	for (auto &row : mgrs_)
		if (row.type->name == name)
			return row.mgr.get();
	reportOnce("manager " + std::string(name), "GameMgr:getMgr:" + std::string(name) + " not found!");
	return nullptr;
}

Tab GameMgr::tabMgr(Stage stage)
{
	return Tab{{"s1",
				[this, stage] {
					for (auto &type : StagedClass<MgrBase>::all()) {
						// One left from an earlier login stays, so onMessageRegister isn't run
						// twice for it.
						bool stands = std::any_of(mgrs_.begin(), mgrs_.end(), [&](auto &row) { return row.type == &type; });
						if (type.stage != stage || stands)
							continue;
						Ref<MgrBase> mgr(type.make());
						call(type.name, type.start(mgr.get()));
						mgrs_.push_back({&type, mgr});
						mgr->onMessageRegister();
					}
				}},
			   {"s2", [this, stage] {
					// ENTERGAME tells all managers made so far, DELAY those of its own stage,
					// other stages none.
					for (auto &row : mgrs_)
						if (stage == Stage::ENTERGAME || (stage == Stage::DELAY && row.type->stage == stage))
							row.mgr->onEnterGame();
				}}};
}

Tab GameMgr::tabMgrLogout()
{
	return Tab{{"s1", [this] {
					for (auto &row : mgrs_)
						if (row.type->stage == Stage::DELAY)
							row.mgr->mgrLogout();
				}}};
}

} // namespace game
