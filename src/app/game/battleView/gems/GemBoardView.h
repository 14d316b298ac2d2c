#pragma once

#include "app/common/read/gemRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/battleView/gems/GemBoomTree.h"
#include "app/game/battleView/gems/GemEffects.h"
#include "app/game/battleView/gems/GemNode.h"
#include "engine/node/Touch.h"

namespace game {

// What the player does on a gem board: swaps two gems, or taps one.
struct GemInput {
	ViewRef<GemNode> gemNode1, gemNode2;
};

// Draws the gem board and turns touches on it into inputs. It decides nothing: whoever owns it gets each input, asks the
// rules, and calls the animations below in the order that the answer has. They expect the board in the state that
// they are to show. The battle and the gem mini-game use it.
//
// The layout that it works on has "gemsContainer", "boardMask", "node_gems" (the board's rectangle) and "chessBoard".
class GemBoardView : public Owner {
public:
	struct Host {
		Ref<Node> contentNode, effectContainer, comboNode;
		vandoContext *mainContext = nullptr; // runs what outlasts a call
		std::function<void(const GemInput &)> notifyUserInput;
		std::function<double(int combo)> getGemAttackFactorOfCombo = [](int) { return 1; };
		std::function<void(double seconds, int strength)> playShakerEffect = [](double, int) {}; // of the whole screen
	};
	explicit GemBoardView(Host host);
	~GemBoardView() { endLife(); }

	// --- places, in the space of the gems' container, which is that of the effects too
	Point convRL2Pos(int row, int col) const; // a cell's middle
	Rect convRL2Rect(int row, int col) const;
	Point convRL2PosWP(int row, int col) const { return contentNode->toWorld(convRL2Pos(row, col)); }
	Rect getAreaRect() const { return areaRect_; }
	ViewRef<GemNode> getGemNodeByGemId(int gemId) const;
	ViewRef<GemNode> getGemNodeByRC(int row, int col) const;

	// --- for developers
	void toggleGemVisible(); // what lies below
	void toggleInfo();       // each gem's name over it; those that come later have none
	enum class TestType { NONE, TEST_SAME_GEM };
	void setTestInfo(TestType testType, std::function<void(GemNode &touched)> testCallBack = {}); // instead of moves
	TestType getTestType() const { return testType_; }

	// --- the chosen gem
	void showSel(const GemNode &gemNode);
	void resetSel();
	void endChoice(); // the frame goes; a finger that is down stays on its gem

	// --- arrival, swap, drop and refill (GemBoardView.cpp)
	void initGemBoard(ClientGemBoard &gemBoard); // its gems wait below the board
	Tab tabPlayGemDeparture();
	Tab tabPlayGemArrival(double chessBoardOpacity = 255);
	Tab tabSwapAct(const ClientGem &gem, const ClientGem &gem2, bool isBack = false); // before they are exchanged
	Tab tabShuffleAct();
	Tab tabDropGems(const std::vector<GemPtr> &dropList);
	Tab tabNewGems(const std::map<int, std::vector<GemPtr>> &newList);
	void newSpecialGems(const std::vector<GemPtr> &gems);

	// --- booms and changes of gems (GemBooms.cpp)
	Tab tabBoomGems(const Value &actParam, const std::vector<GemPtr> &boomList, const Value &triggerBoomSList);
	Tab tabBoomSpecialAct(const std::vector<GemPtr> &boomList, const Value &triggerBoomSList); // GemSpecialBooms.cpp
	Tab tabNormalBoomList(const std::vector<GemPtr> &boomList);
	bool flag_isNeedPlayEffectGemDisappear = false; // a light stays where a gem has been
	bool flag_isShowBoomGemColEffect = true;        // columns of burst gems shine up to the enemies
	Tab tabChangeGems(const std::vector<GemPtr> &gems);
	Tab tabPlayGemSelfDestruct(const GemPtr &gem);
	Tab tabChangeGemSkinShow(); // the player has chosen another one

	// --- what flies off and what tells of it (GemAttackers.cpp)
	void playBoomGemColEffect(const std::vector<GemPtr> &boomList); // lights in their columns
	void playColAuxiliary(int col);                                 // the light of one, unless it shines
	void playSfx_gemshoot();                                        // once for a volley
	Ref<Node> getOrCreateGemAttacker(int row, int col, int faction);
	double flyUp(Node &attacker, double height, bool isFading = false); // ever faster; how long it takes
	void playGemAttackerBoom(Point at);
	void updateShowCombo(int combo);                                      // from the second match of a move on
	void dimFlashes(bool isFast);                                         // in a fast battle
	void setBoardMaskVisibleWithFade(bool visible, double seconds = 0.2); // the enemies' turn
	void setBoardMaskVisible(bool visible);
	int showCombo = 0, boomGemCount = 0;
	static int getComboEfxLvl(int combo) { return combo <= 2 ? 1 : combo <= 4 ? 2 : combo <= 6 ? 3 : 4; }

	const Ref<Node> contentNode, effectContainer, comboNode;
	GemEffects effects; // kept and used again

private:
	static constexpr int maxGemZOrder = 28;
	enum class SwapDirection { NONE, LEFT, UP, RIGHT, DOWN };
	static SwapDirection judgeDirection(double angle);
	void onGemNodeClick(Point from, Point to); // a finger has moved
	void onGemNodeTapped();
	void trySwap(const ViewRef<GemNode> &gem, const ViewRef<GemNode> &gem2);
	bool isOpen() const { return gemBoard_ && !gemBoard_->isOperation; }
	void listenToTouches();
	Tab tabBoomGemTrees(const std::vector<GemBoomTree> &trees);
	Tab tabBoomGemTree(const GemBoomTree &tree);
	Flow<> boomOneSGemQuad(Context &c, GemBoomTree tree);
	Flow<> boomOneSGemQuadDiagonal(Context &c, GemBoomTree tree);
	Flow<> boomOneSGemPenta(Context &c, GemBoomTree tree);
	Flow<> boomOneSGemPentaDiagonal(Context &c, GemBoomTree tree);
	Flow<> strikeByLightning(Context &c, GemPtr from, GemBoomTree target, double after);
	void playGemQuadBoomPhysicEffect(const ClientGem &gem);
	void playDiagonalBeams(const ClientGem &gem, const std::string &effect);
	void swell(const ClientGem &gem, double seconds);
	void shakeGems(const std::vector<GemBoomTree> &trees, double seconds, int count, double low, double high);
	Tab tabExtraElimateEffect(const GemPtr &gem, const gemRead::BoomEffect &extra);
	Tab tabNormalBoom(int row, int col, int faction);
	Tab tabNormalBoom_HPChange(const GemPtr &gem);
	static void playSound_elimiateCombo(int count);

	ViewRef<GemNode> getOrCreateGemNode();
	ViewRef<GemNode> createGemNodeOnRC(const GemPtr &gem);
	void recycleGemNode(int gemId);
	void recycleAllGemNode();
	void fill(GemNode &view) const;

	Host host_;
	ClientGemBoard *gemBoard_ = nullptr;
	Ref<Node> gemsContainer_, boardMask_, nodeGems_, chessBoard_, spriteSel_;
	Point basePos_;
	Size cell_;
	Rect areaRect_;
	std::map<int, ViewRef<GemNode>> useGemNodes_; // by gem id
	std::vector<ViewRef<GemNode>> unUseGemNodes_;

	std::map<int, Ref<Node>> auxiliaryEffects_; // by column
	bool isComboAnimation_ = false, isShotHeard_ = false;

	ViewRef<GemNode> curGem_, prevGem_; // touched; chosen
	bool isTriggerMove_ = false, singleIsMoved_ = false, isShowInfo_ = false;
	TestType testType_ = TestType::NONE;
	std::function<void(GemNode &touched)> testCallBack_;
};

} // namespace game
