#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

// The council hall: the kingdom's houses and the heroes who look after each, and the way to all ministers.
class CouncilMainView : public topBarPanel, public JumpTarget {
public:
	struct Args {
		bool isOpenOverView = false; // goes on to all ministers
		static Args from(const Value &data) { return {data["isOpenOverView"].toBool()}; }
	};
	explicit CouncilMainView(Node &layout);
	void onInit(const Args &args);
	void onJump(const Value &param) override { goOn(Args::from(param)); }
	Ref<Node> gameGuide_getTarget(const std::string &item) override; // "place": the first that is free

private:
	class House;
	void onMessageListener() override;
	void onRestore() override { update(); }
	void goOn(const Args &args);
	void update();
	void goToFreePlace();
};

} // namespace game
