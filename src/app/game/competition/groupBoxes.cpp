/*
 * Holds the panels that explain and record a group season: the fights so far, the rewards by
 * place, the battlefield skills and the rules. Each panel is registered as a Screen under its name
 * and fills itself in onInit from competitionGroupCtrl or the config tables. Lists are built from
 * records, one cell for each, whose init draws the record. Just the diary waits for an answer from
 * the server, and the limit panel closes itself when the season opens.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/ActivityDef.h"
#include "app/game/commonView/controls/commonTagNode.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionGroupCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/base/Fields.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// The small boxes of the group season.
namespace game {

namespace {

// A fight of the season in one line.
class FightDairyItem : public View {
public:
	// The side travels with the report because attacks and defences share one cell class, and the
	// side decides which fields of the report are read.
	struct Record {
		bool isAttack = false;
		Value report = {};
	};
	using View::View;
	void init(const Record &line, int)
	{
		const Value &report = line.report;
		// The report names the winner by uid, so the result holds for the player on either side.
		bool isWin = ctrl<PlayerBaseCtr>().isOwn(report["winnerUID"].toWhole());
		std::string ago = TimeTools::GetRemainTimeAgoStr(double(ctrl<TimeCtrl>().getServerTime() - report["PKTime"].toWhole()));
		// Shows the other side's name: the defender's where the player attacked, the attacker's
		// where he defended.
		Value name = report[line.isAttack ? "defenseName" : "attackName"];
		setLocalString(child<Label>("labDiary"),
					   i18nt(line.isAttack ? 730045 : 730044, {{"name", name}, {"result", i18n(isWin ? 490019 : 490020)}}));
		child<Label>("labDiary")->setTextColor(isWin ? Color{0, 102, 38} : Color{143, 26, 26});
		child<Label>("labTime")->setString(ago);
		// Each side has its own change of score. A change of 15 reads "+15", one of -8 reads "-8",
		// and 0 leaves the label blank.
		int score = report[line.isAttack ? "attackScoreChange" : "defenseScoreChange"].toInt();
		child<Label>("labScore")->setString(score ? (score > 0 ? "+" : "") + std::to_string(score) : "");
	}
};

// All fights of the season: those of the player, and those against him.
class CompetitionDairyView : public touchPanel {
public:
	explicit CompetitionDairyView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnAttacks")->setClickCallback([this] { showList(true); });
		child<Button>("btnDefences")->setClickCallback([this] { showList(false); });
	}
	void onInit(const Args &)
	{
		// Shows the attacks already held by the controller; the request after it brings the answer
		// that draws the list anew.
		showList(true);
		ctrl<competitionGroupCtrl>().reqGroupReport();
	}

private:
	void onMessageListener() override
	{
		// Once the answer is there, the attacks come first if there are any, else the defences.
		// This also replaces a tab chosen while waiting.
		listen("MESSAGE_COMPETITION_GROUP_REPORT",
			   [this](const Value &) { showList(!ctrl<competitionGroupCtrl>().getGroupAttackReport().empty()); });
	}
	void showList(bool isAttack)
	{
		auto &data = ctrl<competitionGroupCtrl>();
		std::vector<FightDairyItem::Record> lines;
		Value reports = isAttack ? data.getGroupAttackReport() : data.getGroupDefenseReport();
		for (const Value &report : reports.items())
			lines.push_back({isAttack, report});
		// The button of the list on show is disabled, which marks the tab and leaves the other one
		// to click.
		child<Button>("btnAttacks")->setEnabled(!isAttack);
		child<Button>("btnDefences")->setEnabled(isAttack);
		child("nodeEmpty")->setVisible(reports && lines.empty()); // else no answer has come yet
		if (reports && lines.empty())
			speakInEmptyList(*child("nodeEmpty"), i18nt(730048));
		child<ScrollView>("scrollViewDiary")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<FightDairyItem>(child("nodeItem"), lines));
	}
};
const Screen<CompetitionDairyView> diary{"CompetitionDairyView"};

class CompetitionRankItem : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &row, int)
	{
		// Places 1 and 2 of rankRange are the first and last rank of the row. A row from 4 to 10
		// reads "4-10", one from 1 to 1 just "1".
		std::string first = row["rankRange"].at(1).toText(), last = row["rankRange"].at(2).toText();
		child<Label>("labRank")->setString(first == last ? first : first + "-" + last);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["rankRewardWeekly"]), .parent = child("layoutReward"), .scale = 0.8});
	}
};

// What each place in the group brings, at the player's rank on the ladder.
class CompetitionRankReward : public touchPanel {
public:
	explicit CompetitionRankReward(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		auto &data = ctrl<competitionGroupCtrl>();
		bool isSignUp = data.getSeason().isOpen(gActivityGroupState::SIGNUP); // his rank may still change
		// During sign-up the ladder's current rank counts, afterwards the one the group season
		// holds. The lower bound of 1 gives a player without a rank the rewards of rank 1.
		int rankID = std::max(isSignUp ? ctrl<competitionCtrl>().getCurRankId() : data.getCurrentRank(), 1);
		std::vector<Value> rows;
		// The table has the rows of several ranks mixed, so those of this rank are picked out, in
		// the table's order.
		for (const Value &row : gConfig->getServerTable("group_pk_rank").items())
			if (row["rankID"] == rankID)
				rows.push_back(row);
		child<ScrollView>("scrollViewItem")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<CompetitionRankItem>(child("nodeItemView"), rows));
	}
};
const Screen<CompetitionRankReward> rewards{"CompetitionRankReward"};

// Shared by the panel of the season's skill and the cells of the limit panel, which both use the
// same child names. An empty skill leaves the layout as it is.
void showSkill(const Node &on, const Value &skill)
{
	if (!skill)
		return;
	View::childOf<Sprite>(on, "iconFieldSkill")->setSpriteFrame(resourceRead::getIcon(skill["showIcon"].toWhole()), false);
	setLocalString(View::childOf<Label>(on, "txtName"), i18nt(skill["name"]));
	setLocalString(View::childOf<Label>(on, "txtSkillEffect"), i18nt(skill["showText"]));
}

// What lies on the battlefield of this season.
class CompetitionFieldSkillView : public touchPanel {
public:
	explicit CompetitionFieldSkillView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &) { showSkill(node, ctrl<competitionGroupCtrl>().getSkillFieldCfg()); }
};
const Screen<CompetitionFieldSkillView> skill{"CompetitionFieldSkillView"};

// What may lie on the battlefield of a season.
class LimitSkillItem : public View {
public:
	using Record = int; // a row of field_state
	using View::View;
	void init(int fieldID, int) { showSkill(node, competitionGroupCtrl::getSkillFieldCfg(fieldID)); }
};

// When the season does what, and where it may be fought.
class CompetitionLimitView : public touchPanel {
public:
	explicit CompetitionLimitView(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnRules")->setClickCallback([] { gUIMgr->showBox("CompetitionRuleView"); });
	}
	void onInit(const Args &)
	{
		// The ids come from row 1 of group_pk, the row that also holds the victory points; each
		// becomes a cell that looks up its own skill.
		auto fields = engine::fromRecord<std::vector<int>>(gConfig->getServerConfig("group_pk", 1, true)["fieldSkillTable"]);
		child<ScrollView>("scrollSkills")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<LimitSkillItem>(child("nodeSkillItem"), fields));
	}

private:
	void onMessageListener() override
	{
		// The panel tells of a season yet to be fought, so it goes away once the opening is
		// announced.
		listen("MESSAGE_COMPETITION_GOURP_ATIVITY_OPEN", [this](const Value &) { closePanel(); });
	}
	void onDestroy(bool cleanup, bool byExit) override
	{
		// The base class finishes its own closing first; then the message asks the main view to
		// update, however the panel was closed.
		touchPanel::onDestroy(cleanup, byExit);
		send("MESSAGE_COMPETITION_UPDATE_MAIN_VIEW");
	}
};
const Screen<CompetitionLimitView> limit{"CompetitionLimitView"};

// How a season is won.
class CompetitionRuleView : public touchPanel {
public:
	explicit CompetitionRuleView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
};
const Screen<CompetitionRuleView> rules{"CompetitionRuleView"};

} // namespace

} // namespace game
