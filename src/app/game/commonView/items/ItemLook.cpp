#include "app/game/commonView/items/ItemLook.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/itemRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/publicResourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/constdef/GuardDef.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

constexpr int64_t criminals = 10093;

enum class Counted { whole, brief }; // 250000 or 250K

// "x3", from the least count on that is worth saying.
std::string countOf(const ItemInfo &thing, int64_t least, Counted form, const char *before = "")
{
	if (thing.range)
		return before + groupThousands(thing.range.at(1).toText()) + "~" + groupThousands(thing.range.at(2).toText());
	if (thing.count < least)
		return {};
	return before +
		   (form == Counted::whole ? groupThousands(thing.count) : ZadaDConvertNumberWithIndentation(double(thing.count)));
}

std::string plate(int faction)
{
	return heroRead::getHeroFrameSColor(faction);
}
std::string frame(int faction)
{
	return heroRead::getHeroFrameS(faction);
}

ItemLook resource(const ItemInfo &thing, int64_t id, const std::string &count)
{
	return {.prefab = "nodeResBase",
			.pictures = {{"iconFrame", publicResourceRead::getResourceFrame(id)},
						 {"iconRes", ResourceHelper::GetResourceImg(thing)},
						 {"iconRare", thing.extra == 1 ? "icon_star" : ""}},
			.count = count};
}

ItemLook item(const ItemInfo &thing)
{
	if (!itemRead::getItemBase(thing.id))
		return {};
	return {.prefab = "nodeItemBase",
			.pictures = {{"iconFrame", itemRead::getItemFrame(thing.id)},
						 {"iconItem", itemRead::getItemIcon(thing.id)},
						 {"iconShard", itemRead::getItemCornerMarker(thing.id)},
						 {"iconRare", thing.extra == 1 ? "icon_star" : ""}},
			.count = countOf(thing, 1, Counted::whole)};
}

ItemLook hero(const ItemInfo &thing)
{
	Value row = heroRead::getTemplateCfg(static_cast<int>(thing.id));
	if (!row)
		return {};
	int faction = row["faction"].toInt();
	return {.prefab = "nodeHeroBase",
			.pictures = {{"bgHeroColor", plate(faction)},
						 {"iconHeroAvatar01", heroRead::getHeroHeadL(static_cast<int>(thing.id))},
						 {"bgHeroSite01", frame(faction)}},
			.stars = row["rarity"].toInt(),
			.level = row["level"].toInt()};
}

ItemLook partner(const ItemInfo &thing)
{
	Value row = beautyRead::getBeautyCfgByPartnerID(thing.id);
	int faction = row["faction"].toInt();
	return {.prefab = "nodePartnerBase",
			.pictures = {{"bgPartnerColor", plate(faction)},
						 {"iconPartnerAvatar", ResourceHelper::GetResourceImg(thing)},
						 {"framePartnerColor", "frame_partner_" + gemRead::getElementWord(faction)}},
			.stars = row["rarity"].toInt()};
}

ItemLook guard(const ItemInfo &thing)
{
	Value row = GuardRead::getGuardBaseCfg(thing.id);
	int camp = row["camp"].toInt();
	return {.prefab = "nodeGuardBase",
			.pictures = {{"colorGuard", camp ? plate(camp) : ""},
						 {"iconGuard", row["troopIcon"].toText()},
						 {"bgGuard", camp ? frame(camp) : ""},
						 {"iconKind", GuardDef::GuardRareIcon[row["attributeType"].toInt()]}},
			.stars = row["rarity"].toInt(),
			.count = countOf(thing, 2, Counted::whole)};
}

// A dress or a scene has its own frame, a head or a head's frame lies in a slot.
ItemLook skin(const ItemInfo &thing)
{
	Value row = skinRead::getDecorate(thing.id);
	std::string icon = ResourceHelper::GetResourceImg(thing), around = row["frame"].toText();
	Value time = skinRead::getItemShowTimeDesc(thing.id);
	std::string count = countOf(thing, 2, Counted::brief, "x");
	switch (row["type"].toInt()) {
	case SkinTypeEnum::KING_SUIT:
	case SkinTypeEnum::KING_BACK_GROUND:
	case SkinTypeEnum::PARTER_SKIN:
	case SkinTypeEnum::PARTER_SCENCE:
	case SkinTypeEnum::HERO_SKIN:
		return {.prefab = "nodeDressBase",
				.pictures = {{"iconDress", icon}, {"iconDressFrame", around}},
				.limitTime = time,
				.count = count};
	case SkinTypeEnum::KING_HEAD_FRAME:
		return {.prefab = "nodeHeadFrameBase",
				.pictures = {{"iconFrame", around}, {"iconItem", icon}},
				.limitTime = time,
				.count = count};
	case SkinTypeEnum::KING_HEAD:
		return {.prefab = "nodeHeadBase",
				.pictures = {{"iconPlayerHead", icon}, {"iconFrame", around}},
				.limitTime = time,
				.count = count};
	default: return {};
	}
}

} // namespace

ItemLook ItemLook::of(const ItemInfo &thing)
{
	switch (thing.type) {
	case ResourceTypeEnum::ITEM: return item(thing);
	case ResourceTypeEnum::HERO: return hero(thing);
	case ResourceTypeEnum::PARTNER: return partner(thing);
	case ResourceTypeEnum::ROYALGUARD: return guard(thing);
	case ResourceTypeEnum::SKIN: return skin(thing);
	case ResourceTypeEnum::PRISONER:
	case ResourceTypeEnum::DEATH_ROW:
		return {.prefab = "nodePrisonerBase",
				.pictures = {{"iconPrisonerAvatar", prisonRead::getPrisonerHeadL(thing.id)}},
				.count = countOf(thing, 2, Counted::brief, thing.range && thing.type == ResourceTypeEnum::DEATH_ROW ? "" : "x")};
	case ResourceTypeEnum::CRIMINAL: return resource(thing, criminals, countOf(thing, 2, Counted::brief, "x"));
	default: return resource(thing, thing.id, countOf(thing, 1, Counted::brief));
	}
}

} // namespace game
