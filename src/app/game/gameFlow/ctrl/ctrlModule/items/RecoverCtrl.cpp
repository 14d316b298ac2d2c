#include "app/game/gameFlow/ctrl/ctrlModule/items/RecoverCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"

namespace game {

const Controller<RecoverCtrl> recoverCtrlEntry{"RecoverCtrl", Stage::EARLY};

static Value rules()
{
	return gConfig->getServerConfig("bag_variable", 1, true);
}

void RecoverCtrl::onMessageRegister()
{
	push("bagRoomSync", [this](const Value &content) {
		bought_ = content["bought"].toInt();
		send("MESSAGE_BAG_ROOM_SYNC");
	});
}

bool RecoverCtrl::isEnoughtBag() const
{
	return ctrl<PlayerBagCtrl>().getKindCount() < rules()["room"].toInt() + bought_ * getBagStep();
}

int RecoverCtrl::getBagStep() const
{
	return rules()["step"].toInt();
}

std::optional<ItemInfo> RecoverCtrl::getBagPrice() const
{
	Value price = rules()["prices"].at(bought_ + 1);
	return price ? std::optional(ItemInfo::from(price)) : std::nullopt;
}

void RecoverCtrl::reqBuyBagRoom()
{
	request("bagBuyRoom", Value::table({{"bought", bought_}}));
}

} // namespace game
