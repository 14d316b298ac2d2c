/*
 * Brings pictures from the server to the sprites that wait for them. A sprite's key goes through
 * showAvatar() into the queue, startNext() moves it to underWay, and the answer in download()
 * files the result under known and calls showAvatar() again for each waiting sprite. Every answer,
 * failed or not, calls startNext(), which keeps the queue moving.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/AvatarCtrl.h"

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
constexpr double side = 100; // of the square that is shown, in the picture's middle

// Nothing when these bytes are no picture.
Ref<SpriteFrame> middleOf(const std::string &avatar, std::string_view png)
{
	// Anything above 1024 * 1024 bytes is not even decoded and counts as no picture.
	std::optional<engine::Pixels> pixels = png.size() <= largestFile ? engine::readPng(png) : std::nullopt;
	if (!pixels) {
		log("no picture of a lord: " + avatar);
		return nullptr;
	}
	Ref<SpriteFrame> frame = engine::frameOf(make<engine::Texture>(std::move(*pixels), avatar));
	double width = frame->size.width, height = frame->size.height;
	frame->size = {std::min(side, width), std::min(side, height)};
	// Cuts from the middle: a picture of 180 x 120 gives a size of 100 x 100 at (40, 10). A side
	// shorter than 100 stays whole, with offset 0.
	frame->area = {(width - frame->size.width) / 2, (height - frame->size.height) / 2, frame->size.width, frame->size.height};
	return frame;
}

} // namespace

void AvatarCtrl::resetData(bool) { data_ = {}; }

void AvatarCtrl::showAvatar(const Ref<Sprite> &head, const std::string &avatar)
{
	for (auto &[key, waiting] : data_.heads) // the sprite may have shown somebody else before
		std::erase(waiting, head);
	if (avatar.empty() || gSvrConfig->avatarAddr.empty())
		return;
	if (auto known = data_.known.find(avatar); known != data_.known.end()) {
		// An empty entry means that the server has no usable picture, so the sprite keeps its head
		// and nothing is asked again.
		if (known->second)
			head->setSpriteFrame(known->second, false);
		return;
	}
	data_.heads[avatar].push_back(head);
	// A key that already waits moves to the end, from where startNext() takes it first. One under
	// way isn't queued twice; its sprite only joins the heads.
	std::erase(data_.queue, avatar);
	if (!data_.underWay.contains(avatar))
		data_.queue.push_back(avatar);
	startNext();
}

void AvatarCtrl::startNext()
{
	while (!data_.queue.empty() && data_.underWay.size() < atATime) {
		std::string next = std::move(data_.queue.back());
		data_.queue.pop_back();
		download(next);
	}
}

void AvatarCtrl::download(const std::string &avatar)
{
	data_.underWay.insert(avatar);
	engine::http().send(*this, {.url = engine::format(gSvrConfig->avatarAddr, {engine::urlEncode(avatar)})},
						[this, avatar](const engine::HttpAnswer &answer) {
							data_.underWay.erase(avatar);
							// Taken out of the map first, since showAvatar() erases from the lists
							// in there while this one is walked.
							auto heads = data_.heads.extract(avatar);
							if (answer.errorCode == 0) { // else it is asked for again when he is met again
								// Must be set before showAvatar() below, which would otherwise
								// queue the same picture again. An answer other than 200 is
								// remembered as no picture.
								data_.known[avatar] = middleOf(avatar, answer.status == 200 ? answer.text : "");
								for (auto &head : heads ? heads.mapped() : std::vector<Ref<Sprite>>())
									if (head)
										showAvatar(head, avatar);
							}
							startNext();
						});
}

} // namespace game
