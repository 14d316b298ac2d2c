#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

namespace game {

// What there is to tell of the game: pages with pictures and a button each. They come from the maker's page of news; a game that
// has none tells its own, rows of game_announcement. News from outside that nobody has seen yet open by themselves, once.
class GameAnnouncementCtrl : public CtrlBase {
public:
	ENUM(JumpType, Community = 1, ActivityCenter, Url, GameView); // what a page's button does
	struct Page {
		Value title, content;       // texts, or their ids; the second may hold markup
		std::string cover, bgCover; // web addresses, or pictures of the game
		int btnType = 0;
		Value btnValue;                // an event, a web address, a jump
		int64_t gameServerEndTime = 0; // from then on the button does nothing; 0: never
		FIELDS(title, content, cover, bgCover, btnType, btnValue, gameServerEndTime)
	};
	std::vector<Page> getGameAnnouncement() const { return pages_; }
	bool hasNews() const; // that he hasn't seen
	void setSeen();

	void onEnterGame() override;
	void resetData(bool) override { pages_.clear(); }

private:
	void take(const Value &list);
	std::string digest() const;
	std::vector<Page> pages_;
};

int gameViewJump(int value); // of a button that leads to a page of the game

} // namespace game
