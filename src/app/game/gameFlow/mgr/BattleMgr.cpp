/*
 * Starts a battle, holds what is known about it while it runs, and ends it. A start runs as a
 * flow: it takes the server's answer or one that the caller already brought, builds from it the
 * configuration for the rules, stores everything in data_ and hands over to gGamePlay. The lookups
 * by wave, unit and section, the play time and the speed then work on data_, which each start
 * replaces as a whole. BattleState sits beside it and keeps the buffs of each unit as the rules
 * see them, for the wave that battleCount_ names.
 */
#include "app/game/gameFlow/mgr/BattleMgr.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/battleRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/FunctionDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "battle/BattleTables.h"
#include "battle/BattleUnitUtils.h"
#include "server/BattleEnum.h"

namespace game {

BattleMgr *gBattleMgr = nullptr;

const Manager<BattleMgr> battleMgrEntry{"BattleMgr", Stage::BEFORE};

BattleMgr::BattleMgr()
{
	gBattleMgr = this;
}

BattleMgr::~BattleMgr()
{
	// Only the instance that is still registered clears the pointer; if a newer one has taken its
	// place, the late end of the old one must not unset it.
	if (gBattleMgr == this)
		gBattleMgr = nullptr;
}

// --- the logical state

Value &BattleState::buffsOf(int wave, const std::string &side, int uniqueID)
{
	bool isHero = side == BattleDef::BattleSide::ATTACKER; // heroes stay, enemies belong to their wave
	// With uniqueID 3 in wave 2 the key is the side followed by 0_3 for a hero and 2_3 for an
	// enemy. The underscore keeps wave 1, unit 12 apart from wave 11, unit 2. A unit asked about
	// for the first time gets an empty table, so callers needn't check for one.
	Value &buffs = buffs_[side + std::to_string(isHero ? 0 : wave) + "_" + std::to_string(uniqueID)];
	if (!buffs)
		buffs = Value::table();
	return buffs;
}

void BattleState::logicalAddBuff(const std::string &side, int uniqueID, const Value &buff)
{
	Value &buffs = buffsOf(battleCount_, side, uniqueID);
	Value added = buff;
	// The newest data replaces the old, but the layers go on counting: the first time gives 1, the
	// same buffID again gives 2.
	added.set("layers", buffs[buff["buffID"]]["layers"].toInt() + 1);
	buffs.set(buff["buffID"], added);
}

void BattleState::logicalUpdateBuffLife(const std::string &side, int uniqueID, const Value &buff)
{
	// An update for a buff that the unit doesn't have is dropped, and a key that the update leaves
	// out keeps its stored value.
	if (Value known = buffsOf(battleCount_, side, uniqueID)[buff["buffID"]])
		for (const char *key : {"lifeCurrent", "lifeCfg"})
			if (buff[key])
				known.set(key, buff[key]);
}

void BattleState::logicalUpdateBuffParam(const std::string &side, int uniqueID, int buffID, const Value &templateInfo)
{
	if (Value known = buffsOf(battleCount_, side, uniqueID)[buffID])
		known.set("templateInfo", templateInfo);
}

void BattleState::logicalRemoveBuff(const std::string &side, int uniqueID, const Value &buff)
{
	Value &buffs = buffsOf(battleCount_, side, uniqueID);
	Value known = buffs[buff["buffID"]];
	// From 3 layers one goes and 2 stay; the last layer takes the whole entry with it, so the next
	// add begins at 1 again.
	if (int layers = known["layers"].toInt(); layers > 1)
		known.set("layers", layers - 1);
	else
		buffs.remove(buff["buffID"]);
}

Value BattleState::getUnitLogicalBuffDatas(int wave, const std::string &side, int uniqueID)
{
	// The wave is the caller's here, not battleCount_, so the enemies of another wave can be asked
	// about as well. For heroes it makes no difference.
	return buffsOf(wave, side, uniqueID);
}

// --- starting

bool BattleMgr::isBattleRunning() const
{
	// The start flow counts too: while it waits for the server there is no play yet, and a second
	// start would otherwise slip in.
	return hasSub("start") || (gGamePlay && gGamePlay->getPlay("battle"));
}

void BattleMgr::StartPVEBattle(const Value &battleData)
{
	if (!isBattleRunning())
		call("start", flow(this, &BattleMgr::tabStartBattle, battleData));
}

Flow<> BattleMgr::tabStartBattle(Context &c, Value battleData)
{
	Value begin = battleData["begin"]; // a feature that has asked the server itself
	bool isAllowed = true;
	if (!begin && !battleData["isLocal"].toBool()) {
		// The wait is set up before the request goes out, so that an answer which comes at once
		// isn't missed.
		auto answered = c.call("answer", g_t::waitMessage("MESSAGE_BATTLE_BEGIN_RET"));
		ctrl<BattleBaseCtrl>().req_battleBegin(battleData, battleData["party"]);
		Value answer = co_await answered;
		isAllowed = answer["result"].toBool();
		begin = answer["content"];
	}
	// The caller hears of both outcomes, and before anything is built. A local battle, or one that
	// brought its begin, asks nobody and so reports success.
	battleData["tabProcessFunc"].call(
		{isAllowed ? BattleDef::StartBattleErrorCode::Success : BattleDef::StartBattleErrorCode::ReqBeginFail, battleData});
	if (!isAllowed)
		co_return;
	Value gameCfg = developer::prepareBattle(battleData, makeGameCfg(battleData, begin));
	// Assigning the whole struct also drops the time, speed and jump of the battle before. A
	// refused start has returned by now and leaves the old data as it was.
	data_ = {.battleData = battleData, .begin = begin, .gameCfg = gameCfg};
	// Noted before play begins, since winning this battle may itself clear the section.
	data_.isSectionAlreadyCleared = ctrl<ChapterBattleCtrl>().isFinishSection(battleData["chapterID"].toInt(), getSectionID());
	// The keys hold only side, wave and id, so buffs left from the last battle could be taken for
	// those of new units.
	battleState = {};
	gGamePlay->createNewBattle(battleData);
	gGamePlay->enterBattle(battleData);
}

// What the rules are to play: the stage against the party, or two parties against each other.
Value BattleMgr::makeGameCfg(const Value &battleData, const Value &begin) const
{
	battle::BattleUnitUtils units(battle::readBattleTables([](const char *name) { return gConfig->getServerTable(name); }));
	Value party = units.makewarPartyPackaging(HeroPartyCtrl::getBattleParty(battleData["party"]));
	int64_t randSeed = begin["randSeed"].toWhole();
	// A defender in the answer makes it party against party; the section and the local extras
	// below then play no part.
	if (begin["defender"])
		return units.makeVersus(party, units.makewarPartyPackaging(begin["defender"]), randSeed, begin);
	// The section in the answer goes before the one that was asked for.
	int sectionID = begin["sectionID"].toInt(battleData["sectionID"].toInt());
	Value stage = units.makeStage(sectionID, party, randSeed, ctrl<PlayerBaseCtr>().getSexIsMale(), begin);
	if (battleData["isLocal"].toBool() && battleData["gemSpawnList"])
		stage.set("gemSpawnList", battleData["gemSpawnList"]);
	// Only for local battles. The attacker's team is entry 1 whatever the wave, as in
	// bdb_getGameBattleTeamOfWave.
	if (battleData["isLocal"].toBool() && battleData["isManaFull"].toBool())
		for (const Value &unit : stage["attacker"]["teamConfig"].at(1).items())
			Value(unit["hero"]).set("manaCurrent", unit["hero"]["manaMax"]);
	return stage;
}

// --- the running battle's data

int64_t BattleMgr::getBattleEndPlot() const
{
	return mainSectionRead::getCfg(getSectionID())["battleEndPlot"].toWhole();
}

Value BattleMgr::section() const
{
	return gConfig->getServerConfig("battle_section", data_.begin["sectionID"].toInt(getSectionID()), true);
}

Value BattleMgr::bdb_getGameBattleTeamOfWave(const std::string &side, int wave) const
{
	// Heroes have a single team, at 1, which serves all waves; the other side has one per wave, so
	// wave 2 reads entry 2.
	return data_.gameCfg[side]["teamConfig"].at(side == BattleDef::BattleSide::ATTACKER ? 1 : wave);
}

Value BattleMgr::bdb_getGameBattleUnit(const std::string &side, int wave, int index) const
{
	return bdb_getGameBattleTeamOfWave(side, wave).at(index);
}

Value BattleMgr::getWaveAlarmChief(int wave) const
{
	// An alarm configured for the wave wins. Otherwise the first monster in the row's order that
	// has a title is announced, and without one the result is empty.
	Value waveRow = section()["waves"].at(wave);
	if (waveRow["alarm"])
		return waveRow["alarm"];
	for (const Value &monster : waveRow["monsters"].items())
		if (Value title = monsterStateRead::getCfg(monster["id"].toInt())["title"])
			return Value::list({0, monster["id"], title});
	return {};
}

Value BattleMgr::getBattleDatabase() const
{
	return Value::table(
		{{"battleData", data_.battleData}, {"begin", data_.begin}, {"gameCfg", data_.gameCfg}, {"units", data_.units}});
}

void BattleMgr::syncBattleData(const Value &node)
{
	if (const Value &told = node["actParam"]; !told["refused"]) // that one only says no
		data_.units = told;
}

void BattleMgr::markBattleStartTimestamp()
{
	data_.started = true;
}

void BattleMgr::updateGameplayTime(double seconds, double scaled)
{
	// Time before markBattleStartTimestamp doesn't count.
	if (!data_.started)
		return;
	data_.seconds += seconds;
	// At double speed a scaled step of 0.5 adds 1.0 here, while the plain seconds above ignore the
	// speed.
	data_.scaledSeconds += scaled * data_.speed;
}

// --- auto battle and speed

bool BattleMgr::isAutoBattleAvailable() const
{
	return !battleRead::battleConfig_isAutoBattleBan(getBattleType());
}
bool BattleMgr::isSpeedUpBattleAvailable() const
{
	return !battleRead::battleConfig_isSpeedUpBan(getBattleType());
}

bool BattleMgr::isAutoBattleUnlocked(bool showTip) const
{
	auto &systems = ctrl<SystemUnlockCtrl>();
	return showTip ? systems.isUnlockAndShowTip(SystemDef::SystemID::AUTOFIGHT)
				   : systems.isUnlock(SystemDef::SystemID::AUTOFIGHT);
}

static std::string autoSetting(int battleType)
{
	// Both the reading and the writing go through this key, one for each battle type: type 3 gives
	// Game:Battle:auto3-integer.
	return "Game:Battle:auto" + std::to_string(battleType) + "-integer";
}

int BattleMgr::getAutoBattleRemember(int battleType) const
{
	// For hunts the switch goes before the remembered state; when it is off, they fall back to
	// that like the other types.
	if (battleType == BattleTypeEnum::HUNT && HuntCtrl::isSwitchOn("Game:huntAutoBattle-bool"))
		return BattleDef::AutoBattleState::Enabled;
	return ZadaDConfigGet(autoSetting(battleType), {.byUID = true}).toInt(BattleDef::AutoBattleState::Disabled);
}

void BattleMgr::rememberAutoBattle(int battleType, int state) const
{
	ZadaDConfigSet(autoSetting(battleType), state, {.byUID = true});
}

bool BattleMgr::isAutoBattleSpeedUnlocked(int state, bool showTip) const
{
	using FunctionDef::FunctionID;
	// A faster speed has to pass two gates, the unlocked function and then the player's level.
	// Going back to normal speed skips the first and needs level 0.
	if (state != BattleDef::SpeedUpBattleState::Disabled) {
		int function = state == BattleDef::SpeedUpBattleState::Enabled_X3 ? FunctionID::BattleSpeed3 : FunctionID::BattleSpeed2;
		auto &functions = ctrl<FunctionUnlockCtrl>();
		if (!(showTip ? functions.isUnlockFunctionAndShowTip(function) : functions.isUnlockFunction(function)))
			return false;
	}
	int level = state == BattleDef::SpeedUpBattleState::Disabled ? 0 : battleRead::getSpeedUpLevel(getBattleType(), state);
	bool isUnlocked = ctrl<PlayerBaseCtr>().getLevel() >= level;
	// This tip is for the level alone; a locked function has returned above, with its own tip.
	if (!isUnlocked && showTip)
		ZadaDShowMsgTip(i18nt(130301, {{"level", level}}));
	return isUnlocked;
}

void BattleMgr::enableBattleSpeedUp(bool isX3)
{
	// The factor 3 or 2 is for the time count; the battle itself runs at a scale of its own from
	// data_, which may differ from it.
	data_.speed = isX3 ? 3 : 2;
	GameBattle::current()->setBattleTimeScale(isX3 ? data_.scaleX3 : data_.scaleX2);
}

void BattleMgr::disableBattleSpeedUp()
{
	data_.speed = 1;
	// The battle may be gone already; the factor is reset all the same.
	if (auto battle = GameBattle::current())
		battle->setBattleTimeScale(1);
}

// --- how it ends

void BattleMgr::setBattleEndJumpData(int jumpID, const Value &param)
{
	data_.jumpID = jumpID;
	data_.jumpParam = param;
}

// The battle's own context asks for this, so it ends a frame later.
void BattleMgr::doBattleEndJump(int jumpID, const Value &param)
{
	call("jump", flow([jumpID, param](Context &) -> Flow<> {
			 co_await g_t::delay(0);
			 gGamePlay->stopBattle();
			 // The jump comes after the battle has been stopped; with an id of 0 or less it just
			 // ends.
			 if (jumpID > 0)
				 ctrl<SystemJumpCtrl>().JumpTo(jumpID, param);
		 }));
}

} // namespace game
