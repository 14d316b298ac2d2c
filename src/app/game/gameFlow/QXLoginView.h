#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"

namespace game {

// The first screen: shows how the start and the login go on, and hands the player into the game.
class QXLoginView : public basePanel {
public:
	explicit QXLoginView(engine::Node &layout);

	void startUpdate();
	void endUpdate() {}
	void preInitEnd() {}
	void startGame();                                             // the login may begin
	void startLogin();
	void setFlowStep(const std::string &flowName, const Value &cfg = {}); // a key of LoginFlowConfig; cfg {pro, tip}
	void onRestore() override;                                    // waits for the player again
	void enterGame();
	TabOf<std::string> tabGetDevLoginInfo(); // puts out the account once the player has tapped "start"

private:
	void showProgress(double percent, const std::string &tip);

	engine::Ref<engine::Node> nodeStart = child("nodeStart"), nodeProgress = child("nodeProgress");
	engine::Ref<engine::Label> txtTip = child<engine::Label>("txtTip");
};

} // namespace game
