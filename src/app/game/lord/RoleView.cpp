#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/playerCard.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerOtherCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// The player's own profile: what others see of him, his number, and the ways to his wardrobe and the settings. A pen stands where
// he can write himself.
class RoleView : public playerCard {
public:
	explicit RoleView(Node &layout) : playerCard(layout)
	{
		auto leadsTo = [this](const char *button, int jumpID) {
			child<Button>(button)->setClickCallback([jumpID] { ctrl<SystemJumpCtrl>().JumpTo(jumpID); });
		};
		leadsTo("btnWardrobe", JumpDef::JumpID::DRESS);
		leadsTo("btnSettings", JumpDef::JumpID::SETTING);
		child<Button>("btnName")->setClickCallback([] { gUIMgr->showBox("RoleNameView"); });
		child<Button>("btnSign")->setClickCallback([this] { gUIMgr->showBox("RoleSignView", Value::table({{"sign", sign_}})); });
		child<Button>("btnCopy")->setClickCallback([] {
			ZadaDCopyText(ctrl<PlayerBaseCtr>().getPlayerID());
			ZadaDShowMsgTip(i18nt("profile_copied"));
		});
	}
	void onInit()
	{
		child("nodeInfo")->setVisible(false); // until it is known
		ask();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_PLAYER_MESSAGE_INFO", [this](const Value &message) {
			if (ctrl<PlayerBaseCtr>().isOwn(message["playeInfo"]["uid"].toWhole()))
				show(message["playeInfo"], message["strongLineup"]);
		});
		listen("MESSAGE_PLAYER_INFO_SYNC", [this] { ask(); });
		listen("MESSAGE_LOCALIZATION_CHANGED", [this] { ask(); }); // another one has other marks in numbers
	}
	void onRestore() override { ask(); }

	void ask()
	{
		if (std::string id = ctrl<PlayerBaseCtr>().getPlayerID(); !id.empty())
			ctrl<PlayerOtherCtrl>().requestPlayeInfo(Value(id).toWhole());
	}
	void show(const Value &info, const Value &lineup)
	{
		auto &player = ctrl<PlayerBaseCtr>();
		child("nodeInfo")->setVisible(true);
		showPlayer(info);
		showDeeds(info, lineup);
		sign_ = info["sign"].toText();
		if (sign_.empty())
			setLocalString(child<Label>("labSign"), i18nt("profile_sign"));
		setLocalString(child<Label>("labSeen"), i18nt("profile_days", {{"day", player.getCreateDay() + 1}}));
		child<Label>("labID")->setString(player.getPlayerID());
		child<ProgressBar>("barExp")->setPercent(player.getExpPercent());
		child("labExp")->setVisible(player.getExpMax() > 0); // at the last level nothing is to come
		child<Label>("labExp")->setString(groupThousands(player.getExp()) + " / " + groupThousands(player.getExpMax()));
	}

	std::string sign_; // what he says of himself
};

const Screen<RoleView> roleViewScreen{"RoleView"};

} // namespace game
