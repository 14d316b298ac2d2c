#pragma once

#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The workshop: what it is doing, who looks after it, and the recipes. Who looks for a thing is led on to its recipe.
class ProduceMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		int64_t thingID = 0;
		static Args from(const Value &data) { return {data["thing"].toWhole()}; }
	};
	explicit ProduceMainView(Node &layout)
		: ProduceMainView(layout, SystemDef::SystemID::PRODUCE, introduceDef::SystemIntroduceType::PRODUCE)
	{
	}
	void onInit(const Args &args);
	void onJump(const Value &param) override { showRecipeOf(Args::from(param).thingID); }

protected:
	ProduceMainView(Node &layout, int house, int rules); // any house that makes things

private:
	void onMessageListener() override;
	void onCollected(const Value &message);
	void refresh();
	void showRecipes();
	void showRecipeOf(int64_t thingID);

	const int house_; // its system
};

// The training camp is another such house, without tabs.
class TrainingMainView : public ProduceMainView {
public:
	explicit TrainingMainView(Node &layout)
		: ProduceMainView(layout, SystemDef::SystemID::TRAINCAMP, introduceDef::SystemIntroduceType::TRAIN)
	{
	}
};

} // namespace game
