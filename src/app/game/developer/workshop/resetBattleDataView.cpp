/*
 * Lists the battle attributes of one of five attacker heroes over a running battle, with one more
 * row for buffs, and sends what is typed as GM changes. show() reads the unit, builds a DataRow
 * for each attribute and hands them to the scroll list, whose items fill their boxes from them. A
 * row's button leads to apply(), which reads the boxes back and sends the change for the hero in
 * index_. The same list is then built again, so that it shows what the battle has made of it.
 */
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/developer/workshop/BattleCheatUtils.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

namespace game::developer {

namespace {

using namespace BattleCheatUtils;

struct DataRow {
	std::string type, name, describe; // the field of the hero's data, and what it is
	// An item reads hero[type] alone, and show() sets that field before it pushes the row.
	Value hero;                       // all that he has, by field
};

// One field of a hero's data. Its boxes show what he has now, those of "skillGroups" what a buff is made of.
class resetBattleDataItem : public View {
public:
	using Record = DataRow;
	explicit resetBattleDataItem(Node &row) : View(row) { child("txtDescribe")->setVisible(false); }

	void init(const DataRow &data, int)
	{
		constexpr const char *ofBuffs[] = {"buffType", "buffID", "buffValue"};
		constexpr int longest = 32;
		bool isBuff = data.type == "skillGroups";
		child<Label>("txtName")->setString(data.type + "(" + data.name + ")");
		child("txtDescribe")->setVisible(isBuff);
		child<Label>("txtDescribe")->setString(data.describe);
		// Emptied first, since the size of this list tells the loop below which box it is at.
		editboxs.clear();
		for (auto &part : child("nodeBoxs")->getChildren()) {
			auto *box = dynamic_cast<EditBox *>(part.get());
			if (!box)
				continue;
			box->setMaxLength(longest);
			box->setString("");
			// The box is pushed only further down, so the list is still empty at the first one: an
			// attribute row shows that box alone, a buff row shows them all.
			box->setVisible(isBuff || editboxs.empty());
			// The present value stands as placeholder while the text is empty, so an untouched box
			// sends no attribute change. The index stops at 2, which keeps a fourth box within
			// ofBuffs.
			box->setPlaceHolder(isBuff ? ofBuffs[std::min<size_t>(editboxs.size(), 2)] : data.hero[data.type].toText());
			editboxs.emplace_back(box);
		}
	}
	std::string typed(size_t box) const { return box < editboxs.size() ? editboxs[box]->getString() : ""; }

	std::vector<Ref<EditBox>> editboxs;
};

// The data of one's own heroes in the running battle, field by field. What is typed counts at once when it is confirmed.
class resetBattleDataView : public testPanel {
public:
	explicit resetBattleDataView(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		setHaveTextField(true);
		for (int i = 1; i <= 5; i++) {
			auto hero = GM_GetBattleUnitByIndex(side, i);
			auto button = child<Button>("btnHero" + std::to_string(i));
			button->setVisible(bool(hero));
			if (hero)
				button->setTitleText(i18n(heroRead::getHeroName(hero->heroID)));
			button->setClickCallback([this, i] { show(i); });
		}
		show(1);
	}

private:
	static constexpr const char *side = BattleDef::BattleSide::ATTACKER;

	void show(int index)
	{
		index_ = index;
		auto unit = GM_GetBattleUnitByIndex(side, index);
		child("labHint")->setVisible(!unit);
		Value hero = Value::table();
		std::vector<DataRow> rows;
		for (const BattleAttribute &one : GetBattleAttributes()) {
			hero.set(one.attrKey, unit ? Value(unit->getProperty(one.attrKey)) : Value());
			rows.push_back({one.attrKey, one.name, "", hero});
		}
		rows.push_back({"skillGroups", "buff", "buffType: 1=加 2=删 3=改生命周期", hero});
		list_->updateScrollView(cellsOf<resetBattleDataItem>(
			child("rowData"), unit ? rows : std::vector<DataRow>(), [this](resetBattleDataItem &row, const DataRow &data, int) {
				// The field is copied into the callback, as data is only lent for this call.
				row.child<Button>("btnApply")->setClickCallback([this, &row, field = data.type] { apply(row, field); });
			}));
	}

	void apply(const resetBattleDataItem &row, const std::string &field)
	{
		if (field == "skillGroups") {
			// Without a number in the first box the change counts as add. Any number outside add
			// to setLife is dropped before it is cast to the enum.
			int change = numberIn<int>(row.typed(0)).value_or(BuffChange::add);
			if (change >= BuffChange::add && change <= BuffChange::setLife)
				GM_SendGMBuffChange(side, index_, BuffChange(change), numberIn<int>(row.typed(1)), numberIn<int>(row.typed(2)));
		} else if (auto number = numberIn<int64_t>(row.typed(0))) {
			GM_SendGMPropChange(side, index_, field, *number);
		}
		// index_ is read when the time is up, so whoever picks another hero meanwhile stays with
		// that one.
		node.after(0.3, [this] { show(index_); }); // the battle has told by then
	}

	int index_ = 1;
	ViewRef<commonAutoScrollList> list_ = child<ScrollView>("scrollData")->as<commonAutoScrollList>();
};

const Screen<resetBattleDataView> resetBattleDataViewScreen{"resetBattleDataView"};

} // namespace

} // namespace game::developer
