#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"

namespace game {

const Controller<HeroPartyCtrl> entry{"HeroPartyCtrl", Stage::EARLY};

void HeroPartyCtrl::onMessageRegister()
{
	push("heroPartySync", [this](const Value &content) {
		parties_ = Value::table();
		for (const Value &kind : content["partys"].items()) {
			Value byIndex = Value::table();
			for (const Value &party : kind["group"].items())
				byIndex.set(party["index"], party);
			parties_.set(kind["partyType"], byIndex);
		}
	});
}

Value HeroPartyCtrl::getHeroPartyByType(int partyType) const { return parties_[partyType].clone(); }

Value HeroPartyCtrl::getBattleParty(const Value &party)
{
	Value whole = party.clone(), heroes = Value::list();
	for (const Value &place : party["heroInfos"].items())
		if (HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(place["heroID"].toInt())) {
			Value record = toRecord(*hero);
			record.set("posID", place["posID"]);
			heroes.push(record);
		}
	whole.set("heroInfos", heroes);
	return whole;
}

int HeroPartyCtrl::getPower(const Value &party)
{
	battle::BattleUnitUtils units(battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
	return units.powerOfTeam(units.makewarPartyPackaging(getBattleParty(party))["teamConfig"].at(1));
}

void HeroPartyCtrl::reqHeroPartyReset(int partyType, int index, const Value &party)
{
	Value asked = Value::table({{"partyType", partyType}, {"index", index}, {"party", party}});
	request("heroPartyReset", asked, [this, partyType, index](const Value &content) {
		Value parties = parties_[partyType];
		parties.set(index, content["party"]);
		send("MESSAGE_HERO_PARTY_RESET", {{"isChange", true}, {"index", index}});
	});
}

void HeroPartyCtrl::resetData(bool) { parties_ = Value::table(); }

} // namespace game
