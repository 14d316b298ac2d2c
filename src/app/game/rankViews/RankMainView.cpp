#include "app/game/rankViews/RankMainView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/FriendsViews/PlayerInfoView.h"
#include "app/game/allianceView/AllianceDetailView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/RankingCtrl.h"
#include "engine/text/Label.h"

namespace game {

const Screen<RankMainView> rankMainViewScreen{"RankMainView"};
const Screen<RankMainView> entrance{"RankEntranceView", "RankMainView"};

namespace {

// One lord or alliance with its place.
class RankItem : public View {
public:
	using Record = RankingCtrl::Entry;
	explicit RankItem(Node &on) : View(on)
	{
		child<Button>("btnTouch")->setClickCallback([this] {
			if (aid_)
				gUIMgr->showBox<AllianceDetailView>({.hideApplay = true, .aid = aid_});
			else if (uid_ && ctrl<RankingCtrl>().canShowPlayerMsg)
				gUIMgr->show<PlayerInfoView>({.uid = uid_});
		});
	}
	void init(const RankingCtrl::Entry &entry, int)
	{
		bool isAlliance = entry.aid != 0;
		uid_ = entry.uid;
		aid_ = entry.aid;
		child<Label>("labRank")->setString(entry.rank ? std::to_string(entry.rank) : i18n(771114));
		child("nodeHead")->setVisible(!isAlliance);
		child("nodeBadge")->setVisible(isAlliance);
		if (isAlliance)
			alliance::showBadge(*child("nodeBadge"), entry.record["flagID"].toInt(), entry.record["patternID"].toInt());
		else
			UIUtil::updateHeadNode(*child("nodeHead"), entry.record);
		child<Label>("labName")->setString(isAlliance ? entry.allianceName : entry.nickname);
		child<Label>("labAlliance")->setString(isAlliance ? entry.leaderName : entry.allianceName);
		child<Label>("labValue")->setString(ZadaDGetThousandsDivideStr(double(entry.value)));
	}

private:
	int64_t uid_ = 0, aid_ = 0;
};

RankingCtrl::Entry self(int page)
{
	auto &ranking = ctrl<RankingCtrl>();
	auto &player = ctrl<PlayerBaseCtr>();
	auto &alliance = ctrl<AllianceCtrl>();
	RankingCtrl::Entry entry{
		.rank = ranking.getSelfRank(page), .allianceName = alliance.getAllianceName(), .value = ranking.getSelfValue(page)};
	if (page == RankingCtrl::Page::ALLIANCE) {
		for (const auto &one : ranking.getRankList(page))
			if (one.aid == alliance.getAllianceID())
				return one;
		return entry;
	}
	entry.uid = Value(player.getPlayerID()).toWhole();
	entry.nickname = player.getPlayerName();
	entry.record = player.getDress();
	return entry;
}

} // namespace

RankMainView::RankMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(771110));
	setTopBarResType({});
}

void RankMainView::onInit(const Args &page)
{
	tabs_.init({.parent = child("nodeTabs"),
				.selectedIndex = std::clamp(page.toInt(1), 1, 3),
				.tableChangleCallback = [this](int index, auto) {
					page_ = index;
					ctrl<RankingCtrl>().reqRankList(page_);
					showPage();
					child<ScrollView>("scrollRank")->jumpToTop();
				}});
}

void RankMainView::onMessageListener()
{
	listen("MESSAGE_RANK_REFRESHRANKLIST", [this](const Value &message) {
		if (message["page"] == page_)
			showPage();
	});
}

void RankMainView::showPage()
{
	auto ranks = ctrl<RankingCtrl>().getRankList(page_);
	bool isKnown = ctrl<RankingCtrl>().isKnown(page_);
	child("labEmpty")->setVisible(isKnown && ranks.empty());
	child<ScrollView>("scrollRank")->as<commonAutoScrollList>()->updateScrollView(cellsOf<RankItem>(child("_rankItem"), ranks));
	auto own = self(page_);
	child("nodeSelf")->setVisible(isKnown && (page_ != RankingCtrl::Page::ALLIANCE || own.aid));
	child("nodeSelf")->as<RankItem>()->init(own, 0);
}

} // namespace game
