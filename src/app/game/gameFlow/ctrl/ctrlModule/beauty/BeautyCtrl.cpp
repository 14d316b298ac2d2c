#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"

#include "app/common/UnlockLogic.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "server/PlayerEnum.h"

namespace game {

const Controller<BeautyCtrl> beautyCtrlEntry{"BeautyCtrl", Stage::EARLY};

void BeautyCtrl::onMessageRegister()
{
	push("beautySync", [this](const Value &content) {
		beauties_.clear();
		take(content);
	});
	push("beautyChange", [this](const Value &content) {
		for (const Value &record : content["partners"].items())
			if (int64_t id = record["partnerID"].toWhole(); record["isGet"].toBool() && !getBeautyInfoByID(id))
				send("MSSSAGE_SERVER_HAREM_PARTENER_ADD", {{"partnerID", id}});
		take(content);
	});
}

void BeautyCtrl::take(const Value &content)
{
	for (const Value &record : content["partners"].items())
		beauties_[record["partnerID"].toWhole()] = fromRecord<Beauty>(record);
	send("MSSSAGE_SERVER_HAREM_SYNC");
}

int BeautyCtrl::getPartnerOriginalSex() const
{
	auto &player = ctrl<PlayerBaseCtr>();
	return player.getSexualOrientation().value_or(player.getSexIsMale() ? SexEnum::FEMALE : SexEnum::MALE);
}

int BeautyCtrl::getPartnerSex(int64_t partnerID) const
{
	auto known = beauties_.find(partnerID);
	return known != beauties_.end() && known->second.sex ? known->second.sex : getPartnerOriginalSex();
}

std::optional<Beauty> BeautyCtrl::getBeautyInfoByID(int64_t partnerID) const
{
	auto known = beauties_.find(partnerID);
	return known != beauties_.end() && known->second.isGet ? std::optional(known->second) : std::nullopt;
}

std::vector<Beauty> BeautyCtrl::getBeautyList() const
{
	std::vector<Beauty> all;
	for (auto &[id, beauty] : beauties_)
		if (beauty.isGet)
			all.push_back(beauty);
	std::stable_sort(all.begin(), all.end(), [](auto &a, auto &b) {
		return std::pair(a.intimateLv, a.intimateExp) > std::pair(b.intimateLv, b.intimateExp);
	});
	return all;
}

Value BeautyCtrl::getBeautyAvatarCfg(int64_t partnerID, int sex) const
{
	int shown = sex ? sex : getPartnerSex(partnerID);
	auto own = getBeautyInfoByID(partnerID);
	int worn = own ? skinRead::getAvatar(own->lookID, shown) : 0;
	return worn ? resourceRead::getAvatarConfig(worn) : beautyRead::getBeautyAvatarCfg(partnerID, shown);
}

Value BeautyCtrl::getPartnerLookCfgData(int64_t partnerID, const std::string &field, int sex) const
{
	return field == "name" ? beautyRead::getBeautyName(partnerID, sex ? sex : getPartnerSex(partnerID))
						   : beautyRead::getBeautyCfgByPartnerID(partnerID)[field];
}

void BeautyCtrl::reqPartnerSex(int64_t partnerID, int sex)
{
	if (sex != getPartnerSex(partnerID))
		request("partnerSexChoose", Value::table({{"partnerID", partnerID}, {"sex", sex}}),
				[partnerID](const Value &) { game::send("MESSAGE_PARTNER_SEX", {{"partnerID", partnerID}}); });
}

void BeautyCtrl::resetData(bool)
{
	beauties_.clear();
}

const UnlockCondition partner{
	ConditionTypeEnum::PARTNER,
	[](const Value &condition) { return bool(ctrl<BeautyCtrl>().getBeautyInfoByID(condition.at(2).toWhole())); },
	[](const Value &condition) {
		Value name = ctrl<BeautyCtrl>().getPartnerLookCfgData(condition.at(2).toWhole(), "name");
		return i18nt("partner_condition", {{"name", i18nt(name)}});
	},
	{"MSSSAGE_SERVER_HAREM_SYNC"}};

} // namespace game
