#include "app/game/gameFlow/ctrl/ctrlModule/player/ProfileCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/gameFlow/QXLoginView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/files/localSettingRead.h"
#include "server/PlayerEnum.h"
#include "server/profile.h"

namespace game {

const Controller<ProfileCtrl> profileCtrlEntry{"ProfileCtrl", Stage::EARLY};

constexpr const char *choiceSetting = "Game:NewLord:choice-table";

int ProfileCtrl::Choice::sex() const
{
	return gConfig->getServerConfig("player_image", imageHeadID, true)["gender"].toInt(SexEnum::MALE);
}

void ProfileCtrl::Choice::drawName()
{
	name = PlayerBaseCtr::getName(sex());
	isDrawn = true;
}

ProfileCtrl::Choice ProfileCtrl::getChoice()
{
	Value kept = ZadaDConfigGet(choiceSetting, {.byUID = true});
	return {kept["imageHeadID"].toInt(1), kept["name"].toText(), !kept["isOwn"].toBool(), kept["isNaming"].toBool()};
}

void ProfileCtrl::keep(const Choice &choice)
{
	ZadaDConfigSet(choiceSetting,
				   Value::table({{"imageHeadID", choice.imageHeadID},
								 {"name", choice.name},
								 {"isOwn", !choice.isDrawn},
								 {"isNaming", choice.isNaming}}),
				   {.byUID = true});
}

void ProfileCtrl::reqChoose(const Choice &choice, std::function<void(int code)> refused)
{
	Value asked = Value::table({{"imageHeadID", choice.imageHeadID}, {"name", choice.name}});
	auto done = [this](const Value &) {
		rememberName();
		send("MESSAGE_PLAYER_CHOOSE");
	};
	request("playerChoose", asked, done, std::move(refused));
}

bool ProfileCtrl::isGoodName(const std::string &name)
{
	Value problem = name.empty() ? i18nt("lord_name_wrong") : shieldedWordsRead::isNameShieldWord(name) ? i18nt(190033) : Value();
	if (problem)
		ZadaDShowMsgTip(problem);
	return !problem;
}

int64_t ProfileCtrl::getNamePrice() const
{
	return server::priceOfName(changes_);
}

bool ProfileCtrl::isNamedToday() const
{
	return changes_ && lastDay_ == TimeTools::today();
}

void ProfileCtrl::reqRename(const std::string &name)
{
	request("playerRename", Value::table({{"nickname", name}}), [this](const Value &) {
		rememberName();
		send("MESSAGE_CHANGE_NAME_RET_SUCCESS");
	});
}

void ProfileCtrl::reqSign(const std::string &sign)
{
	request("playerSign", Value::table({{"sign", sign}}), [this](const Value &) { send("MESSAGE_CHANGE_NAME_RET"); });
}

void ProfileCtrl::onMessageRegister()
{
	push("playerNameSync", [this](const Value &content) {
		changes_ = content["count"].toWhole();
		lastDay_ = content["day"].toWhole();
	});
}

void ProfileCtrl::resetData(bool)
{
	changes_ = lastDay_ = 0;
}

// The gate greets him by the name that he has chosen.
void ProfileCtrl::rememberName()
{
	auto &player = ctrl<PlayerBaseCtr>();
	localSettings().setItem(lordNameSetting, player.isNamed() ? Value(player.getPlayerName()) : Value());
	if (!player.isNew())
		ZadaDConfigSet(choiceSetting, {}, {.byUID = true});
}

} // namespace game
