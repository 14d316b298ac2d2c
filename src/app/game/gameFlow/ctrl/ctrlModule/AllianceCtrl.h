#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The player's alliance.
class AllianceCtrl : public CtrlBase {
public:
	int64_t getAllianceID() const { return info_["aid"].toWhole(); } // 0: none
	bool isJoinAlliance() const { return getAllianceID() != 0; }
	std::string getAllianceName() const { return info_["allianceName"].toText(); }
	int getMemberCount() const { return info_["memberNum"].toInt(); }

	void getInfo(); // then MESSAGE_ALLIANCE_GETINFO
	void onEnterGame() override { getInfo(); }
	void resetData(bool) override { info_ = {}; }

private:
	Value info_; // AllianceInfo; nothing without an alliance
};

} // namespace game
