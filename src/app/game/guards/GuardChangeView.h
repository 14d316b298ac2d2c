#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/constdef/heroPartyDef.h"
#include "app/game/commonView/items/owned.h"

namespace game {

// Asks whether a troop may leave the one beside whom it stands, and shows who that is. A lost link takes the question back.
class GuardChangeView : public touchPanel {
public:
	struct Args {
		int heroID = 0; // or a monster's id
		int infoType = heroPartyDef::UnitInfoType::SelfPlayer, cfgType = heroPartyDef::UnitCfgType::Hero;
		OwnedCall<> callBack = {}, cancelHandler = {}; // before the box closes
		static Args from(const Value &data)
		{
			return {data["heroID"].toInt(), data["infoType"].toInt(1), data["cfgType"].toInt(1)};
		}
	};
	explicit GuardChangeView(Node &layout);
	void onInit(const Args &args);

private:
	void onDisconnect() override { closePanel(); }
	void answer(OwnedCall<> Args::*callback);
	Args args_;
};

} // namespace game
