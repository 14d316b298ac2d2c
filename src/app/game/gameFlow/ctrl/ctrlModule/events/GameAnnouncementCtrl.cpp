/*
 * Loads the news pages on entering the game and marks them as new until the player has seen them.
 * They come from the configured web page, or from the client table if there is none, and both ways
 * end in take. What was seen is stored per player as a digest of the pages, which the red dot
 * compares through hasNews.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/GameAnnouncementCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/showWhenIdle.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/mainBars/mainBtn.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/net/Http.h"

namespace game {

const Controller<GameAnnouncementCtrl> gameAnnouncementCtrlEntry{"GameAnnouncementCtrl", Stage::ENTERGAME};

constexpr const char *seenNews = "Game:Announcement:seen-string", *view = "gameAnnouncementView";
constexpr int newsButton = 205, newsDot = 15301; // rows of main_ui

const Hint dot{newsDot, [](const Value &) { return int(ctrl<GameAnnouncementCtrl>().hasNews()); }, {"MESSAGE_GAME_ANNOUNCEMENT"}};
const MainBtnWay newsWay{newsButton, {.enter = [] { gUIMgr->showBox(view); }}};

int gameViewJump(int value)
{
	// 1 stands for the activity center here; other values are jump IDs already.
	return value == 1 ? int(JumpDef::JumpID::ACTIVITY_CENTER) : value;
}

void GameAnnouncementCtrl::onEnterGame()
{
	const std::string &page = gSvrConfig->gameNewsPage;
	if (page.empty()) {
		// This way only lights the dot; the view doesn't open by itself.
		Value rows = Value::list();
		for (const Value &row : gConfig->getClientTable("game_announcement").items())
			rows.push(row);
		take(rows);
		return;
	}
	engine::http().send(*this, {.url = page}, [this](const engine::HttpAnswer &answer) {
		// A failed request leaves the pages as they were and sends no message.
		if (answer.status != 200)
			return;
		take(engine::Json::decode(answer.text).value);
		if (hasNews())
			showWhenIdle(*this, view);
	});
}

void GameAnnouncementCtrl::take(const Value &list)
{
	pages_ = fromRecord<std::vector<Page>>(list);
	send("MESSAGE_GAME_ANNOUNCEMENT");
}

std::string GameAnnouncementCtrl::digest() const
{
	// Covers all the pages together, so one changed text makes the whole set new again.
	return pages_.empty() ? "" : engine::md5(engine::Json::encode(toRecord(pages_)));
}

bool GameAnnouncementCtrl::hasNews() const
{
	return !pages_.empty() && ZadaDConfigGet(seenNews, {.byUID = true}) != digest();
}

void GameAnnouncementCtrl::setSeen()
{
	if (!hasNews())
		return;
	ZadaDConfigSet(seenNews, digest(), {.byUID = true});
	// Lets the dot count again and go out.
	send("MESSAGE_GAME_ANNOUNCEMENT");
}

} // namespace game
