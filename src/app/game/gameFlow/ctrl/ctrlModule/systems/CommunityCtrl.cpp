#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommunityCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "engine/base/Log.h"
#include "engine/files/Json.h"
#include "engine/net/Http.h"

namespace game {

const Controller<CommunityCtrl> communityCtrlEntry{"CommunityCtrl", Stage::EARLY};

namespace {

constexpr const char *kept = "Game:Community:cards-string";
constexpr size_t largest = 256 * 1024, most = 30;

std::string webPage(const Value &address)
{
	std::string url = address.toText();
	return isWebAddress(url) ? url : "";
}

std::vector<CommunityCtrl::Card> ownCards()
{
	std::vector<CommunityCtrl::Card> cards;
	for (auto [id, row] : gConfig->getClientTable("community_card").entries())
		cards.push_back({.index = id.toText(),
						 .new_type = 1,
						 .op_time = row["op_time"].toWhole(),
						 .title = i18n(row["title"]),
						 .jumpID = row["jumpID"].toInt(),
						 .scene = row["scene"].toText()});
	return cards;
}

} // namespace

std::vector<CommunityCtrl::Card> CommunityCtrl::read(const Value &list)
{
	std::vector<Card> cards;
	for (const Value &one : list.items())
		if (cards.size() < most)
			cards.push_back({.index = one["index"].toText(),
							 .pic_url = webPage(one["pic_url"]),
							 .new_type = one["new_type"].toInt(),
							 .op_time = one["op_time"].toWhole(),
							 .title = one["text"]["title"].toText(),
							 .jump_url = webPage(one["text"]["jump_url"])});
	return cards;
}

std::vector<CommunityCtrl::Card> CommunityCtrl::getInitList() const
{
	std::string text = gSvrConfig->communityCardsAddr.empty() ? "" : ZadaDConfigGet(kept).toText();
	auto cards = read(engine::Json::decode(text).value);
	return cards.empty() ? ownCards() : cards;
}

void CommunityCtrl::requestData()
{
	if (gSvrConfig->communityCardsAddr.empty())
		return;
	engine::http().send(*this, {.url = gSvrConfig->communityCardsAddr, .largest = largest},
						[this](const engine::HttpAnswer &answer) {
							if (answer.errorCode != 0 || answer.status != 200)
								return;
							auto list = engine::Json::decode(answer.text);
							if (!list.value.isList())
								return log("no community cards: " + gSvrConfig->communityCardsAddr);
							fresh_ = read(list.value);
							text_ = answer.text;
							send("MESSAGE_COMMUNITY_DATA_UPDATE");
						});
}

void CommunityCtrl::updateLatestCacheTime()
{
	ZadaDConfigSet(kept, text_);
}

void CommunityCtrl::downloadRes(const Owner &owner, const std::string &url, std::function<void(const std::string &file)> callback)
{
	ctrl<PictureCtrl>().fetch(owner, url, std::move(callback));
}

} // namespace game
