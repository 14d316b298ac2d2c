/*
 * Finds the picture, name, description and owned amount of a thing from its type and id. A switch
 * on the type sends the question to the reader or controller that knows such things, and types
 * without a case of their own are looked up by id, as a resource first and then as an item. Static
 * tables answer for names and pictures, while amounts, ownership and the look of skins also depend
 * on the player's controllers, so those answers can change during a session. A new type with its
 * own table needs a case in the picture, name and description switches alike.
 */
#include "app/common/read/ResourceHelper.h"

#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/PlayerBagCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "server/ResourceEnum.h"

namespace game::ResourceHelper {

constexpr int64_t criminals = 10093; // they have one picture, whoever they are

// What the lord or a partner may wear is shown on whoever he or she is.
static std::string imageOfSkin(int64_t decorationID)
{
	// The player's own look wins: if this decoration gives his avatar a look, that one is shown
	// and the row isn't read.
	if (int own = ctrl<PlayerDressCtr>().getMyAvatarIn(skinRead::getLookID(decorationID)))
		return resourceRead::getAvatarMinisterAvatar(own);
	Value row = skinRead::getDecorate(decorationID);
	// Without avatars there is no figure to show, so the plain icon has to do.
	if (!row["avatars"])
		return row["icon"].toText();
	// The row lists one avatar per sex, and the partner's sex is the index into that list.
	int sex = ctrl<BeautyCtrl>().getPartnerSex(row["partnerID"].toWhole());
	return resourceRead::getAvatarConfig(row["avatars"].at(sex).toInt())["halfBody"].toText();
}

std::string GetResourceImg(const ItemInfo &thing)
{
	switch (thing.type) {
	case ResourceTypeEnum::HERO: return heroRead::getHeroHeadL(static_cast<int>(thing.id));
	// extra goes along with the id here and in getName; keep both alike, or picture and name may
	// belong to different looks.
	case ResourceTypeEnum::PARTNER: return ctrl<BeautyCtrl>().getBeautyAvatarCfg(thing.id, thing.extra.toInt())["headL"].toText();
	case ResourceTypeEnum::PRISONER:
	case ResourceTypeEnum::DEATH_ROW: return prisonRead::getPrisonerHeadL(thing.id);
	case ResourceTypeEnum::ROYALGUARD: return GuardRead::getGuardBaseCfg(thing.id)["troopIcon"].toText();
	case ResourceTypeEnum::SKIN: return imageOfSkin(thing.id);
	case ResourceTypeEnum::CRIMINAL: return publicResourceRead::getResourceIcon(criminals);
	default: break;
	}
	std::string icon = publicResourceRead::getResourceIcon(thing.id);
	// An empty icon means that the id is no resource with a picture, so it is tried as an item.
	return icon.empty() ? itemRead::getItemIcon(thing.id) : icon;
}

int64_t GetResourceValue(const ItemInfo &thing)
{
	// Only ITEM is counted in the bag; any other type is asked of the resources by its id alone.
	return thing.type == ResourceTypeEnum::ITEM ? ctrl<PlayerBagCtrl>().getItemNum(thing.id)
												: ctrl<PlayerResourceCtr>().getResource(thing.id);
}

bool haveResource(int type, int64_t id)
{
	switch (type) {
	// Skins are owned by look, so the decoration's id is turned into the look's id first.
	case ResourceTypeEnum::SKIN: return ctrl<SkinCtrl>().haveSkin(skinRead::getLookID(id));
	case ResourceTypeEnum::HERO: return ctrl<heroCtrl>().isHeroHas(int(id));
	case ResourceTypeEnum::PARTNER: return bool(ctrl<BeautyCtrl>().getBeautyInfoByID(id));
	// Whatever isn't owned as a single piece counts as had from an amount of 1; the 0 is just a
	// filler for the count, which GetResourceValue doesn't read.
	default: return GetResourceValue({{type, id, 0}}) > 0;
	}
}

// Bars and prices name things by their id alone: a resource or an item.
static Value ofAny(int64_t id, const char *ofResource, const char *ofItem)
{
	Value resource = publicResourceRead::getResourceCfg(id);
	// The resource wins if an id is found in both tables. The two tables name their columns
	// differently, hence the two column names.
	return resource ? resource[ofResource] : itemRead::getItemBase(id)[ofItem];
}

Value getName(const ItemInfo &thing)
{
	switch (thing.type) {
	case ResourceTypeEnum::HERO: return heroRead::getHeroName(static_cast<int>(thing.id));
	case ResourceTypeEnum::PARTNER: return ctrl<BeautyCtrl>().getPartnerLookCfgData(thing.id, "name", thing.extra.toInt());
	case ResourceTypeEnum::PRISONER:
	case ResourceTypeEnum::DEATH_ROW: return prisonRead::getPrisonerCfg(thing.id)["prisonerName"];
	case ResourceTypeEnum::ROYALGUARD: return GuardRead::getGuardBaseCfg(thing.id)["troopName"];
	case ResourceTypeEnum::SKIN: return skinRead::getDecorate(thing.id)["name"];
	case ResourceTypeEnum::CRIMINAL: return publicResourceRead::getResourceCfg(criminals)["name"];
	// A known item goes straight to its table and skips the resource lookup of ofAny.
	case ResourceTypeEnum::ITEM: return itemRead::getItemBase(thing.id)["itemName"];
	default: return ofAny(thing.id, "name", "itemName");
	}
}

Value getDesc(const ItemInfo &thing)
{
	switch (thing.type) {
	// Heroes, partners, prisoners, troops and skins have one fixed text per kind, regardless of
	// the id.
	case ResourceTypeEnum::HERO: return "thing_hero";
	case ResourceTypeEnum::PARTNER: return "thing_partner";
	case ResourceTypeEnum::PRISONER:
	case ResourceTypeEnum::DEATH_ROW: return "thing_prisoner";
	case ResourceTypeEnum::ROYALGUARD: return "thing_troop";
	case ResourceTypeEnum::SKIN: return "thing_skin";
	case ResourceTypeEnum::CRIMINAL: return publicResourceRead::getResourceCfg(criminals)["desc"];
	case ResourceTypeEnum::ITEM: return itemRead::getItemBase(thing.id)["itemDesc"];
	default: return ofAny(thing.id, "desc", "itemDesc");
	}
}

} // namespace game::ResourceHelper
