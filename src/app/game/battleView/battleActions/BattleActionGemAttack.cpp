#include "app/game/battleView/battleActions/BattleAction.h"

#include "app/common/developer.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/guardRead.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/battleView/BattleAuto.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleChar.h"
#include "app/game/battleView/units/BattleEnemy.h"
#include "app/game/battleView/units/BattleHero.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Random.h"
#include "engine/base/Zones.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace game {

namespace {

// A burst gem flies up its column and strikes; its energy returns to the heroes of its element.
struct BattleActionGemAttack : BattleAction {
	Flow<> tabAction(Context &c) override
	{
		std::optional<Zone> zone(std::in_place, zoneName); // of what it does itself, not of its waiting
		GemBoardView &board = *battleView->gemBoardView;
		const Value &gem = actParam["gem"], &targets = actParam["targets"];
		int faction = gem["gemFactionType"].toInt();
		Point from = board.convRL2Pos(gem["row"].toInt(), gem["col"].toInt());
		double height = aimHeight();
		board.playColAuxiliary(gem["col"].toInt());
		board.playSfx_gemshoot();
		auto attacker = board.getOrCreateGemAttacker(gem["row"].toInt(), gem["col"].toInt(), faction);
		if (attacker) {
			showGuard(*attacker, faction);
			double seconds = board.flyUp(*attacker, height, targets.empty());
			zone.reset();
			co_await g_t::delay(seconds);
			zone.emplace(zoneName);
			attacker->run(
				sequence({fadeOut(0.19), engine::call([&board, attacker] { board.effects.pushGemEffectNode(attacker); })}));
		}
		if (targets.empty())
			board.effects.play("effect_ui_battle_hitEmpty", {from.x, height}, BattleDef::zOrder::Z_MP_EFFECT);
		for (const Value &target : targets.items())
			if (auto unit = battleView->getCharNodeByInfo(target))
				board.playGemAttackerBoom({targets.size() > 1 ? unit->node.getPositionX() : from.x, height});
		startEnergyBack({from.x, height}, gemRead::getEnergyEfx(faction));
		zone.reset();
		co_await c.call("subs", tabSubActions_Parallel(childrenToPlay()));
	}

	// One of the guard's troops that stand beside heroes of that element flies along.
	static void showGuard(Node &attacker, int faction)
	{
		constexpr const char *name = "addtionNode";
		constexpr double side = 52, grows = 8 / 60.0;
		std::vector<std::string> icons;
		for (const Value &troop : gBattleMgr->bdb_GetForceParty()["troopInfos"].items())
			if (Value row = GuardRead::getGuardBaseCfg(troop["troopsID"].toInt()); row["camp"] == faction)
				icons.push_back(row["troopIcon"].toText());
		if (Value chosen = developer::isBuild() ? gGlobalVal->gCheatFlag["guardPictures"][faction] : Value())
			icons = {chosen.toText()};
		Ref<Sprite> icon = attacker.find<Sprite>(name);
		if (!icon) { // attackers are used again
			icon = make<Sprite>();
			icon->setContentSize(side, side);
			attacker.addChild(icon, 1, name);
		}
		icon->setVisible(!icons.empty());
		if (icons.empty())
			return;
		icon->setSpriteFrame(icons[size_t(randomWhole(0, int(icons.size()) - 1))], false);
		icon->setScale(0);
		icon->run(scaleTo(grows, 1));
	}

	double aimHeight() const
	{
		double sum = 0;
		int count = 0;
		for (const Value &target : actParam["targets"].items())
			if (auto unit = battleView->getCharNodeByInfo(target)) {
				auto *enemy = dynamic_cast<BattleEnemy *>(unit.get());
				sum += enemy ? unit->node.getPositionY() + enemy->getGemHitOffsetY() : unit->getHitPoint().y;
				count++;
			}
		return count ? sum / count : 970;
	}

	static bool isEnergy(const Value &child)
	{
		return child["actType"] == int(BattleDef::ActType::HERO_GENERATE_MANA) &&
			   child["actParam"]["target"]["battleSide"] != BattleDef::BattleSide::DEFENDER;
	}

	Value childrenToPlay() const
	{
		Value children = Value::list();
		for (const Value &child : actionData["subActions"].items())
			if (!isEnergy(child) && (!actParam["targets"].empty() || child["actType"] != int(BattleDef::ActType::GEM_ATTACKED)))
				children.push(child);
		return children;
	}

	// The round waits for the energy as long as there is somebody left to fight; one that plays by itself always does.
	void startEnergyBack(Point from, const std::string &efxName)
	{
		GameBattle &host = *GameBattle::current();
		for (const Value &child : actionData["subActions"].items())
			if (isEnergy(child) && child["actParam"]["effect"]["realAddMana"].toWhole() > 0) {
				Tab orb = flow(
					[view = battleView, child, from, efxName](Context &c) { return tabEnergy(c, view, child, from, efxName); });
				if (battleView->autoBattle->getIsAutoBattleEnable() || battleView->checkHasAlive(BattleDef::BattleSide::DEFENDER))
					host.startTaskOnBattleRoundDummy("tab_attacker_energerBack", orb);
				else
					host.startTemporaryTaskOnBattle("tab_attacker_energerBack", orb);
			}
	}

	static Flow<> tabEnergy(Context &c, ViewRef<BattleView> view, Value child, Point from, std::string efxName)
	{
		auto unit = view->getCharNodeByInfo(child["actParam"]["target"]);
		auto *hero = dynamic_cast<BattleHero *>(unit.get());
		auto orb = hero ? view->gemBoardView->effects.getOrCreateGemEffectNode(efxName, BattleDef::zOrder::Z_MP_EFFECT) : nullptr;
		if (orb) {
			Point to = hero->getCampPos(), way = to - from;
			double side = (randomWhole(1, 3) == 3 ? 1 : -1) * randomWhole(10, 20) / 100.0, along = randomWhole(15, 40) / 100.0;
			Point bend = from + way * along + Point{-way.y, way.x} * side;
			double seconds = way.length() / gemRead::getEnergySpeed(view->gemBoardView->showCombo);
			if (developer::isOn("showEnergyPath")) {
				auto drawn = make<DrawNode>();
				drawn->bezier(from, bend, bend, to, {255, 0, 255, 255}, 2);
				view->contentNode->addChild(drawn, 1000);
				drawn->run(sequence({delay(seconds), removeSelf()}));
			}
			orb->setPosition(from);
			orb->setScale(1.3);
			soundAux->playName("sound_battle_mana_received");
			orb->run(eased(bezierTo(seconds, bend, bend, to), gemRead::getEnergyEasing()));
			co_await g_t::delay(seconds);
			view->gemBoardView->effects.pushGemEffectNode(orb);
			soundAux->playName("sound_battle_manarecover");
			hero->playBackEnergyStart();
		}
		co_await c.call("mana", of(child, view));
	}
};

const BattleActionClass<BattleActionGemAttack> battleActionGemAttackEntry{"BattleActionGemAttack"};

} // namespace

} // namespace game
