/*
 * Fills the nodes that the player boxes share from one record. showPlayer() also keeps the uid in
 * shown_, which isOwn() compares, so isOwn() means something only after it.
 */
#include "app/game/FriendsViews/playerCard.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/text/Label.h"

namespace game {

void playerCard::showPlayer(const Value &info)
{
	shown_ = info["uid"].toWhole();
	UIUtil::updateHeadNode(*child("nodeHead"), info);
	child<Label>("labName")->setString(info["nickname"].toText());
	setLocalString(child<Label>("labLevel"), i18nt(100693, {{"lv", info["playerLev"]}}));
	// Text 771104 stands in when the record has no alliance name.
	child<Label>("labAlliance")->setString(info["allianceName"].toText(i18n(771104)));
	child<Label>("labPower")->setString(ZadaDGetThousandsDivideStr(info["combat"].toReal()));
	child<Label>("labSign")->setString(info["sign"].toText());
}

void playerCard::writeTo(int64_t uid)
{
	closePanel();
	// uid came by value, so it still holds after closePanel(), even when the caller passed its own
	// shown_. It travels as text.
	ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::CHAT, Value::table({{"userid", std::to_string(uid)}}));
}

bool playerCard::isOwn() const
{
	return ctrl<PlayerBaseCtr>().isOwn(shown_);
}

} // namespace game
