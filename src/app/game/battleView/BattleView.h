#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/battleView/BattleDef.h"

namespace game {

class BattleAuto;
class BattleCasting;
class BattleChar;
class BattleControls;
class BattleEnemyView;
class BattleFieldSkills;
class BattleGuide;
class BattleHeroView;
class BattleItems;
class BattleLimits;
class BattleScene;
class BattleTexts;
class BattleWaves;
class GemBoardView;

// The screen on which a battle is fought: the battlefield with the enemies, the gem board, the row of heroes, and what
// stands around them. The host (GameBattle) opens it; the actions of battleActions/ then say what it shows.
//
// This class finds units and places, passes the battle's events on to its parts, and holds whether the player may act. All else
// is done by the parts, such as BattleWaves and BattleCasting, each in files of its name, reached as view.waves, view.casting...
class BattleView : public basePanel {
public:
	explicit BattleView(Node &layout);
	~BattleView() override;
	void init(const Value &battleData); // once, by the host

	const Ref<Node> contentNode = child("contentNode"), effectContainer = child("effectContainer"),
					floatTextContainer = child("floatTextContainer");

	// --- its parts
	const Hidden<BattleScene> scene; // background, black cover, shakes
	const Hidden<BattleTexts> texts; // what rises from units
	const Hidden<BattleEnemyView> enemyView;
	const Hidden<BattleHeroView> heroView;
	const Hidden<BattleCasting> casting;   // who casts, and at whom
	const Hidden<BattleWaves> waves;       // how a wave comes
	const Hidden<BattleControls> controls; // buttons and input blocks
	const Hidden<BattleAuto> autoBattle;   // auto battle, speed, hints
	const Hidden<BattleLimits> limits;     // of time and rounds
	const Hidden<BattleFieldSkills> fieldSkills;
	const Hidden<BattleItems> items;   // that the player has brought along
	const Hidden<BattleGuide> guide;   // leads a newcomer
	Hidden<GemBoardView> gemBoardView; // from init() on

	// --- units
	ViewRef<BattleChar> getCharNodeByInfo(const Value &unitReference) const; // {battleSide, uniqueID}; null: nobody there
	ViewRef<BattleChar> getCharByIndex(int index, const std::string &battleSide) const;
	std::vector<ViewRef<BattleChar>> getUnits(const std::string &battleSide = {}) const; // heroes before enemies
	std::vector<ViewRef<BattleChar>> getLivingUnits(const std::string &battleSide = {}) const;
	bool checkHasAlive(const std::string &battleSide) const { return !getLivingUnits(battleSide).empty(); }
	void updateBattleConfig(const Value &teamConfig, const std::string &battleSide); // a team enters
	std::vector<Value> attackerTeams, defenderTeams;                                 // as they have entered, by wave

	// --- places, in the content node's space, by AreaPositionType
	static Point getAreaPos(const Rect &area, int areaPosType);
	Point getTeamAreaPos(const std::string &battleSide, int areaPosType) const;
	Point getFieldAreaPos(int areaPosType) const;
	Point getGemUnitPos(int row, int col, int areaPosType) const;
	Point getGemAreaPos(int areaPosType) const;

	void playEffect(const std::string &layout, Point at, double scale = 1); // once, above the units

	// --- whether the player may act
	void onWaitInput();
	bool isInWaitInputState = false;
	bool isInputBlocked() const; // it is not the player's turn, or auto battle is on
	bool isTimeStopped = false;  // of the battle's time limit

	// --- called when an action tree has arrived, before it plays
	void onPreprocess_BattleAction_BattleWaveBegin() {}
	void onPreprocess_BattleAction_BattleWaveEnd();
	void onPreprocess_BattleAction_RoundBegin(int round, bool isAttacker);
	void onPreprocess_BattleAction_RoundEnd(int round, bool isAttacker);
	void onPreprocess_BattleAction_AttackerSkillGroup(int casterUniqueID);
	void onPreprocess_BattleAction_ItemSkillGroup();
	void onPreprocess_BattleAction_GameOver();

	// --- called when an action plays
	void onBattleAction_BattleBegin(int count);
	void onBattleAction_BattleEnd() {}
	void onBattleAction_RoundBegin(int round, bool isAttacker);
	void onBattleAction_RoundEnd(int round, bool isAttacker);
	void onBattleAction_EffectBoardReset(const Value &actParam);
	void onBattleAction_EffectBoardChange(const Value &actParam);
	void onSkillGroupFinal_Skill(int count, bool isAttacker);
	void onSkillGroupFinal_Item(int count);
	int battleCount = 1, roundNumber = 0;

	void resetBattleUnitFloatTextNoticeCD(int status); // ResetFloatTextNoticeCDStatus
	// The nodes that follow the battle's clock.
	NodeList getNodeListOfNeedChangeScheduler() const
	{
		return {contentNode, child("centerTop"), child("nodeWorld"), child("effectsAboveUI")};
	}
	void closeAllOtherPanel(); // what may stand over the battle
	void removeNodes_OnGameOver();

private:
	void showDeveloperButton();
	void onMessageListener() override;
	void onNavigateBack() override;
	void onResize() override;
	Ref<Node> gameGuide_getTarget(const std::string &item) override;
};

} // namespace game
