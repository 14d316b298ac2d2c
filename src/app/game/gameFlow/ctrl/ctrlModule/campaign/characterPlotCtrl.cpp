/*
 * Decides which stories of heroes and partners are open and still bring a reward, and claims those
 * rewards. Openness is read from the hero's and partner's controllers at each call; only the
 * claimed plot IDs are kept here, in rewarded_. The two hints count through getWaitingCount(), so
 * their messages have to cover whatever can change that count.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/characterPlotCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/characterPlotRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<characterPlotCtrl> characterPlotCtrlEntry{"characterPlotCtrl", Stage::EARLY};

const Hint stories{gHintType::HERO_STORY,
				   [](const Value &roleID) { return ctrl<characterPlotCtrl>().getWaitingCount(roleID.toWhole()); },
				   {"MESSAGE_STORY_GETREWARD", "MESSAGE_HERO_LEVELUP", "MESSAGE_NEW_HERO_SYNC", "MSSSAGE_SERVER_HAREM_SYNC"}};

constexpr int partnersStories = 11511; // the dot of the house in which partners are told
const Hint ofPartners{partnersStories,
					  [](const Value &) {
						  int count = 0;
						  // Asks for each partner by ID, since a roleID of 0 would count the
						  // heroes' stories too.
						  for (const Beauty &partner : ctrl<BeautyCtrl>().getBeautyList())
							  count += ctrl<characterPlotCtrl>().getWaitingCount(partner.partnerID);
						  return count;
					  },
					  {"MESSAGE_STORY_GETREWARD", "MSSSAGE_SERVER_HAREM_SYNC"}};

bool characterPlotCtrl::isOpen(const Value &plot) const
{
	// Heroes are measured by level, and every other type by a partner's intimacy. Somebody the
	// player doesn't have opens nothing; reaching "need" exactly is enough.
	if (plot["type"] == int(PlotRoleTypeEnum::HERO)) {
		HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(plot["roleID"].toInt());
		return hero && hero->getLevel() >= plot["need"].toInt();
	}
	auto partner = ctrl<BeautyCtrl>().getBeautyInfoByID(plot["roleID"].toWhole());
	return partner && partner->intimateLv >= plot["need"].toInt();
}

bool characterPlotCtrl::hasReward(const Value &plot) const
{
	return !plot["reward"].empty() && !rewarded_.contains(plot["plotID"].toWhole());
}

int characterPlotCtrl::getWaitingCount(int64_t roleID) const
{
	int count = 0;
	// Each row adds 0 or 1. With roleID 0 the first test passes for all rows; otherwise only that
	// role's rows go on to the other two.
	for (const Value &plot : gConfig->getServerTable("character_plot").items())
		count += (!roleID || plot["roleID"] == roleID) && hasReward(plot) && isOpen(plot);
	return count;
}

void characterPlotCtrl::requestGetPlotReward(const Value &data)
{
	Value asked = Value::table({{"roleID", data["roleID"]}, {"plotOrder", data["plotOrder"]}});
	auto tell = [](const Value &rewards) {
		send("MESSAGE_STORY_GETREWARD", {{"rewardData", Value::table({{"rewards", rewards}})}});
	};
	request(
		"characterPlotReward", asked,
		[this, asked, tell](const Value &content) {
			// The request names a story by role and order, but rewarded_ holds plot IDs, so the
			// row is looked up. It is entered before the message, so that whoever counts on
			// hearing it leaves this story out.
			rewarded_.insert(
				characterPlotRead::getCfg(asked["roleID"].toWhole(), asked["plotOrder"].toInt())["plotID"].toWhole());
			tell(content["reward"]);
		},
		[tell](int) { tell(Value::list()); });
}

void characterPlotCtrl::onMessageRegister()
{
	push("characterPlotSync", [this](const Value &content) {
		// The push holds the full list, so old entries go first.
		rewarded_.clear();
		for (const Value &id : content["plotIDs"].items())
			rewarded_.insert(id.toWhole());
	});
}

void characterPlotCtrl::resetData(bool)
{
	rewarded_.clear();
}

} // namespace game
