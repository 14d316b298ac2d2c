#pragma once

#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The workshop: what it is doing, who looks after it, and the recipes.
class ProduceMainView : public topBarPanel {
public:
	explicit ProduceMainView(Node &layout)
		: ProduceMainView(layout, SystemDef::SystemID::PRODUCE, introduceDef::SystemIntroduceType::PRODUCE)
	{
	}
	void onInit(const Args &);

protected:
	ProduceMainView(Node &layout, int house, int rules); // any house that makes things

private:
	void onMessageListener() override;
	void onCollected(const Value &message);
	void refresh();
	void showRecipes();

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
