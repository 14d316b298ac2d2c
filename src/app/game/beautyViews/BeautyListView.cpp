/*
 * Builds the partner overview: family buttons on top and a two-column list of cards below. The
 * constructor sets what stays the same, namely icons, names and taps, while showList redoes what
 * the player's progress changes. It runs on opening, on return to the panel and on two messages,
 * and reads the current state from the controllers each time.
 */
#include "app/game/beautyViews/BeautyListView.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/SystemDef.h"
#include "app/game/beautyViews/BeautyCard.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<BeautyListView> beautyListViewScreen{"BeautyListView"};

BeautyListView::BeautyListView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt("partner_title"));
	child<Button>("btnVisit")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::VISIT_NEW); });
	// Families are numbered from 1 without gaps: the first number without a row ends the loop. The
	// layout needs a node "family1", "family2" and so on for each row.
	for (int clan = 1; Value row = beautyRead::getClanCfg(clan); clan++) {
		Ref<Node> family = child("family" + std::to_string(clan));
		childOf<Sprite>(*family, "iconFamily")->setSpriteFrame(row["icon"].toText(), false);
		setLocalString(childOf<Label>(*family, "labClan"), i18nt(row["name"]));
		// The number is captured by value, since the loop's variable is gone by the time of a tap.
		childOf<Button>(*family, "btnFamily")->setClickCallback([clan] {
			gUIMgr->show("HaremClanMainView", Value::table({{"clan", clan}}));
		});
	}
}

void BeautyListView::onMessageListener()
{
	for (const char *changed : {"MSSSAGE_SERVER_HAREM_SYNC", "MESSAGE_STORY_GETREWARD"})
		listen(changed, [this] { showList(); });
}

void BeautyListView::showList()
{
	// The player's own partners come first, in the order BeautyCtrl gives them.
	std::vector<int64_t> partners;
	for (const Beauty &own : ctrl<BeautyCtrl>().getBeautyList())
		partners.push_back(own.partnerID);
	// This has to be asked before the others are appended below, or the list would hardly ever
	// count as empty.
	child("txtNone")->setVisible(partners.empty());
	child("rowFamilies")->setVisible(!partners.empty());
	for (int clan = 1; beautyRead::getClanCfg(clan); clan++)
		setLocalString(childOf<Label>(*child("family" + std::to_string(clan)), "labFamily"),
					   i18nt("family_level", {{"lv", BeautyFamilyCtrl::getFamilyLevel(clan)}}));
	// Adds those the player doesn't have yet; the test keeps a partner from standing in the list
	// twice.
	for (const Value &row : beautyRead::getBeautys())
		if (int64_t id = row["partnerID"].toWhole(); !ctrl<BeautyCtrl>().getBeautyInfoByID(id))
			partners.push_back(id);
	child<ScrollView>("scrollViewBeauty")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<BeautyCard>(child("nodeBeauty"), partners),
						   {.columns = 2, .paddingTop = child("txtNone")->isVisible() ? 132.0 : 6, .paddingBottom = 12});
}

} // namespace game
