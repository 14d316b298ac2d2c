/*
 * Shows the player's place on one page of the ranking and looks up others by their id. The
 * constructor fills the labels from what RankingCtrl holds at that moment and then asks for the
 * list; MESSAGE_RANK_REFRESHRANKLIST runs fill() again. A query ends in showPlayer(), whether the
 * numbers come from the held list or from the answer to getUniversalRank.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/RankingCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

constexpr int page = RankingCtrl::Page::POWER;

// One's own place in the world's ranking, and anybody's: from the list that has come, or else from the server.
class testUniversalRank : public testPanel {
public:
	explicit testUniversalRank(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		on("btnQuery", [this] { query(); });
		child("nodePlayer")->setVisible(false);
		fill();
		if (hasCtrl<RankingCtrl>())
			ctrl<RankingCtrl>().reqRankList(page);
	}
	void onMessageListener() override
	{
		listen("MESSAGE_RANK_REFRESHRANKLIST", [this] { fill(); });
	}

private:
	void fill()
	{
		auto &ranks = ctrl<RankingCtrl>();
		child<Label>("labMyID")->setString(ctrl<PlayerBaseCtr>().getPlayerID());
		bool isThere = !ranks.getRankList(page).empty();
		child("labAcitivityNoOpen")->setVisible(!isThere);
		// Without a list only the own id and the notice are set; the labels for rank, score and
		// count keep their former text.
		if (!isThere)
			return;
		showRank("labMyRank", ranks.getSelfRank(page));
		child<Label>("labMyScore")->setString(std::to_string(ranks.getSelfValue(page)));
		child<Label>("labUserCount")->setString(std::to_string(ranks.getTotal(page)));
	}

	// Its number, and below that how players would read it where far places are told in percent.
	void showRank(const std::string &label, int rank)
	{
		constexpr int titan = 1, lords = 1;
		child<Label>(label)->setString(rank ? std::to_string(rank) : "-");
		// Each rank label has a partner whose name ends in 1, such as labMyRank and labMyRank1, so
		// a new one needs both nodes. Rank 0 stands for no place and shows "-" in both.
		setLocalString(child<Label>(label + "1"),
					   rank ? MythTitanRead::shownRank(titan, lords, rank, ctrl<RankingCtrl>().getTotal(page)) : Value("-"));
	}

	void query()
	{
		auto uid = numberIn<int64_t>(child<EditBox>("EditBox")->getString());
		// Text that is no number, 0 and negative numbers are refused alike, and the former result
		// is hidden.
		if (!uid || *uid <= 0) {
			child("nodePlayer")->setVisible(false);
			return ZadaDShowMsgTip("未输入玩家ID");
		}
		// A local copy, so known points into something that lasts until showPlayer() has its
		// numbers. An empty list ends the query: the server is asked only when there is a list
		// that lacks the player.
		auto list = ctrl<RankingCtrl>().getRankList(page);
		if (list.empty())
			return ZadaDShowMsgTip("没有排行数据");
		auto known = std::ranges::find(list, *uid, &RankingCtrl::Entry::uid);
		if (known != list.end())
			return showPlayer(known->rank, known->value);
		// The answer may come after the panel has gone. life is taken now and tells the callback
		// whether this may still be touched; the failure callback uses nothing of the panel and
		// needs no such check.
		ctrl<PlayerCheatCtr>().reqCmd(
			"getUniversalRank", Value::table({{"uid", *uid}}),
			[life = life(), this](const Value &content) {
				if (!life.expired())
					showPlayer(content["result"].toInt(), content["value"].toWhole());
			},
			[](int) { ZadaDShowMsgTip("查询失败"); });
	}

	void showPlayer(int rank, int64_t value)
	{
		child("nodePlayer")->setVisible(true);
		showRank("labPlayerRank", rank);
		child<Label>("labPlayerScore")->setString(std::to_string(value));
	}
};

const Screen<testUniversalRank> testUniversalRankScreen{"testUniversalRank"};

} // namespace

} // namespace game::developer
