/*
 * Shows news cards in a page view, beside buttons that lead to the places where players meet.
 * onInit fills the pages from the list the controller has at hand, onEnterPanel asks for newer
 * data, and the first update message may fill them again. Each NewsPage keeps its own card,
 * decides from it where a tap leads, and stores the time of opening, which later decides whether
 * the card is marked as new.
 */
#include "app/common/helpers/settings.h"
#include "app/common/helpers/textFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/util/display.h"
#include "app/game/commonView/lists/commonPageView.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/CommunityCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/mainBars/topBarPanel.h"

namespace game {

namespace {

using Card = CommunityCtrl::Card;
// when the player last opened it
std::string openedKey(const Card &card)
{
	// Card 7 gives community_optime_7-integer. init() reads and open() writes through this one
	// function, so the two cannot drift apart.
	return "community_optime_" + card.index + "-integer";
}

// One of the news: a picture, a title, and the way to its page.
class NewsPage : public View {
public:
	using Record = Card;
	explicit NewsPage(Node &page) : View(page)
	{
		auto go = child<Button>("btnGo");
		// The pages are turned by dragging, and a drag may well begin on this button, so it has to
		// hand drags on.
		go->passDrags();
		go->setClickCallback([this] { open(); });
	}
	void init(const Card &card, int)
	{
		card_ = card;
		// A card without an address for its picture falls back on the frame named in scene.
		if (card.pic_url.empty())
			child<Sprite>("imgBanner")->setSpriteFrame(card.scene, false);
		child("imgBanner")->as<WebPicture>()->show(card.pic_url);
		// New means marked so by new_type and changed since the last opening: with op_time 1000,
		// an opening at 900 leaves the mark, one at 1000 or later removes it.
		bool isNew = card.new_type == 1 && ZadaDConfigGet(openedKey(card), {.byKQID = true}).toWhole() < card.op_time;
		child("nodeNew")->setVisible(isNew);
		auto title = child<Label>("labTitle");
		ZadaDConvertOmissionText(*title, 520, card.title);
	}

private:
	void open()
	{
		// The mark goes and the time is stored before the player is led away, so the card is
		// already known as read when init() next looks.
		child("nodeNew")->setVisible(false);
		ZadaDConfigSet(openedKey(card_), int64_t(util::gettime()), {.byKQID = true});
		// The first target that is set wins: a jump inside the game, then the card's own page. A
		// card with neither leads to the community.
		if (card_.jumpID)
			ctrl<SystemJumpCtrl>().JumpTo(card_.jumpID);
		else if (card_.jump_url.empty())
			gGameSDK->showCommunity();
		else
			gGameSDK->showH5Page(card_.jump_url);
	}
	Card card_;
};

} // namespace

// The community's page: news to be turned through, and the ways to where players meet.
class CommunityMainView : public topBarPanel {
public:
	explicit CommunityMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100670));
		for (auto [label, text] : {std::pair("labBlockTitle", 691501), {"labContent", 691502}})
			setLocalString(child<Label>(label), i18nt(text));
		auto way = [this](const char *button, int text, std::function<void()> open) {
			child<Button>(button)->setLocalTitleText(i18nt(text));
			child<Button>(button)->setClickCallback(std::move(open));
		};
		// The addresses are read at the tap, but whether the two buttons show is settled once,
		// below, when the panel is built; an empty address hides its button.
		way("btnFacebook", 691018, [] { openPage(gSvrConfig->socialPage); });
		way("btnDiscord", 691026, [] { openPage(gSvrConfig->communityPage); });
		way("btnCommunity", 691021, [] { gGameSDK->showCommunity(); });
		child("btnFacebook")->setVisible(!gSvrConfig->socialPage.empty());
		child("btnDiscord")->setVisible(!gSvrConfig->communityPage.empty());
		child("nodeDots")->as<commonScrollIndicatorNumber>()->setImage("icon_chat_13.png", "icon_chat_14.png");
	}
	void onInit() { fill(ctrl<CommunityCtrl>().getInitList()); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_COMMUNITY_DATA_UPDATE", [this] { // the first answer counts: nobody's page is turned back while he reads
			// The flag is set even if the first answer is empty. The cards from onInit then stay,
			// and later answers are passed over as well.
			if (std::exchange(isFresh_, true) || ctrl<CommunityCtrl>().getList().empty())
				return;
			fill(ctrl<CommunityCtrl>().getList());
			ctrl<CommunityCtrl>().updateLatestCacheTime();
		});
	}
	// Asks on every entering, though only the first answer refills the pages.
	void onEnterPanel() override { ctrl<CommunityCtrl>().requestData(); }

	void fill(std::vector<Card> cards)
	{
		// Keeps the reader on his page across a refill, as far as it still exists: page 5 of a
		// list that now has 3 becomes 3. The inner max keeps the upper bound at 1 for an empty
		// list, since clamp must not get one below its lower bound.
		int page = std::clamp(page_, 1, std::max(1, int(cards.size())));
		// Page and visibility are worked out first, because the list is moved away in the next
		// statement.
		child("nodeCards")->setVisible(!cards.empty());
		child<PageView>("pageView")
			->as<commonPageView>()
			->initData(cellsOf<NewsPage>(child("newsPage"), std::move(cards)),
					   {.numberView = child("nodeDots"), .selectPageIndex = page, .selectPageHandler = [this](int now) {
							page_ = now;
						}});
	}

	// Counted from 1, and kept up to date by the page view's handler.
	int page_ = 1;
	bool isFresh_ = false;
};

const Screen<CommunityMainView> communityMainViewScreen{"CommunityMainView"};

} // namespace game
