#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Enum.h"

namespace game {

// From where the player was on his way when he bought something: whoever leads him to a shop says so, and the order for the
// store tells the maker's statistics.
//
//	ctrl<SourceMgr>().setSource(SourceMgr::SourceType::GiftPack);
class SourceMgr : public CtrlBase {
public:
	ENUM(SourceType, MainSide = 1, TopRes, GiftPack, Popup, Insufficient, Welfare, MainBottom, SectionPower);
	void setSource(int type) { source_ = type; }
	int getSource() const { return source_; } // the last one; 0: nobody has led him yet

private:
	int source_ = 0;
};

} // namespace game
