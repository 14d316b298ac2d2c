#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/ProfileCtrl.h"
#include "engine/files/TypedText.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "server/ResourceEnum.h"

// What the player writes himself in his profile. A refusal keeps what he has typed.
namespace game {

namespace {

class RoleNameView : public touchPanel {
public:
	explicit RoleNameView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnRandomName")->setClickCallback([this] {
			inputName_->setString(PlayerBaseCtr::getName(ctrl<PlayerBaseCtr>().getSex()));
		});
		for (const char *button : {"btnPay", "btnFree"})
			child<Button>(button)->setClickCallback([this] { rename(); });
	}
	void onInit()
	{
		auto &profile = ctrl<ProfileCtrl>();
		inputName_->setString(ctrl<PlayerBaseCtr>().getPlayerName());
		bool isFree = !profile.getNamePrice();
		setLocalString(child<Label>("labNote"), i18nt(isFree ? "profile_free" : "lord_name_today"));
		child("btnFree")->setVisible(isFree);
		child("btnPay")->setVisible(!isFree);
		showPrice();
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_CHANGE_NAME_RET_SUCCESS", [this] { closePanel(); });
		listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this] { showPrice(); });
	}
	void showPrice() { game::showPrice(*child<Button>("btnPay"), price()); }
	static Cost price() { return {ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, ctrl<ProfileCtrl>().getNamePrice()}; }
	void rename()
	{
		std::string name = engine::withoutBlanks(inputName_->getString());
		if (name == ctrl<PlayerBaseCtr>().getPlayerName())
			return closePanel();
		if (ctrl<ProfileCtrl>().isNamedToday())
			return ZadaDShowMsgTip(i18nt("lord_name_today"));
		if (ProfileCtrl::isGoodName(name))
			ZadaDShowConditionBuyLimit(*this, {.cost = price().count ? price().toValue() : Value(),
											   .handler = [name] { ctrl<ProfileCtrl>().reqRename(name); },
											   .titleID = 190031,
											   .msg = i18nt("lord_name_question", {{"name", escapeMarkup(name)}})});
	}

	Ref<EditBox> inputName_ = child<EditBox>("inputName");
};

class RoleSignView : public touchPanel {
public:
	struct Args {
		std::string sign;
		static Args from(const Value &data) { return {data["sign"].toText()}; }
	};
	explicit RoleSignView(Node &layout) : touchPanel(layout)
	{
		setHaveTextField(true);
		child<Button>("btnConfirm")->setClickCallback([this] {
			std::string sign = engine::withoutBlanks(child<EditBox>("inputSign")->getString());
			if (shieldedWordsRead::hasShieldedWord(sign))
				return ZadaDShowMsgTip(i18nt(190034));
			ctrl<ProfileCtrl>().reqSign(sign);
		});
	}
	void onInit(const Args &args) { child<EditBox>("inputSign")->setString(args.sign); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_CHANGE_NAME_RET", [this] { closePanel(); });
	}
};

const Screen<RoleNameView> roleNameViewScreen{"RoleNameView"};
const Screen<RoleSignView> roleSignViewScreen{"RoleSignView"};

} // namespace

} // namespace game
