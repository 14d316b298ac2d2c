#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// Who the player is.
class PlayerBaseCtr : public CtrlBase {
public:
	std::string getPlayerID() const; // "" before the login
	std::string getPlayerName() const { return baseInfo["nickname"].toText(); }
	int getLevel() const { return baseInfo["level"].toInt(); }
	int getVIPLevel() const { return baseInfo["vipLevel"].toInt(); }

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	Value baseInfo; // the content of playerBaseSync
};

} // namespace game
