#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/constdef/heroDef.h"
#include "app/constdef/heroPartyDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "engine/files/TypedText.h"

namespace game {

const Controller<HeroPartyCtrl> heroPartyCtrlEntry{"HeroPartyCtrl", Stage::EARLY};

static std::string lastUsed(int battleType)
{
	return "Game:Party:used" + std::to_string(battleType) + "-integer";
}
static std::string limited(int limitID)
{
	return "Game:Party:limit" + std::to_string(limitID) + "-table";
}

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
		send("MESSAGE_HERO_PARTY_SYNC");
	});
}

Value HeroPartyCtrl::getHeroPartyByType(int partyType) const
{
	Value parties = parties_[partyType].clone();
	return parties ? parties : Value::table();
}

int HeroPartyCtrl::getPartySeatNum(int partyType)
{
	return gConfig->getServerConfig("public_variable", 1, true)["partySeatNum"].at(partyType).toInt(1);
}

Value HeroPartyCtrl::getPartyName(int partyType, int index) const
{
	constexpr int firstName = 310002;
	std::string own = engine::withoutBlanks(parties_[partyType][index]["partyName"].toText());
	return own.empty() ? i18nt(firstName + index - 1) : Value(own);
}

int HeroPartyCtrl::getUseBattlePartyGroupID(int battleType) const
{
	int index = ZadaDConfigGet(lastUsed(battleType), {.byUID = true}).toInt(1);
	return getParty(PartyType::CUSTOMIZE, index) ? index : 1;
}

void HeroPartyCtrl::setUseBattlePartyGroupID(int index, int battleType) const
{
	ZadaDConfigSet(lastUsed(battleType), index, {.byUID = true});
}

Value HeroPartyCtrl::getLimitParty(int limitID) const
{
	Value party = ZadaDConfigGet(limited(limitID), {.byUID = true});
	return party ? party.clone() : Value::table({{"index", 1}, {"heroInfos", Value::list()}});
}

void HeroPartyCtrl::setLimitParty(int limitID, const Value &party)
{
	ZadaDConfigSet(limited(limitID), party.clone(), {.byUID = true});
}

Value HeroPartyCtrl::getUsualItems()
{
	Value items = Value::list();
	for (int64_t itemID : itemRead::getAllBattleItems())
		if (int count = getHeroPartyItemNum(itemID); count && items.size() < itemPlaces)
			items.push(Value::table({{"posID", int(items.size()) + 1}, {"itemID", itemID}, {"count", count}}));
	return items;
}

Value HeroPartyCtrl::getItems(const Value &party)
{
	for (const Value &place : party["itemInfos"].items())
		if (int64_t itemID = place["itemID"].toWhole(); !itemID || getHeroPartyItemNum(itemID))
			return party["itemInfos"]; // with what is used up: it comes along again once he has found more
	return getUsualItems();
}

Value HeroPartyCtrl::getBattleParty(const Value &party)
{
	Value whole = party.clone(), heroes = Value::list(), troops = Value::list(), items = Value::list();
	for (const Value &place : party["heroInfos"].items())
		if (place["infoType"] == int(heroPartyDef::UnitInfoType::ForceConfig)) { // lent for a fight
			Hero lent = Hero::of(place["heroID"].toInt());
			lent.level = place["level"].toInt(1);
			Value record = toRecord(lent);
			record.set("posID", place["posID"]);
			heroes.push(record);
		} else if (HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(place["heroID"].toInt())) {
			Value record = toRecord(*hero);
			record.set("posID", place["posID"]);
			heroes.push(record);
		}
	for (const Value &place : party["troopInfos"].items())
		if (auto troop = ctrl<GuardCtrl>().getTroopsItemByID(place["troopUID"].toWhole()))
			troops.push(Value::table({{"posID", place["posID"]}, {"troopsID", troop->troopsID}, {"level", troop->level}}));
	for (const Value &place : getItems(party).items())
		if (int num = getHeroPartyItemNum(place["itemID"].toWhole()))
			items.push(Value::table({{"posID", place["posID"]}, {"itemID", place["itemID"]}, {"num", num}}));
	whole.set("heroInfos", heroes);
	whole.set("troopInfos", troops);
	whole.set("itemInfos", items);
	return whole;
}

Value HeroPartyCtrl::getLentParty(const Value &heroIDs, int level)
{
	Value heroes = Value::list();
	for (const Value &id : heroIDs.items())
		heroes.push(Value::table({{"posID", int(heroes.size()) + 1},
								  {"heroID", id},
								  {"level", level},
								  {"infoType", int(heroPartyDef::UnitInfoType::ForceConfig)}}));
	return Value::table({{"index", 1}, {"heroInfos", heroes}});
}

// The rules' own view of a team.
static Value unitsOf(const battle::BattleUnitUtils &units, const Value &team)
{
	return units.makewarPartyPackaging(team)["teamConfig"].at(1);
}

static battle::BattleUnitUtils rules()
{
	return battle::BattleUnitUtils(battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
}

int HeroPartyCtrl::getPower(const Value &party)
{
	return getTeamPower(getBattleParty(party));
}

int HeroPartyCtrl::getTeamPower(const Value &team)
{
	battle::BattleUnitUtils units = rules();
	int power = units.powerOfTeam(unitsOf(units, team));
	for (const Value &troop : team["troopInfos"].items())
		power += units.calculateTroopAddPower(troop["troopsID"].toInt(), troop["level"].toInt());
	return power;
}

std::map<int, int> HeroPartyCtrl::getTeamAttacks(const Value &team)
{
	std::map<int, int> attacks;
	battle::BattleUnitUtils units = rules();
	for (const Value &unit : unitsOf(units, team).items()) {
		const Value &hero = unit["hero"];
		int64_t attack = hero["attack"].toWhole();
		attacks[hero["faction"].toInt()] += int(attack + attack * hero["attackPercent"].toWhole() / 10000); // with his guard's
	}
	return attacks;
}

int HeroPartyCtrl::getHeroPartyItemNum(int64_t itemID)
{
	return static_cast<int>(std::min(ctrl<PlayerBagCtrl>().getItemNum(itemID), int64_t(itemRead::getItemCarryLimit(itemID))));
}

void HeroPartyCtrl::reqHeroPartyReset(int partyType, int index, const Value &party, std::function<void()> done)
{
	Value asked = Value::table({{"partyType", partyType}, {"index", index}, {"party", party}});
	request("heroPartyReset", asked, [this, partyType, index, done = std::move(done)](const Value &content) {
		if (!parties_[partyType])
			parties_.set(partyType, Value::table());
		Value parties = parties_[partyType];
		parties.set(index, content["party"]);
		if (done)
			done();
		send("MESSAGE_HERO_PARTY_RESET", {{"isChange", true}, {"index", index}, {"partyType", partyType}});
		if (partyType == PartyType::PVP)
			send("MESSAGE_PVP_DEFENSE_SYNC");
	});
}

void HeroPartyCtrl::resetData(bool)
{
	parties_ = Value::table();
}

} // namespace game
