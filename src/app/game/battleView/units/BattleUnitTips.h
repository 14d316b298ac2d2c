#pragma once

#include "app/common/ui/basePanel.h"
#include "app/game/commonView/items/owned.h"

namespace game {

class BattleChar;

// What a unit is and can do, and what lies on it, for as long as a finger rests on it. Told once, as it is at that moment.
class BattleUnitTips : public basePanel {
public:
	struct Args {
		ViewRef<BattleChar> target;
		std::string cd;              // an enemy's rounds until it strikes, "S" before a skill
		OwnedCall<> hideHandel = {}; // when the panel has left the screen
	};
	explicit BattleUnitTips(Node &layout);
	void onInit(const Args &args);

	static void openFor(BattleChar &unit, const std::string &cd = {}); // in place of an open one
	static void closeAll();

private:
	void onExitPanel() override;
	void showAttribute(const char *label, const BattleChar &unit, const char *attribute, int64_t now);
	void showSkills(const BattleChar &unit);
	void fit();
	Ref<Node> addRow(const char *rows, const std::string &icon, const Value &title, const Value &desc,
					 const std::string &note = {});
	void showHero(const BattleChar &unit);
	OwnedCall<> hideHandel_;
};

// The panel of heroes shows more: attack, defence and who fights at their side.
struct BattleHeroTips : BattleUnitTips {
	using BattleUnitTips::BattleUnitTips;
};
struct BattleEnemyTips : BattleUnitTips {
	using BattleUnitTips::BattleUnitTips;
};

} // namespace game
