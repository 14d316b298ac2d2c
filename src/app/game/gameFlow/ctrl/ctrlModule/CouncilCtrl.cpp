/*
 * Holds the ministers as the server sent them and works out on request what can be done with each.
 * councilSync replaces them all, councilChange only those it names. The thresholds and optType are
 * computed on a copy in getHeroDataForId() and aren't written back, so they always follow the
 * current post and config.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/CouncilCtrl.h"

#include "app/common/read/councilRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"

namespace game {

const Controller<CouncilCtrl> entry{"CouncilCtrl", Stage::EARLY};

using CouncilConfig::HeroOptType;

std::optional<CouncilCtrl::Minister> CouncilCtrl::getHeroDataForId(int heroID) const
{
	if (!ctrl<heroCtrl>().isHeroHas(heroID))
		return {};
	auto known = ministers_.find(heroID);
	// A hero whom the player has but the server hasn't listed as a minister starts with no
	// knowledge and post 0.
	Minister minister = known == ministers_.end() ? Minister{.heroID = heroID} : known->second;
	minister.curKnowledgeNeed = getPositionCfgForId(minister.classLv)["knowledgeNeed"].toWhole();
	Value next = getPositionCfgForId(minister.classLv + 1);
	// Behind the last post there is no row, so the need stays at that of the present post.
	minister.knowledgeNeed = next["knowledgeNeed"].toWhole(minister.curKnowledgeNeed);
	// Where neither case holds, optType stays EXP_ING. If post 1 needs 100, a hero at post 0 with
	// 120 gets APPOINT, and with 80 EXP_ING. From post 1 on, reaching the next need gives UPGRADE.
	if (!next)
		minister.optType = HeroOptType::MAX;
	else if (minister.heroLv >= minister.knowledgeNeed)
		minister.optType = minister.classLv == 0 ? HeroOptType::APPOINT : HeroOptType::UPGRADE;
	return minister;
}

int64_t CouncilCtrl::getMinisterLevel(int heroID) const
{
	auto known = ministers_.find(heroID);
	return known == ministers_.end() ? 0 : known->second.heroLv;
}

int CouncilCtrl::getMinisterPositionLv(int heroID) const
{
	auto known = ministers_.find(heroID);
	return known == ministers_.end() ? 0 : known->second.classLv;
}

Value CouncilCtrl::getPositionCfgForId(int postId) const
{
	return councilRead::getPositionCfgForId(postId);
}
bool CouncilCtrl::isReachingMax(int heroID) const
{
	// An unknown minister counts with knowledge 0.
	return getMinisterLevel(heroID) >= councilRead::getMaxLevelKnowledgeNeed();
}

int CouncilCtrl::getReachHeroNum(int postId) const
{
	// Posts 1, 2 and 4 asked with postId 2 give 2.
	return static_cast<int>(
		std::count_if(ministers_.begin(), ministers_.end(), [&](auto &one) { return one.second.classLv >= postId; }));
}

void CouncilCtrl::onMessageRegister()
{
	push("councilSync", [this](const Value &content) {
		ministers_.clear();
		for (auto &one : fromRecord<std::vector<Minister>>(content["ministers"]))
			ministers_[one.heroID] = one;
		send("MESSAGE_COUNCIL_DATA_SYNC");
	});
	push("councilChange", [this](const Value &content) {
		for (auto &one : fromRecord<std::vector<Minister>>(content["ministers"])) {
			ministers_[one.heroID] = one;
			// Goes out once for each changed minister, the hint message below once for the whole
			// push.
			send("MESSAGE_COUNCIL_DATA_UPDATE_ONE", {{"ministerID", one.heroID}});
		}
		send("MESSAGE_COUNCIL_HINT");
	});
}

} // namespace game
