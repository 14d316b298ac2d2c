/*
 * Shows the rows of the guard_base table in a grid and requests the chosen troop at the chosen
 * level. A choice in the grid leads to select(), which shows the troop's number and fills the
 * level box to suit it; the button then reads both the grid and the box. The table must have at
 * least one row, since the first is chosen at the start.
 */
#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/constdef/GuardDef.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/developer/panel/grants.h"
#include "app/game/developer/testPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

// Gives any troop of the royal guard at any level.
namespace game::developer {

namespace {

class guardItem : public View {
public:
	using Record = Value; // a row
	explicit guardItem(Node &cell) : View(cell) {}
	static int idOf(const Value &row) { return row["index"].toInt(); }
	void init(const Value &row, int)
	{
		int camp = row["camp"].toInt(), rare = row["attributeRare"].toInt();
		show("iconPrinceAvatar", row["troopIcon"].toText());
		show("bgPrinceColor", GuardDef::GuardHeadBgIcon[camp]);
		show("framePrinceColor", GuardDef::GuardHeadFrameIcon[camp]);
		show("iconRare", GuardDef::GuardRareIcon[row["attributeType"].toInt()]);
		setLocalString(child<Label>("labGuardLevel"), i18nt(row["troopName"]));
		child<Label>("labRare")->setString(std::to_string(rare));
		// A value of 0 hides the number instead of showing a zero.
		child("labRare")->setVisible(rare != 0);
		child("nodeGuardStar")->as<heroQualityItem>()->init({.rarity = row["rarity"].toInt(), .forceDoLayout = true});
	}

private:
	void show(const char *sprite, std::string_view picture) { child<Sprite>(sprite)->setSpriteFrame(picture, false); }
};

class testAddGuard : public testPanel {
public:
	explicit testAddGuard(Node &layout) : testPanel(layout)
	{
		std::vector<Value> rows;
		for (const Value &row : gConfig->getServerTable("guard_base").items())
			rows.push_back(row);
		grid_.show(rows);
		grid_.choose(rows.front());
		on("btnLvMax", [this] { level_.chooseHighest(); });
		on("btnUse", [this] {
			// Checked at each press, not when the screen opens, so the button does nothing while
			// the controller is missing.
			if (hasCtrl<PlayerCheatCtr>())
				ctrl<PlayerCheatCtr>().requestAddTroop(guardItem::idOf(*grid_.choice()), level_.level());
		});
	}

private:
	void select(const Value &row)
	{
		child<Label>("labHeroName")->setString(row["index"].toText());
		// The highest level depends on the troop, so the range is filled anew for each choice.
		level_.fill(1, GuardRead::getGuardMaxLevel(guardItem::idOf(row)));
	}

	// Declared before the grid because the grid's callback fills it, and members are built in the
	// order of their declaration.
	LevelBox level_{child("dropBox1")};
	GrantGrid<guardItem> grid_{
		child<ScrollView>("scrollView"), child("nodeGuard"), {.columns = 4}, [this](auto &row) { select(row); }};
};

const Screen<testAddGuard> testAddGuardScreen{"testAddGuard"};

} // namespace

} // namespace game::developer
