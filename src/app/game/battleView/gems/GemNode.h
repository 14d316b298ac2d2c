#pragma once

#include "app/game/gameFlow/gamePlay/battle/ClientGemBoard.h"
#include "engine/draw/Sprite.h"
#include "engine/node/View.h"

namespace game {

// One gem on the screen: its picture by element, kind and effect, the glow of special gems, the rounds that it still
// counts, a pulse as a hint and two kinds of shake. The board's view moves it; what it does by itself happens in its
// inner container, so both go together.
class GemNode : public View {
public:
	static constexpr double gemSpriteShare = 0.95; // of its cell
	explicit GemNode(Node &on);

	void setCellSize(Size size);
	void init(const GemPtr &record); // shows this gem
	void reset();                    // nobody's any more
	void updateNodeName();           // in the tree of nodes it is called after its cell
	void updateViewOfHitPoints();
	void updateViewOfRoundPoints();
	bool checkIsManualMovable() const { return gem && gem->isManualMovable(); }
	bool checkIsSameGem(const Value &other) const; // {gemFactionType, gemKindType, gemEffectType}

	std::string getUIRCString() const;   // "[id] (row,column) [element,kind]"
	void setUIRCVisible(bool isVisible); // that over it, for developers

	void showHintAction();
	void stopHintAction();
	void playShakeAction(double time = 0.4167, int shakeCount = 8, double low = 2.5, double high = 3.7);
	void playShakeAction_cantManualMove() { playShakeAction(0.6333, 8, 3.5, 5); }
	void stopPlayActionAndResetTransform();

	GemPtr gem;
	const Ref<Node> nodeContainer = make<Node>();
	const Ref<Sprite> baseIconSprite = make<Sprite>();

private:
	void showGlow();
	Ref<Node> nodeGemGlow_, nodeRoundPoints_;
	NodeList nodeEfx_hpExtra_;       // behind it and around it
	const void *counting_ = nullptr; // the gem whose rounds are shown, down to 0
};

} // namespace game
