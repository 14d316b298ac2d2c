#pragma once

#include "engine/base/Value.h"
#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"

namespace game {

class BattleView;

// A skill of the battlefield that strikes every so many rounds: its bar fills, a part a round, and a banner tells the blow.
// "btnIntro" explains it.
class BattleFieldSkillFeatureNode : public View {
public:
	explicit BattleFieldSkillFeatureNode(Node &node);
	void updateInfo(int fieldID, int loopRound, int leftRound); // left until it strikes, of so many
	void showTrigger();

private:
	void showSplitLines(int count);
	void showFull(bool isFull);

	int fieldID_ = 0;
	Ref<ProgressBar> progressBar = child<ProgressBar>("progressBar");
	Ref<Node> nodeTextName = child("nodeTextName");
	Point bannerAt_ = nodeTextName->getPosition();
};

// What lies on the whole battlefield, as the row of field_skill_show says: beside the limits, as a panel that tells how much
// it has grown, or as a bar that fills up to its next blow. Fights of the group season have a button for theirs.
class BattleFieldSkills {
public:
	explicit BattleFieldSkills(BattleView &view);
	void init(int battleType);

	void onListSync(const Value &skillIDList);
	void onRoundSync(const Value &actParam);                                  // {skillFieldID, loopRound, leftRound}
	void onTriggered(const Value &actParam);                                  // {skillFieldID, triggerTimes}
	ViewRef<BattleFieldSkillFeatureNode> feature() const { return feature_; } // null: no such skill

private:
	void showBesideLimits(int fieldID, const std::string &after = {}) const;
	void showPanel(const Value &param);
	void makeFeature(const Value &param);

	BattleView &view_;
	ViewRef<BattleFieldSkillFeatureNode> feature_;
};

} // namespace game
