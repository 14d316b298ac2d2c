#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/common/read/skinRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "server/ResourceEnum.h"

namespace game {

const Controller<PlayerDressCtr> playerDressCtrEntry{"PlayerDressCtr", Stage::EARLY};

std::string PlayerDressCtr::getMyHeadIcon() const
{
	Value dress = ctrl<PlayerBaseCtr>().getDress();
	return getHeadIconFromDress(dress["headID"].toWhole(), dress["suitID"].toWhole(), dress["imageHeadID"].toWhole());
}

std::string PlayerDressCtr::getMyHeadBoxRes() const
{
	return getHeadBoxRes(ctrl<PlayerBaseCtr>().getDress()["headFrameID"].toWhole());
}

std::string PlayerDressCtr::getHeadIconFromDress(int64_t headID, int64_t suitID, int64_t imageHeadID)
{
	if (!headID && !suitID && !imageHeadID)
		return {};
	if (Value head = skinRead::getSkinCfg(SkinTypeEnum::KING_HEAD, headID))
		return head["icon"].toText();
	return resourceRead::getAvatarHeadL(getAvatarIDCompatible(suitID, imageHeadID));
}

std::string PlayerDressCtr::getHeadBoxRes(int64_t headFrameID)
{
	Value frame = skinRead::getSkinCfg(SkinTypeEnum::KING_HEAD_FRAME, headFrameID);
	return frame ? frame["icon"].toText() : "frame_01";
}

int PlayerDressCtr::getAvatarIDCompatible(int64_t suitID, int64_t imageHeadID)
{
	const Value &images = gConfig->getServerTable("player_image");
	Value image = images[Value(imageHeadID)];
	int own = (image ? image : images[Value(1)])["avatar"].toInt();
	Value suit = skinRead::getSkinCfg(SkinTypeEnum::KING_SUIT, suitID);
	return suit ? resourceRead::getDressedAvatar(own, suit["avatar"].toInt()) : own;
}

int PlayerDressCtr::getMyAvatarID() const
{
	Value dress = ctrl<PlayerBaseCtr>().getDress();
	return getAvatarIDCompatible(dress["suitID"].toWhole(), dress["imageHeadID"].toWhole());
}

int PlayerDressCtr::getMyAvatarIn(int64_t suitID) const
{
	bool isSuit = bool(skinRead::getSkinCfg(SkinTypeEnum::KING_SUIT, suitID));
	return isSuit ? getAvatarIDCompatible(suitID, ctrl<PlayerBaseCtr>().getDress()["imageHeadID"].toWhole()) : 0;
}

std::optional<int64_t> PlayerDressCtr::getCurDress(int skinType) const
{
	static const std::map<int, const char *> parts{{SkinTypeEnum::KING_SUIT, "suitID"},
												   {SkinTypeEnum::KING_HEAD, "headID"},
												   {SkinTypeEnum::KING_HEAD_FRAME, "headFrameID"},
												   {SkinTypeEnum::KING_BACK_GROUND, "backgroundID"}};
	auto part = parts.find(skinType);
	if (part == parts.end())
		return {};
	int64_t id = ctrl<PlayerBaseCtr>().getDress()[part->second].toWhole();
	return id ? std::optional(id) : std::nullopt;
}

int64_t PlayerDressCtr::getBackgroundID() const
{
	return getCurDress(SkinTypeEnum::KING_BACK_GROUND).value_or(0);
}

std::string PlayerDressCtr::getBackgroundImage() const
{
	Value scene = skinRead::getSkinCfg(SkinTypeEnum::KING_BACK_GROUND, getBackgroundID());
	return scene ? scene["icon"].toText() : "bg_hall_1";
}

} // namespace game
