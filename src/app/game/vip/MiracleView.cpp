#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/vip.h"

#include <algorithm>

namespace game {

namespace {

// A miracle: how much more it brings, and how rare it is.
struct MiracleLine : View {
	using View::View;
	void init(const Value &odds) { setLocalString(child<Label>("labOdds"), i18nt("miracle_odds", odds)); }
};

// From the rows by which the server draws: [which, chance in ten thousand, what is won where the row says it]. The small ones
// first.
std::vector<Value> oddsOf(const Value &miracles, const std::function<int64_t(const Value &one)> &percent)
{
	std::vector<Value> odds;
	for (const Value &one : miracles.items()) {
		int chance = std::max(server::vipChance(one.at(2).toInt(), ctrl<PlayerBaseCtr>().getVIPLevel()), 1);
		odds.push_back(Value::table({{"num", percent(one)}, {"times", (10000 + chance / 2) / chance}}));
	}
	std::ranges::sort(odds, {}, [](const Value &one) { return one["num"].toWhole(); });
	return odds;
}

} // namespace

// Tells where miracles happen, and how often. There is nothing to do here.
class MiracleView : public topBarPanel {
public:
	explicit MiracleView(Node &layout) : topBarPanel(layout) { setTopBarStyle(3, i18nt(100627)); }
	void onInit() { show(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_TRADE_VIP_MIRACLE_ADD", [this] { show(); });
	}
	void onRestore() override { show(); }
	void show()
	{
		auto table = [](const char *name) { return gConfig->getServerTable(name); };
		fill("nodeIncome", oddsOf(table("collect")[1]["miracles"],
								  [&](const Value &one) { return table("miracle")[one.at(1)]["addIncome"].toWhole() / 100; }));
		fill("nodeVisits",
			 oddsOf(table("visit_config")[1]["miracles"], [](const Value &one) { return one.at(3).toWhole() - 100; }));
		fill("nodeLessons",
			 oddsOf(table("child")[1]["miracles"], [](const Value &one) { return one.at(3).toWhole() / 100 - 100; }));
		int level = ctrl<PlayerBaseCtr>().getVIPLevel();
		child("labVip")->setVisible(level > 0);
		setLocalString(child<Label>("labVip"), i18nt("miracle_vip", {{"vip", level}, {"num", level * server::vipMiracles}}));
	}
	void fill(const char *kind, const std::vector<Value> &odds)
	{
		showRows<MiracleLine>(childOf<Node>(*child(kind), "line"), odds);
	}
};

const Screen<MiracleView> miracleViewScreen{"MiracleView"};

} // namespace game
