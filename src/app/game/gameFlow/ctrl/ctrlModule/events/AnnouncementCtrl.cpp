/*
 * Fetches the announcement page once per request, keeps the decoded answer and shows it at most
 * once. requestAnnounce starts the download, waitAnswer polls until it has ended, and checkShow
 * then takes the news.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/events/AnnouncementCtrl.h"

#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/AnnouncementMaintainView.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "engine/files/Json.h"
#include "engine/net/Http.h"

namespace game {

const Controller<AnnouncementCtrl> announcementCtrlEntry{"AnnouncementCtrl", Stage::BEFORE};

constexpr double patience = 5; // seconds; then the game goes on without

void AnnouncementCtrl::requestAnnounce()
{
	news_ = {};
	// A request still under way isn't doubled; its answer will fill news_.
	if (gSvrConfig->announcePage.empty() || isAsking_)
		return;
	isAsking_ = true;
	http().send(*this, {.url = gSvrConfig->announcePage, .timeout = patience}, [this](const HttpAnswer &answer) {
		// Cleared for failed answers too, or waitAnswer would never end.
		isAsking_ = false;
		if (answer.status == 200)
			news_ = Json::decode(answer.text).value;
	});
}

Flow<> AnnouncementCtrl::waitAnswer(Context &)
{
	while (isAsking_)
		co_await g_t::delay(0.05);
}

ViewRef<basePanel> AnnouncementCtrl::checkShow()
{
	if (!canShow_ || !news_["title"])
		return {};
	// Moves the news out, so a second call finds no title and shows nothing.
	Value news = std::exchange(news_, {});
	return gUIMgr->showBox<AnnouncementMaintainView>({news["title"].toText(), news["html"].toText()});
}

} // namespace game
