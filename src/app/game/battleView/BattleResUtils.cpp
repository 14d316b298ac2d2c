/*
 * Works out which resource modules a battle section or the plot before it needs, by looking up the
 * pictures that the configs name. The functions collect those names, and Modules turns them into a
 * list without duplicates, in the order of first need. The list is empty where gGameHDRes isn't
 * set.
 */
#include "app/game/battleView/BattleResUtils.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/read/resourceRead.h"
#include "app/game/gameFlow/update/GameHDRes.h"

#include <set>

namespace game::BattleResUtils {

namespace {

// Each module once, with the picture for which it is needed: "battle_snow@far_battle_snow".
class Modules {
public:
	void add(const std::string &picture)
	{
		if (!gGameHDRes || picture.empty())
			return;
		// A picture for which no module is found gives null and is left out.
		const HDModule *module = gGameHDRes->getModuleItemByFilePath(gGameHDRes->getResPathByFrameName(picture));
		// If two pictures share a module, the first one is named with it.
		if (module && known_.insert(module->module).second)
			names.push_back(module->module + "@" + picture);
	}
	std::vector<std::string> names;

private:
	std::set<std::string> known_;
};

} // namespace

std::vector<std::string> estimateResModules_PVE_Section(int sectionID)
{
	constexpr int kinds = 14; // of plants
	Modules modules;
	// Each wave names its own field, so 4 + 14 = 18 pictures are looked up per wave; a scene that
	// comes again adds nothing new.
	for (const Value &wave : gConfig->getServerConfig("battle_section", sectionID, true)["waves"].items()) {
		int64_t scene = gConfig->getServerConfig("field_state", wave["fieldID"], true)["scene"].toWhole();
		modules.add(resourceRead::getIcon(scene));
		modules.add(resourceRead::getSceneRes(scene));
		modules.add(resourceRead::getGroundRes(scene));
		modules.add(resourceRead::getRoadRes(scene));
		for (int kind = 1; kind <= kinds; kind++)
			modules.add(resourceRead::getPlantRes(scene, kind));
	}
	return modules.names;
}

std::vector<std::string> estimateResModules_PVE(const Value &battleData)
{
	// Of the battle's data only the section counts.
	return estimateResModules_PVE_Section(battleData["sectionID"].toInt());
}

std::vector<std::string> estimateResModules_plot(int sectionID)
{
	Modules modules;
	for (const Value &plot : plotRead::gender_getPlotID(mainSectionRead::getBattleBeforePlot(sectionID)).items())
		for (const Value &step : gConfig->getCustomConfig("plot", plot, true)["male"].items())
			modules.add(step["backgroundPicture"].toText());
	return modules.names;
}

} // namespace game::BattleResUtils
