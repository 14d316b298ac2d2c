#include "app/game/TailorSkin/Look.h"

#include "app/common/helpers/attributes.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/publicFactionRead.h"
#include "app/common/read/skinRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "server/ResourceEnum.h"

namespace game::tailor {

Look Look::of(int64_t lookID)
{
	Value row = skinRead::getDecorate(lookID);
	Look look{.lookID = lookID, .kind = row["type"].toInt(), .name = i18nt(row["name"]), .gender = row["gender"].toInt()};
	look.toGain = row["toGain"] ? i18nt(row["toGain"]) : Value("");
	look.avatarID = skinRead::getAvatar(lookID);
	if (look.kind == SkinTypeEnum::PARTER_SKIN) {
		auto &partners = ctrl<BeautyCtrl>();
		look.ownerID = row["partnerID"].toWhole();
		look.avatarID = skinRead::getAvatar(lookID, partners.getPartnerSex(look.ownerID));
		look.ownerName = i18nt(partners.getPartnerLookCfgData(look.ownerID, "name"));
		look.rarity = beautyRead::getBeautyRarity(look.ownerID);
		look.element = beautyRead::getBeautyFaction(look.ownerID);
		look.hasOwner = bool(partners.getBeautyInfoByID(look.ownerID));
		if (auto bonuses = AttributeFormater::formatAttrByAttrList(row["attributes"]); !bonuses.empty())
			look.bonus =
				i18nt(attributeRead::getSpecificationCfg(bonuses.front().type)["descID"], {{"Num", bonuses.front().value}});
	} else if (look.kind == SkinTypeEnum::HERO_SKIN) {
		int heroID = row["heroID"].toInt();
		Value hero = heroRead::getTemplateCfg(heroID);
		look.ownerID = heroID;
		look.ownerName = i18nt(hero["name"]);
		look.rarity = hero["rarity"].toInt();
		look.element = hero["faction"].toInt();
		look.hasOwner = ctrl<heroCtrl>().isHeroHas(heroID);
		look.bonus = i18nt(143004, {{"num", row["powerInspiration"].toWhole() / 100}});
	} else {
		look.ownerName = i18nt(144012);
		look.avatarID = ctrl<PlayerDressCtr>().getMyAvatarIn(lookID);
	}
	return look;
}

bool isWorn(int64_t lookID)
{
	Value row = skinRead::getDecorate(lookID);
	switch (row["type"].toInt()) {
	case SkinTypeEnum::PARTER_SKIN: {
		auto partner = ctrl<BeautyCtrl>().getBeautyInfoByID(row["partnerID"].toWhole());
		return partner && partner->lookID == lookID;
	}
	case SkinTypeEnum::HERO_SKIN: {
		HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(row["heroID"].toInt());
		return hero && hero->skinID == lookID;
	}
	default: return ctrl<PlayerDressCtr>().getCurDress(row["type"].toInt()) == lookID;
	}
}

// One of the look's own, else the lord's, the element's, or a chamber.
std::string getSceneOf(const Look &look)
{
	Value own = skinRead::getDecorate(skinRead::getDecorate(look.lookID)["background"].at(1).toWhole());
	if (look.kind == SkinTypeEnum::HERO_SKIN)
		return publicFactionRead::getBackgroundImage(look.element);
	if (own)
		return own["icon"].toText();
	return look.kind == SkinTypeEnum::PARTER_SKIN ? "bg_chamber_1" : ctrl<PlayerDressCtr>().getBackgroundImage();
}

Value getTimeDesc_id(int64_t decorationID)
{
	Value time = skinRead::getItemShowTimeDesc(decorationID);
	return time ? time : i18nt("look_for_good");
}

Value getExpiredDesc_skin(double seconds)
{
	return i18nt("look_time_left", {{"time", ZadaDGetRemainTimeString(seconds)}});
}

} // namespace game::tailor
