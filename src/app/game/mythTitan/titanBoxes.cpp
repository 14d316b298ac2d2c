/*
 * Fills and animates two panels of the titan event: one for a rise from one grade to a higher one,
 * and one for another lord's damage, grade and teams. Both build an Args from a loosely typed
 * Value and fill their layout from it in onInit. The first then runs a timed flow on its first
 * showing, which works on the reward cells and unlock entries that onInit made. The second turns
 * each team record into a card in a scrolling list.
 */
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/mythTitan/titanPages.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

#include <algorithm>

// Boxes of the titan event: a new grade, and another lord's teams.
namespace game {

namespace {

using titan::data;

// From which grade to which one the player has risen, what it has paid and what it opens.
class MythTitanRankUp : public touchPanel {
public:
	struct Args {
		int startGrading = 0, curGrading = 0, titanID = 0;
		static Args from(const Value &data)
		{
			// Without a titanID in the data, the controller's current titan is used.
			return {data["startGrading"].toInt(), data["curGrading"].toInt(),
					data["titanID"].toInt(ctrl<MythTitanCtrl>().getTitanID())};
		}
	};
	explicit MythTitanRankUp(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args)
	{
		int titanID = args.titanID;
		Value paid = Value::list();
		std::vector<Value> unlocks;
		// At most 100 grades are walked: from 3 to 500 the loop would cover 4 to 103. If
		// curGrading isn't above startGrading it doesn't run, so both lists stay empty and their
		// nodes hidden.
		int last = std::min(args.curGrading, args.startGrading + 100); // whatever the server tells
		// The start grade itself doesn't count: a rise from 2 to 5 gathers rows 3, 4 and 5. Grades
		// without a row are passed over.
		for (int grading = args.startGrading + 1; grading <= last; grading++)
			if (auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading)) {
				for (const Value &thing : row->reward.items())
					paid.push(thing);
				if (row->unlockTeam > 0)
					unlocks.push_back(
						Value::table({{"icon", "icon_MythTitan_09.png"}, {"text", i18nt(140077, {{"Num", row->unlockTeam}})}}));
				if (row->rankingList == 1)
					unlocks.push_back(Value::table({{"icon", "icon_MythTitan_08.png"}, {"text", i18nt(900075)}}));
			}
		showSide("Before", titanID, args.startGrading);
		showSide("After", titanID, args.curGrading);
		child("nodeRewards")->setVisible(!paid.empty());
		auto things = gameUtil::IntegrationItems(paid); // several grades at once have paid a lot of the same
		resItemFactory::createItemsWithParam({.resCfgs = things, .parent = child("gridRewards"), .scale = 0.8, .unSort = true});
		showUnlocks(unlocks);
	}

private:
	// Needs at least one entry in rowUnlocks, as the first child is the pattern for the clones.
	// Surplus entries are hidden, not removed.
	void showUnlocks(const std::vector<Value> &unlocks)
	{
		Ref<Node> row = child("rowUnlocks"), first = row->getChildren().front();
		child("nodeUnlocks")->setVisible(!unlocks.empty());
		// With one entry in the layout and three unlocks, two clones are added.
		while (row->getChildren().size() < unlocks.size())
			row->addChild(first->clone());
		// Fetched after the cloning, so that the clones get filled too.
		NodeList entries = row->getChildren();
		for (size_t i = 0; i < entries.size(); i++) {
			entries[i]->setVisible(i < unlocks.size());
			if (i >= unlocks.size())
				continue;
			childOf<Sprite>(*entries[i], "iconUnlock")->setSpriteFrame(unlocks[i]["icon"].toText(), false);
			setLocalString(childOf<Label>(*entries[i], "labUnlock"), unlocks[i]["text"]);
		}
	}
	// The side completes the node names: "Before" leads to imgBorderBefore, imgBadgeBefore and
	// labBefore.
	void showSide(const std::string &side, int titanID, int grading)
	{
		auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading);
		if (!row) // before his first one: the layout says so
			return;
		child("imgBorder" + side)->setGray(false);
		showTitanGrading(*this, ("imgBorder" + side).c_str(), ("imgBadge" + side).c_str(), titanID, grading);
		setLocalString(child<Label>("lab" + side), i18nt(row->name));
	}
	void onShow(bool first) override
	{
		// A later showing doesn't hide the parts and start over.
		if (first)
			c().call("appear", flow(this, &MythTitanRankUp::appear));
	}
	// One after the other; a stray tap doesn't close it meanwhile.
	Flow<> appear(Context &)
	{
		setAutoClose(false);
		// Opacity has to cascade, or the children of these nodes would stay visible at 0.
		for (const char *part : {"nodeBefore", "imgArrow", "nodeAfter", "nodeContent", "nodeUnlocks"}) {
			child(part)->setCascadeOpacityEnabledEx(true);
			child(part)->setOpacity(0);
		}
		NodeList many = child("gridRewards")->getChildren(); // they come one by one, a few with all the rest
		// Hidden cells mustn't count towards the limit below, nor take a turn of their own.
		std::erase_if(many, [](const Ref<Node> &cell) { return !cell->isVisible(); });
		// Up to five cells simply fade in with nodeContent; clearing the list keeps them from
		// being made transparent one by one below.
		if (many.size() <= 5)
			many.clear();
		for (const Ref<Node> &cell : many)
			cell->setOpacity(0);
		co_await g_t::delay(0.25);
		child("nodeBefore")->run(fadeIn(0.2));
		child("nodeBadgeBefore")->setScale(0.6);
		child("nodeBadgeBefore")->run(scaleTo(0.2, 1));
		child("nodeContent")->run(fadeIn(0.6));
		co_await g_t::delay(0.2);
		child("imgArrow")->run(fadeIn(0.2));
		co_await g_t::delay(0.1);
		child("nodeAfter")->run(together({fadeIn(0.2), sequence({scaleTo(0.2, 1.1), scaleTo(0.1, 1)})}));
		// Once this wait is over, 0.2 + 0.1 + 0.41 = 0.71 seconds have passed since nodeContent
		// began its fade of 0.6, so the single cells light up in a container that is fully
		// visible.
		co_await g_t::delay(0.41);
		// The cells start 0.06 seconds apart: the first at once, the sixth after 0.3.
		for (size_t i = 0; i < many.size(); i++)
			many[i]->after(0.06 * double(i), [this, cell = many[i].get()] {
				cell->run(fadeIn(0.1));
				auto light = ZadaDPlayCreatorAnim(
					*this, {.layout = "effect_ui_report_05", .addToObj = Ref<Node>(cell), .isAutoRemove = true});
				if (light.node)
					light.node->setPosition(cell->getContentSize().width / 2, cell->getContentSize().height / 2);
			});
		// A fixed wait, however many cells there are. The ninth starts at 0.48 seconds; of twelve,
		// the last starts at 0.66, when the unlocks are already coming in.
		co_await g_t::delay(0.48);
		child("nodeUnlocks")->run(together({fadeIn(0.14), sequence({scaleTo(0.14, 1.08), scaleTo(0.1, 1)})}));
		// Taps may close the panel from here on, while the last animation still runs.
		setAutoClose(true);
	}
};
const Screen<MythTitanRankUp> rankUp{"MythTitanRankUp"};

class MythTitanPlayerItem : public View {
public:
	using Record = Value; // {teamIdx, damage, heroInfos}
	using View::View;
	void init(const Value &team, int)
	{
		setLocalString(child<Label>("labTeam"), i18nt(140077, {{"Num", team["teamIdx"].toInt(1)}}));
		child<Label>("labDamage")->setString(groupThousands(team["damage"].toWhole()));
		TeamData heroes;
		for (const Value &record : team["heroInfos"].items()) {
			auto hero = fromRecord<Hero>(record);
			hero.id = 0; // the player's own may have the same
			// Keyed by the place in the team: of two records with the same posID the later one
			// stays.
			heroes.heroObjList[record["posID"].toInt()] = std::make_shared<const Hero>(hero);
		}
		child("nodeTeam")->as<CompetitionTeamInfoView>()->refresh(heroes, true);
	}
};

// Another lord's grade and teams.
class MythTitanPlayerView : public touchPanel {
public:
	struct Args {
		Value teamInfo, extraData;
		static Args from(const Value &data) { return {data["teamInfo"], data["extraData"]}; }
	};
	explicit MythTitanPlayerView(Node &layout) : touchPanel(layout) {}
	// The total comes from extraData and isn't summed up from the teams. The grade is worked out
	// from that total for the current titan, as the arguments hold no grade.
	void onInit(const Args &args)
	{
		int titanID = data().getTitanID();
		int64_t damage = args.extraData["value"].toWhole();
		child<Label>("labTotalDamage")->setString(groupThousands(damage));
		showTitanGrading(*this, "imgBorder", "imgBadge", titanID, MythTitanRead::getPlayerCurGrading(titanID, damage));
		std::vector<Value> teams;
		for (const Value &team : args.teamInfo.items())
			teams.push_back(team);
		std::stable_sort(teams.begin(), teams.end(),
						 [](const Value &a, const Value &b) { return a["teamIdx"].toInt() < b["teamIdx"].toInt(); });
		// An empty list still gets a card: team 1, with neither damage nor heroes in its record.
		if (teams.empty())
			teams.push_back(Value::table({{"teamIdx", 1}}));
		auto scroll = child<ScrollView>("scrollTeams");
		FillCell<MythTitanPlayerItem> fill = [scroll](MythTitanPlayerItem &card, const Value &, int) {
			card.child("nodeTeam")->as<CompetitionTeamInfoView>()->setScroll(scroll);
		};
		scroll->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<MythTitanPlayerItem>(child("_teamCard"), std::move(teams), fill));
		scroll->jumpToTop();
		// Dragging is only allowed when the cards are higher than the visible part. This has to
		// follow updateScrollView, as the inner height depends on the cards.
		scroll->setTouchEnabled(scroll->getInnerContainerSize().height > scroll->getContentSize().height);
	}
};
const Screen<MythTitanPlayerView> playerView{"MythTitanPlayerView"};

} // namespace

} // namespace game
