/*
 * Holds the rules of growth and the drawing that the troop cards and raise screens share.
 * Experience counts from the start of the present level, and a level that needs 0 is the highest:
 * growth, level text and bar all rest on this. The show functions find their nodes by name in the
 * view they are given, so they serve any layout with these names. Attributes are compared between
 * two levels and drawn as rows, while partiesOf searches the hero parties for a troop.
 */
#include "app/game/guards/guardLooks.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/guardRead.h"
#include "app/constdef/GuardDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/heads/guardRare.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/itemRows.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/widget/ProgressBar.h"

#include <map>

namespace game::guards {

static int64_t needOf(int troopsID, int level)
{
	return GuardRead::getGuardLevelUpSingleCfg(troopsID, level)["expNeed"].toWhole();
}

Growth grownBy(int troopsID, Growth from, int64_t exp)
{
	// Level 5 with 180 and a gain of 450 makes 630. If level 5 needs 300 and level 6 needs 400,
	// one round leaves 330 on level 6, where the loop ends.
	from.exp += exp;
	// A need of 0 must end the loop, or it would go on forever, as any experience is at least 0.
	for (int64_t need; (need = needOf(troopsID, from.level)) && from.exp >= need; from.level++)
		from.exp -= need;
	// Experience left over at the highest level is dropped.
	return needOf(troopsID, from.level) ? from : Growth{from.level, 0};
}

int64_t roomFor(int troopsID, const Growth &now)
{
	// The way to the highest level is counted from the start of the present one, so what is
	// already gained comes off. The result never goes below 0, which callers take as fully grown.
	return std::max<int64_t>(0, GuardRead::countCurrentToMaxLevelExp(troopsID, now.level) - now.exp);
}

void showTroop(const View &on, int troopsID)
{
	Value row = GuardRead::getGuardBaseCfg(troopsID);
	int camp = row["camp"].toInt();
	on.child<Sprite>("bgGuard")->setSpriteFrame(GuardDef::GuardHeadBgIcon[camp], false);
	on.child<Sprite>("imgGuard")->setSpriteFrame(row["troopImage"].toText(), false);
	on.child<Sprite>("frameGuard")->setSpriteFrame(GuardDef::GuardHeadFrameIcon[camp], false);
	on.child<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(camp), false);
	on.child<Sprite>("iconRare")->setSpriteFrame(GuardDef::GuardRareIcon[row["attributeType"].toInt()], false);
	showGuardRare(on, troopsID);
	on.child("nodeStar")->as<heroQualityItem>()->init({.rarity = row["rarity"].toInt(), .forceDoLayout = true});
}

void showLevel(const View &on, int troopsID, int level)
{
	setLocalString(on.child<Label>("labGuardLevel"),
				   needOf(troopsID, level) ? i18nt(140010, {{"level", level}}) : i18nt(383036, {{"num", level}}));
}

void showExp(const View &on, int troopsID, const Growth &now)
{
	int64_t need = needOf(troopsID, now.level);
	// The highest level shows a full bar; this also avoids dividing by its need of 0.
	on.child<ProgressBar>("expProgressBar")->setPercent(need ? 100.0 * double(now.exp) / double(need) : 100);
	setLocalString(on.child<Label>("numExp"), need ? i18nt(140032, {{"num1", now.exp}, {"num2", need}}) : i18nt(151011));
}

// --- attributes

namespace {

std::map<int, int64_t> attributesOf(int troopsID, int level) // in hundredths of a percent: many levels bring half a one
{
	std::map<int, int64_t> values;
	// Entries of the same type add up: 150 and 50 make 200, which is 2 percent.
	for (const Value &one : GuardRead::getGuardLevelUpSingleCfg(troopsID, level)["upAttribute"].items())
		values[one.at(1).toInt()] += one.at(2).toWhole();
	return values;
}

class AttributeRow : public View {
public:
	using View::View;
	void init(const Value &row) // {type, value: with what is added, more: how much that is}
	{
		GuardDef::Attribute attribute = GuardDef::GuardAttribute[row["type"].toInt()];
		Ref<Sprite> icon = child<Sprite>("iconAttribute");
		icon->setSpriteFrame(attribute.icon, false);
		setLocalString(child<Label>("labAttributeName"), i18nt(attribute.name));
		// The value already contains the gain: 250 with 50 more means that 200 is there now.
		// Without a gain the second label stays empty.
		child<Label>("labAttribute")->setString(percentText(row["value"].toReal()));
		int64_t more = row["more"].toWhole();
		child<Label>("labMore")->setString(more > 0 ? "+" + percentText(double(more)) : "");
		UIUtil::createSpriteResourceTip(icon, {}, {.title = attribute.tipTitle, .desc = attribute.tipDesc, .parent = icon});
	}
};

// The old value, and the new one behind an arrow.
class GrownAttributeRow : public AttributeRow {
public:
	using AttributeRow::AttributeRow;
	void init(const Value &row)
	{
		// The base draws icon, name and tip; its two numbers are then replaced. For a value of 250
		// with 50 more, the old 200 stands in front of the arrow and 250 behind it.
		AttributeRow::init(row);
		int64_t value = row["value"].toWhole(), more = row["more"].toWhole();
		child<Label>("labAttribute")->setString(percentText(double(value - more)));
		child<Label>("labMore")->setString(percentText(double(value)));
		for (const char *part : {"iconArrow", "labMore"})
			child(part)->setVisible(more > 0);
	}
};

template <class Row> void showAttributeRows(const View &on, int troopsID, int level, int higher)
{
	// A higher level below the present one is raised to it, which gives rows without a gain.
	std::map<int, int64_t> now = attributesOf(troopsID, level), then = attributesOf(troopsID, std::max(level, higher));
	std::vector<Value> rows;
	// Rows follow the types of the lower level, in ascending order as the map keeps them. Types
	// that GuardAttribute doesn't know are left out, since a row takes its icon and name from
	// there.
	for (auto [type, value] : now)
		if (GuardDef::GuardAttribute.find(type))
			rows.push_back(Value::table({{"type", type}, {"value", then[type]}, {"more", then[type] - value}}));
	Ref<Node> first = on.child("attribute1");
	showRows<Row>(first, rows);
	forceDoLayout(*first->getParent());
}

} // namespace

void showAttributes(const View &on, int troopsID, int level, int higher)
{
	showAttributeRows<AttributeRow>(on, troopsID, level, higher);
}
void showGrownAttributes(const View &on, int troopsID, int oldLevel, int newLevel)
{
	showAttributeRows<GrownAttributeRow>(on, troopsID, oldLevel, newLevel);
}

// --- parties

Parties partiesOf(int64_t uniqueID)
{
	using Type = HeroPartyCtrl::PartyType;
	// Custom parties are told by number, and the other four types only set isPVP. A troop in
	// custom parties 1 and 3 and in a tournament party gives both numbers and the flag; one in no
	// party leaves the result as it was made.
	Parties found;
	auto holds = [uniqueID](const Value &party) {
		for (const Value &place : party["troopInfos"].items())
			if (place["troopUID"] == uniqueID)
				return true;
		return false;
	};
	for (int type : {Type::CUSTOMIZE, Type::PVP, Type::TOURNAMENT, Type::GROUP, Type::TITAN})
		for (auto [number, party] : ctrl<HeroPartyCtrl>().getHeroPartyByType(type).entries())
			if (holds(party)) {
				if (type == Type::CUSTOMIZE)
					found.groups.push_back(number.toInt());
				else
					found.isPVP = true;
			}
	return found;
}

} // namespace game::guards
