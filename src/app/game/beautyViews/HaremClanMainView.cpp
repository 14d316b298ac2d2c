/*
 * Shows one family of partners, chosen by its number: members as cards, progress towards the next
 * level and a row per level. onInit checks the family and sets its name and icon, then fill draws
 * what depends on closeness. fill runs again on a sync message and on return to the panel, always
 * for the family kept in clan_. The level list in the family's row drives both the bar and the
 * level rows.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/constdef/SystemDef.h"
#include "app/game/beautyViews/BeautyCard.h"
#include "app/game/commonView/controls/goalBar.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/mainBars/topBarPanel.h"
#include "engine/draw/Sprite.h"

namespace game {

namespace {

// A level of a family: what it brings, and whether it has been reached or how close one must be.
struct FamilyLevelRow : View {
	using View::View;
	void init(const Value &level) // {clan, lv, need}
	{
		// A family at level 3 has reached rows 1 to 3; these show the tick, and row 4 onwards
		// shows the closeness it needs.
		bool isReached = BeautyFamilyCtrl::getFamilyLevel(level["clan"].toInt()) >= level["lv"].toInt();
		setLocalString(child<Label>("labStep"), i18nt("family_level", {{"lv", level["lv"]}}));
		setLocalString(child<Label>("labGain"), BeautyFamilyCtrl::getGain(level["clan"].toInt(), level["lv"].toInt()));
		setLocalString(child<Label>("labNeed"), i18nt("partner_intimate", {{"lv", level["need"]}}));
		child("labNeed")->setVisible(!isReached);
		child("tick")->setVisible(isReached);
	}
};

} // namespace

// A family of partners: its level, who belongs to it, what each level brings, and what the next one needs.
class HaremClanMainView : public topBarPanel {
public:
	struct Args {
		int clan = 1;
		// Without a number in the data, family 1 is opened.
		static Args from(const Value &data) { return {data["clan"].toInt(1)}; }
	};
	explicit HaremClanMainView(Node &layout) : topBarPanel(layout)
	{
		child<Button>("btnVisit")->setClickCallback([] { ctrl<SystemJumpCtrl>().enterSystem(SystemDef::SystemID::VISIT_NEW); });
	}
	void onInit(const Args &args)
	{
		clan_ = args.clan;
		Value row = beautyRead::getClanCfg(clan_);
		// An unknown family closes the panel before anything reads its name, icon or levels.
		if (!row)
			return closePanel();
		setTopBarStyle(3, i18nt(row["name"]));
		child<Sprite>("iconClan")->setSpriteFrame(row["icon"].toText(), false);
		fill();
	}

private:
	void onMessageListener() override
	{
		listen("MSSSAGE_SERVER_HAREM_SYNC", [this] { fill(); });
	}
	void onRestore() override { fill(); }
	void fill()
	{
		const Value needs = beautyRead::getClanCfg(clan_)["levels"];
		int closeness = BeautyFamilyCtrl::getCloseness(clan_), level = BeautyFamilyCtrl::getFamilyLevel(clan_);
		// The list counts from 1, so entry n is the closeness level n needs: at level 2 the goal
		// is needs.at(3). Level 0 looks at the first entry.
		int next = needs.at(level + 1).toInt(); // 0: it has reached the last one
		setLocalString(child<Label>("labLevel"), i18nt("family_level", {{"lv", level}}));
		showGoal(*child("barLevel"), {.reached = closeness, .goal = next, .text = ""});
		setLocalString(child<Label>("labCloseness"), next ? i18nt("family_need", {{"num", closeness}, {"need", next}})
														  : i18nt("family_whole", {{"num", closeness}}));
		int members = 0;
		// Members take the nodes "member1", "member2" and so on in table order. A family that
		// grows in the table needs as many nodes in the layout.
		for (const Value &partner : beautyRead::getBeautys())
			if (partner["clan"] == clan_)
				child("member" + std::to_string(++members))->as<BeautyCard>()->init(partner["partnerID"].toWhole());
		std::vector<Value> levels;
		// The level is the row's place: the list is still empty for the first need, so it gets 0 +
		// 1 = 1. The family's number goes along because a row sees nothing but its own record.
		for (const Value &need : needs.items())
			levels.push_back(Value::table({{"clan", clan_}, {"lv", int(levels.size()) + 1}, {"need", need}}));
		showRows<FamilyLevelRow>(child("level1"), levels);
	}

	int clan_ = 1;
};

const Screen<HaremClanMainView> haremClanMainViewScreen{"HaremClanMainView"};

} // namespace game
