/*
 * Opens game systems directly from two panels. One lists the members of the SystemID enum as
 * buttons and enters the chosen system through SystemJumpCtrl. The other collects typed values,
 * checks that they are complete and passes them to the same controller as the content of a jump.
 * Neither keeps anything after the press.
 */
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/widget/EditBox.h"

// Ways into the game's systems, past whatever leads there in play.
namespace game::developer {

namespace {

struct System {
	int id;
	std::string name;
};

class systemCell : public View {
public:
	using Record = System;
	explicit systemCell(Node &cell) : View(cell) {}
	void init(const System &system, int)
	{
		auto &button = static_cast<Button &>(node);
		button.setTitleText(system.name);
		button.setMovableClickDisabled(true);
		button.setClickCallback([id = system.id] {
			// Both panels are closed before the system is entered, so they don't lie over its
			// screen. This also happens when nobody is logged in; then nothing opens.
			gUIMgr->closeByName("TestJumpView");
			gUIMgr->closeByName("cheatView");
			// The battle screen is given a chapter to open; the other systems get an empty value.
			Value param = id == SystemDef::SystemID::BATTLE ? Value::table({{"chapterID", 901000002}}) : Value();
			if (hasCtrl<SystemJumpCtrl>())
				ctrl<SystemJumpCtrl>().enterSystem(id, param);
		});
	}
};

class TestJumpView : public testPanel {
public:
	explicit TestJumpView(Node &layout) : testPanel(layout)
	{
		std::vector<System> all;
		// The list comes from the enum itself, so a new system appears here without a change to
		// this code.
		for (auto [name, id] : membersOf<SystemDef::SystemID>())
			all.push_back({int(id), std::string(name)});
		std::ranges::sort(all, {}, &System::id);
		child<ScrollView>("layout")->as<commonAutoScrollList>()->updateScrollView(
			cellsOf<systemCell>(child("Button_common"), all), {.columns = 4});
	}
};
const Screen<TestJumpView> systems{"TestJumpView"};

// Opens the page on which one puts a team together for somebody, as if he had asked for it.
class testTeamAssist : public testPanel {
public:
	explicit testTeamAssist(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		on("btnConfirm", [this] { confirm(); });
	}

private:
	std::string typed(const char *box) const { return child<EditBox>(box)->getString(); }

	void confirm()
	{
		// numberIn gives an optional, so the test further down asks whether a number was typed and
		// not whether it is zero: a star of 0 passes.
		auto star = numberIn<int>(typed("boxStar")), teamType = numberIn<int>(typed("boxTeamType"));
		auto playerID = numberIn<int64_t>(typed("boxPlayerID"));
		std::string factions = typed("boxFaction"), assistID = typed("boxAssistID");
		Value faction = Value::list();
		// Splits at commas. For "1,3" the pieces are 0 to 1 and 2 to 3; then from is 4, past the
		// size, and the loop ends. Pieces that aren't numbers are left out, and empty text skips
		// the loop.
		for (size_t from = 0; from <= factions.size() && !factions.empty();) {
			size_t to = std::min(factions.find(',', from), factions.size());
			if (auto one = numberIn<int>(std::string_view(factions).substr(from, to - from)))
				faction.push(*one);
			from = to + 1;
		}
		// A faction text without a single number counts as not filled in, because the list is then
		// empty. assistID stays text and need only not be empty.
		if (!star || !teamType || !playerID || faction.empty() || assistID.empty())
			return ZadaDShowMsgTip("检查是否有未填项");
		Value content = Value::table(
			{{"playerID", *playerID}, {"teamType", *teamType}, {"star", *star}, {"faction", faction}, {"assistID", assistID}});
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ASSISTTROOP, Value::table({{"content", content}, {"isCheat", true}}));
	}
};
const Screen<testTeamAssist> assist{"testTeamAssist"};

} // namespace

} // namespace game::developer
