#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The news cards of the game's community: those of the last visit at once, fresh ones from the maker's page (communityCardsAddr
// of the server settings). Without one there are the game's own cards, rows of community_card. Addresses that are no web pages
// are left out.
class CommunityCtrl : public CtrlBase {
public:
	struct Card {
		std::string index;   // its own key
		std::string pic_url; // "": it has no picture
		int new_type = 0;    // 1: it may be marked as new
		int64_t op_time = 0;
		std::string title, jump_url;         // jump_url "": it has no page of its own
		int jumpID = 0;                      // of the game's own cards: the screen that they tell of
		std::string scene = "scene_coast_4"; // its picture where the web has none
	};
	std::vector<Card> getInitList() const;
	std::vector<Card> getList() const { return fresh_; }
	void requestData();           // then MESSAGE_COMMUNITY_DATA_UPDATE
	void updateLatestCacheTime(); // the fresh ones have been shown, and are those of the next visit
	void downloadRes(const Owner &owner, const std::string &url, std::function<void(const std::string &file)> callback);

	static std::vector<Card> read(const Value &list); // of the page

private:
	std::vector<Card> fresh_;
	std::string text_; // of the fresh ones
};

} // namespace game
