/*
 * Changes the size and offsets of a character's avatar record while a battle runs, and redraws the
 * enemy tapped last by it. A tap in the battle arrives as a message and sets view_; the first
 * button sets avatarID_ and fills the boxes from the record. The other buttons go through
 * change(), which writes the typed numbers into that record and calls updateUnitView(). So an
 * avatar has to be confirmed before any number can be changed.
 */
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleEnemy.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/widget/EditBox.h"

#include <cmath>

namespace game::developer {

namespace {

// Over a battle: how large a character is and where it stands, tried on the enemy that was tapped last. Only what is loaded
// changes, until the game starts anew.
class testBattleHeroPos : public testPanel {
public:
	explicit testBattleHeroPos(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		setSwallowTouches(false);
		setHaveTextField(true);
		on("btnBack", [this] {
			send("MESSAGE_TEST_BATTLEHEROPOSCLOSE");
			closePanel();
		});
		on("button1", [this] { showHero(); });
		// The number beside each field is the index of the box it is read from: here both scales
		// take the one box, further down x takes the first and y the second.
		on("button2", [this] { change({"editBox2"}, {{"battleImageScale", 0}, {"palaceImageScale", 0}}, "请输入scale"); });
		on("button3", [this] { change({"editBox3", "editBox4"}, {{"palaceOffsetX", 0}, {"palaceOffsetY", 1}}, "请输入x or y"); });
		on("button4", [this] {
			change({"editBox5", "editBox6"}, {{"battleOffsetX", 0}, {"battleOffsetY", 1}}, "请输入battleX or battleY");
		});
	}

private:
	std::string typed(const char *box) const { return child<EditBox>(box)->getString(); }

	void onMessageListener() override
	{
		listen("MESSAGE_BATTLE_ON_SELECT_DEFENDER", [this](const Value &message) {
			auto battle = gUIMgr->get<BattleView>();
			auto unit = battle ? battle->getCharNodeByInfo(Value::table(
									 {{"battleSide", BattleDef::BattleSide::DEFENDER}, {"uniqueID", message["view"]}}))
							   : nullptr;
			// A unit of another kind, or none, leaves the earlier choice in place.
			if (auto *enemy = dynamic_cast<BattleEnemy *>(unit.get()))
				view_ = enemy->avatarView();
		});
	}

	void updateUnitView()
	{
		// The record has been changed by now even if no enemy is chosen; only the redrawing waits
		// for one.
		if (view_)
			gameUnitViewsUtils::updateAvatarBattleView(*view_, avatarID_);
		else
			ZadaDShowMsgTip("请选择对象");
	}

	// An unknown one leaves everything as it was.
	void showHero()
	{
		if (typed("editBox1").empty()) {
			// Forgetting the avatar makes change() refuse until another is confirmed.
			avatarID_ = 0;
			return ZadaDShowMsgTip("请输入avatarID");
		}
		// Text that is no number is looked up as 0, and ends in the same tip if there is no such
		// avatar.
		int avatarID = numberIn<int>(typed("editBox1")).value_or(0);
		Value avatar = resourceRead::getAvatarConfig(avatarID);
		if (!avatar)
			return ZadaDShowMsgTip("请输入avatarID");
		avatarID_ = avatarID;
		updateUnitView();
		// The first pair is spelt out because the type of the list is deduced from it; the others
		// are braces that convert to it.
		for (auto [box, field] : {std::pair("editBox2", scaleField),
								  {"editBox3", "palaceOffsetX"},
								  {"editBox4", "palaceOffsetY"},
								  {"editBox5", "battleOffsetX"},
								  {"editBox6", "battleOffsetY"}})
			child<EditBox>(box)->setString(avatar[field].toText(field == scaleField ? "0.33" : "0")); // as figures are without it
	}

	void change(std::vector<const char *> boxes, std::vector<std::pair<const char *, size_t>> fields, const char *missing)
	{
		if (!avatarID_)
			return ZadaDShowMsgTip("请输入avatarID并确定");
		// All boxes are read before any field is set, so a bad y does not leave a changed x
		// behind.
		std::vector<double> numbers;
		for (const char *box : boxes) {
			// Text without a number becomes NAN, which the next check turns away together with
			// infinite values.
			numbers.push_back(Value(typed(box)).toReal(NAN));
			if (!std::isfinite(numbers.back()))
				return ZadaDShowMsgTip(missing);
		}
		Value avatar = resourceRead::getAvatarConfig(avatarID_); // the very record that all figures are made after
		for (auto [field, number] : fields)
			avatar.set(field, numbers[number]);
		updateUnitView();
	}

	static constexpr const char *scaleField = "battleImageScale";
	ViewRef<gameUnitBaseView> view_;
	int avatarID_ = 0;
};

const Screen<testBattleHeroPos> testBattleHeroPosScreen{"testBattleHeroPos"};

} // namespace

} // namespace game::developer
