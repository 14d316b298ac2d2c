#include "app/game/gameFlow/ctrl/ctrlModule/player/AvatarCtrl.h"

#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "engine/base/Format.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/files/Codes.h"
#include "engine/media/DeviceFacts.h"

namespace game {

const Controller<AvatarCtrl> avatarCtrlEntry{"AvatarCtrl", Stage::EARLY};

namespace {

constexpr int atATime = 4;                       // small pictures from the phone
constexpr double smallSide = 100, bigSide = 300; // of the square that is shown, in the picture's middle

const std::string &address(bool isBig)
{
	return isBig ? gSvrConfig->bigAvatarAddr : gSvrConfig->avatarAddr;
}

Ref<SpriteFrame> middleOf(const std::string &avatar, double side, engine::Pixels pixels)
{
	Ref<SpriteFrame> frame = engine::frameOf(make<engine::Texture>(std::move(pixels), avatar));
	double width = frame->size.width, height = frame->size.height;
	frame->size = {std::min(side, width), std::min(side, height)};
	frame->area = {(width - frame->size.width) / 2, (height - frame->size.height) / 2, frame->size.width, frame->size.height};
	return frame;
}

} // namespace

void AvatarCtrl::resetData(bool)
{
	data_ = {};
}

void AvatarCtrl::showAvatar(const Ref<Sprite> &head, const std::string &avatar, bool isBig)
{
	for (auto &[picture, waiting] : data_.heads) // the sprite may have shown somebody else before
		std::erase(waiting, head);
	if (avatar.empty())
		return;
	Wanted wanted{avatar, isBig && !address(true).empty()};
	for (const Wanted &picture : {Wanted{avatar, isBig}, wanted}) // the device may have brought one that no address has
		if (auto known = data_.known.find(picture); known != data_.known.end()) {
			head->setSpriteFrame(known->second, false);
			return;
		}
	if (address(wanted.isBig).empty()) {
		if (!device().isDesktop()) {
			data_.heads[{avatar, isBig}].push_back(head);
			askPhone({avatar, isBig});
		}
		return;
	}
	data_.heads[wanted].push_back(head);
	ctrl<PictureCtrl>().fetch(*this, engine::format(address(wanted.isBig), {engine::urlEncode(avatar)}),
							  [this, wanted](const std::string &file) { take(wanted, file); });
}

void AvatarCtrl::askPhone(const Wanted &picture)
{
	if (picture.isBig)
		return userSDKManager->downloadBigAvatar(picture.avatar);
	std::erase(data_.queue, picture.avatar);
	data_.queue.push_back(picture.avatar);
	askForNext();
}

void AvatarCtrl::askForNext()
{
	while (!data_.queue.empty() && data_.underWay < atATime) {
		std::string latest = std::move(data_.queue.back());
		data_.queue.pop_back();
		if (hasAvatar(latest))
			continue;
		data_.underWay++;
		userSDKManager->downloadAvatar(latest);
	}
}

void AvatarCtrl::phoneAnswered()
{
	data_.underWay = std::max(0, data_.underWay - 1);
	askForNext();
}

void AvatarCtrl::ZadaDSetHeadToManager(const std::string &avatar, const std::string &file, bool isBig)
{
	Wanted picture{avatar, isBig};
	data_.heads.try_emplace(picture);
	take(picture, file);
}

void AvatarCtrl::take(const Wanted &picture, const std::string &file)
{
	auto heads = data_.heads.extract(picture);
	auto pixels = heads && !file.empty() ? engine::loadPicture(file) : std::nullopt;
	if (!pixels)
		return;
	Ref<SpriteFrame> frame = data_.known[picture] =
		middleOf(picture.avatar, picture.isBig ? bigSide : smallSide, std::move(*pixels));
	for (const Ref<Sprite> &head : heads.mapped())
		if (head)
			head->setSpriteFrame(frame, false);
}

} // namespace game
