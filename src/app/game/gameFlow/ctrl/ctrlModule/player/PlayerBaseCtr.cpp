#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"

#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/Random.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<PlayerBaseCtr> playerBaseCtrEntry{"PlayerBaseCtr", Stage::EARLY};

constexpr int64_t daySeconds = 86400;

const UnlockCondition level{ConditionTypeEnum::PLAYER_LEVEL,
							[](const Value &condition) { return ctrl<PlayerBaseCtr>().getLevel() >= condition.at(2).toInt(); },
							[](const Value &condition) { return i18nt(332001, {{"lv", condition.at(2)}}); },
							{"MESSAGE_PLAYER_INFO_SYNC", "MESSAGE_LEVEL_EXP_UPDATE"}};
const UnlockCondition activeTime{
	ConditionTypeEnum::PLAYER_ACTIVE_TIME, // in days
	[](const Value &condition) { return ctrl<PlayerBaseCtr>().getCreateDay() >= condition.at(2).toInt(); },
	[](const Value &condition) { return i18nt(332002, {{"day", condition.at(2)}}); },
	{"MESSAGE_PLAYER_INFO_SYNC", "MESSAGE_MAINSCEN_NEWDAY"}};

Value PlayerBaseCtr::getPlayerLevelCfg(int of)
{
	return gConfig->getServerConfig("player_level", of, true);
}

int64_t PlayerBaseCtr::getExpMax() const
{
	return getPlayerLevelCfg(getLevel())["levelUpExp"].toWhole();
}

double PlayerBaseCtr::getExpPercent() const
{
	int64_t whole = getExpMax();
	return whole > 0 ? std::min(100.0, 100.0 * double(getExp()) / double(whole)) : 100;
}

Value PlayerBaseCtr::getLevelStringForLevel(int of)
{
	return i18nt(332003, {{"lv", of}});
}

int PlayerBaseCtr::getCreateDay() const
{
	int64_t since = baseInfo["createTime"].toWhole();
	return since > 0 ? int((ctrl<TimeCtrl>().getServerTime() - since) / daySeconds) : 0;
}

std::string PlayerBaseCtr::getAllianceName() const
{
	return ctrl<AllianceCtrl>().getAllianceName();
}

bool PlayerBaseCtr::getSexIsMale() const
{
	return getSex() == SexEnum::MALE;
}

std::optional<int> PlayerBaseCtr::getSexualOrientation() const
{
	int sex = baseInfo["sexualOrientation"].toInt();
	return sex ? std::optional(sex) : std::nullopt;
}

Value PlayerBaseCtr::getDress() const
{
	Value dress = Value::table();
	for (const char *part : {"headID", "suitID", "imageHeadID", "headFrameID", "backgroundID", "avatar"})
		dress.set(part, baseInfo[part]);
	return dress;
}

std::string PlayerBaseCtr::getName(int sex)
{
	auto any = [](const Value &list) { return list.at(randomWhole(1, int(list.size()))).toText(); };
	const Value &names = gConfig->getClientTable("player_name")[Value(sex)];
	return any(names["begin"]) + any(names["end"]) + " " + any(names["family"]);
}

void PlayerBaseCtr::requrestLanguageClientSyn()
{
	request("languageClientSyn", Value::table({{"language", gConfig->getLanguage()}}),
			[this](const Value &) { send("MESSAGE_CHAT_LANGUAGE"); });
}

void PlayerBaseCtr::onMessageRegister()
{
	push("playerBaseSync", [this](const Value &content) {
		baseInfo = content;
		send("MESSAGE_PLAYER_INFO_SYNC");
		send("MESSAGE_DRESS_INFO_SYNC");
	});
	push("playerLevelSync", [this](const Value &content) { takeLevel(content); });
}

void PlayerBaseCtr::takeLevel(const Value &content)
{
	int before = content["before"].toInt(getLevel());
	baseInfo.set("level", content["level"]);
	baseInfo.set("exp", content["exp"]);
	send("MESSAGE_LEVEL_EXP_UPDATE");
	if (getLevel() <= before)
		return;
	isUpgrade_ = true;
	send("MESSAGE_LEVEL_UP", {{"level", getLevel()}, {"before", before}});
}

void PlayerBaseCtr::setUpgradeShown()
{
	if (std::exchange(isUpgrade_, false))
		request("newsSeen", Value::table({{"what", "level"}}));
}

void PlayerBaseCtr::resetData(bool)
{
	baseInfo = {};
	isUpgrade_ = false;
}

} // namespace game
