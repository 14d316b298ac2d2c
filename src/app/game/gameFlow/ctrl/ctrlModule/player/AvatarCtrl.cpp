#include "app/game/gameFlow/ctrl/ctrlModule/player/AvatarCtrl.h"

#include "app/game/gameFlow/SvrConfig.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/files/Codes.h"
#include "engine/net/Http.h"

namespace game {

const Controller<AvatarCtrl> entry{"AvatarCtrl", Stage::EARLY};

namespace {

constexpr size_t atATime = 4, largestFile = 1024 * 1024;
constexpr double smallSide = 100, bigSide = 300; // of the square that is shown, in the picture's middle

const std::string &address(bool isBig)
{
	return isBig ? gSvrConfig->bigAvatarAddr : gSvrConfig->avatarAddr;
}

// Nothing when these bytes are no picture.
Ref<SpriteFrame> middleOf(const std::string &avatar, double side, std::string_view png)
{
	std::optional<engine::Pixels> pixels = png.size() <= largestFile ? engine::readPng(png) : std::nullopt;
	if (!pixels) {
		log("no picture of a lord: " + avatar);
		return nullptr;
	}
	Ref<SpriteFrame> frame = engine::frameOf(make<engine::Texture>(std::move(*pixels), avatar));
	double width = frame->size.width, height = frame->size.height;
	frame->size = {std::min(side, width), std::min(side, height)};
	frame->area = {(width - frame->size.width) / 2, (height - frame->size.height) / 2, frame->size.width, frame->size.height};
	return frame;
}

} // namespace

void AvatarCtrl::resetData(bool) { data_ = {}; }

void AvatarCtrl::showAvatar(const Ref<Sprite> &head, const std::string &avatar, bool isBig)
{
	for (auto &[picture, waiting] : data_.heads) // the sprite may have shown somebody else before
		std::erase(waiting, head);
	Wanted wanted{avatar, isBig && !address(true).empty()};
	if (avatar.empty() || address(wanted.isBig).empty())
		return;
	if (auto known = data_.known.find(wanted); known != data_.known.end()) {
		if (known->second)
			head->setSpriteFrame(known->second, false);
		return;
	}
	data_.heads[wanted].push_back(head);
	std::erase(data_.queue, wanted);
	if (!data_.underWay.contains(wanted))
		data_.queue.push_back(wanted);
	startNext();
}

void AvatarCtrl::startNext()
{
	while (!data_.queue.empty() && data_.underWay.size() < atATime) {
		Wanted next = std::move(data_.queue.back());
		data_.queue.pop_back();
		download(next);
	}
}

void AvatarCtrl::download(const Wanted &picture)
{
	data_.underWay.insert(picture);
	engine::http().send(*this, {.url = engine::format(address(picture.isBig), {engine::urlEncode(picture.avatar)})},
						[this, picture](const engine::HttpAnswer &answer) {
							data_.underWay.erase(picture);
							auto heads = data_.heads.extract(picture);
							if (answer.errorCode == 0 && answer.status < 500) { // else it is asked for again when he is met again
								data_.known[picture] = middleOf(picture.avatar, picture.isBig ? bigSide : smallSide,
																answer.status == 200 ? answer.text : "");
								for (auto &head : heads ? heads.mapped() : std::vector<Ref<Sprite>>())
									if (head)
										showAvatar(head, picture.avatar, picture.isBig);
							}
							startNext();
						});
}

} // namespace game
