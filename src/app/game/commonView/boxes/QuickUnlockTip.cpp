#include "app/game/commonView/boxes/QuickUnlockTip.h"

#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "engine/layout/Container.h"
#include "engine/widget/Button.h"

namespace game {

QuickUnlockTip::QuickUnlockTip(Node &bubble) : baseView(bubble)
{
	child<Button>("btnJump")->setClickCallback([this] { onBtnJump(); });
}

void QuickUnlockTip::init(const Value &tip, int attributeType)
{
	attributeType_ = attributeType;
	Ref<Label> text = child<Label>("labQuickTip");
	ZadaDChangeTextToHtml(text);
	setLocalString(text, tip);
	forceDoLayout(*child("layoutQuickTip"));
	updataTipShow();
}

void QuickUnlockTip::onMessageListener()
{
	for (const char *message : {"MESSAGE_TRADE_SUBSCRIBE_UPDATE", "MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED"})
		listen(message, [this] { updataTipShow(); });
}

void QuickUnlockTip::updataTipShow()
{
	if (attributeType_)
		node.setVisible(!ctrl<AttributeCtrl>().isUnlock(attributeType_) && !lacksStore(SystemDef::SystemID::SUBSCRIBE));
}

void QuickUnlockTip::onBtnJump()
{
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::SUBSCRIBE, Value::table({{"noShowCastle", true}}));
}

} // namespace game
