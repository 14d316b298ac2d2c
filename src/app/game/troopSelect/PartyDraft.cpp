/*
 * Holds the rules by which a party is edited: who may stand where, what leaves when a hero or
 * guard comes, and why a choice is refused. Heroes, troops and items lie in three lists of the
 * party whose entries carry posID; idAt and placeOf read them, put rewrites one place. The judging
 * methods depend on place, the limit row and filterHeroList, and change nothing. choose and the
 * setters don't judge again, so a screen has to ask first.
 */
#include "app/game/troopSelect/PartyDraft.h"

#include "app/common/gameMessageManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/itemRead.h"
#include "app/constdef/SectionDef.h"
#include "app/constdef/heroPartyDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/bestTeam.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"

namespace game {

using namespace SectionDef;

int64_t PartyDraft::idAt(const List &list, int at) const
{
	for (const Value &entry : party()[list.list].items())
		if (entry["posID"] == at)
			return entry[list.id].toWhole();
	return 0;
}

int PartyDraft::placeOf(const List &list, int64_t id) const
{
	for (const Value &entry : party()[list.list].items())
		if (entry[list.id] == id)
			return entry["posID"].toInt();
	return 0;
}

// Replaces what stands at one place; id 0 just frees it. The map orders the entries by posID: with
// 1 and 3 taken, putting at 2 gives 1, 2, 3. A new entry has nothing but its place and id, and
// nothing here stops one id from standing at two places, so callers see to both.
void PartyDraft::put(const List &list, int at, int64_t id)
{
	if (!party())
		parties.set(group, Value::table({{"index", group}}));
	std::map<int, Value> byPlace;
	for (const Value &entry : party()[list.list].items())
		byPlace[entry["posID"].toInt()] = entry;
	byPlace.erase(at);
	if (id)
		byPlace[at] = Value::table({{"posID", at}, {list.id, id}});
	Value changed = Value::list();
	for (auto &[number, entry] : byPlace)
		changed.push(entry);
	party().set(list.list, changed);
}

int PartyDraft::freeHeroPlace() const
{
	for (int at = 1; at <= HeroPartyCtrl::places; at++)
		if (!hero(at) && !isHeroPlaceClosed(at))
			return at;
	return 0;
}

static int elementOf(int heroID)
{
	return heroRead::getTemplateCfg(heroID)["faction"].toInt();
}

int PartyDraft::elementOfTroop(int64_t uid) const
{
	auto guard = ctrl<GuardCtrl>().getTroopsItemByID(uid);
	return guard ? GuardRead::getGuardBaseCfg(guard->troopsID)["camp"].toInt() : 0;
}

void PartyDraft::choose(const Hero &chosen)
{
	int at = place;
	if (!hero(at)) {
		// setHero can't do this here: by the time it compares, the new hero already stands at the
		// place and the elements are equal.
		if (int element = elementOfTroop(troop(at)); element && element != elementOf(chosen.getHeroID()))
			put(troops, at, 0);              // of a hero who has left before
		put(heroes, at, chosen.getHeroID()); // so that the next free one is another
		// With heroes at 1 and 3 and place 2 just filled, place moves on to 4 if that is open. In
		// a full party it stays.
		if (int next = freeHeroPlace())
			place = next;
	}
	setHero(at, chosen.getHeroID());
}

void PartyDraft::setHero(int at, int heroID)
{
	if (lentHero(at))
		return;
	// Compared before put, while the former hero can still be read.
	if (elementOf(hero(at)) != elementOf(heroID))
		put(troops, at, 0);
	put(heroes, at, heroID);
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", true}});
}

void PartyDraft::setTroop(int at, int64_t uid)
{
	// The troop's old place is settled first, while the one standing here can still be read. If 7
	// stands at 3 and 9 here at 1, 9 goes to 3 when both heroes share an element; otherwise 3 is
	// left without a troop.
	if (int other = uid ? placeOfTroop(uid) : 0)
		put(troops, other, elementOf(hero(other)) == elementOf(hero(at)) ? troop(at) : 0);
	put(troops, at, uid);
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", true}});
}

void PartyDraft::setItem(int at, int64_t itemID)
{
	put(items, at, itemID);
	// put makes an entry without a count, so the counts are written anew for the whole list.
	for (Value entry : party()[items.list].items())
		entry.set("count", countOf(entry["itemID"].toWhole()));
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", true}});
}

// A party that is kept holds them as they were; the fight's rules may have changed since.
void PartyDraft::placeLent()
{
	for (int at = 1; at <= HeroPartyCtrl::places; at++) {
		int heroID = lentHero(at);
		if (!heroID)
			continue;
		// A lent hero whom the player had placed too would otherwise stand in the party twice.
		if (int own = placeOfHero(heroID))
			put(heroes, own, 0);
		put(heroes, at, heroID);
		// put has just made a plain entry, so the marks of a lent hero have to follow it.
		for (Value entry : party()[heroes.list].items())
			if (entry["posID"] == at) {
				entry.set("infoType", int(heroPartyDef::UnitInfoType::ForceConfig));
				entry.set("level", limit["lentLevel"].toInt(1));
			}
	}
}

void PartyDraft::prepare()
{
	for (auto [index, party] : parties.entries()) {
		Value staying = Value::list(), packed = Value::list();
		for (const Value &entry : party[heroes.list].items())
			if (!filterHeroList[entry[heroes.id]])
				staying.push(entry);
		for (const Value &entry : HeroPartyCtrl::getItems(party).items())
			packed.push(isItemPlaceClosed(entry["posID"].toInt())
							? Value::table({{"posID", entry["posID"]}, {items.id, 0}}) // nothing, and that is a choice, too
							: entry);
		Value(party).set(heroes.list, staying);
		Value(party).set(items.list, packed);
	}
	// Comes after the loop, which would drop a lent hero who is also in filterHeroList. It works
	// on the shown party, not on the others.
	placeLent();
}

void PartyDraft::fill(std::vector<HeroPtr> own)
{
	// The old team goes first, so that its heroes can be chosen again. Then the lent ones take
	// their places, and the filter below leaves them out of own.
	for (int at = 1; at <= HeroPartyCtrl::places; at++)
		put(heroes, at, 0);
	placeLent();
	std::erase_if(own, [this](const HeroPtr &hero) { return !isAllowed(*hero) || placeOfHero(hero->getHeroID()); });
	// Of five places with one closed and one lent, room is 3. The heroes chosen then go to the
	// free places from the lowest up.
	size_t room = 0;
	for (int at = 1; at <= HeroPartyCtrl::places; at++)
		room += !hero(at) && !isHeroPlaceClosed(at);
	for (const HeroPtr &hero : chooseTeam(std::move(own), room, sectionID))
		put(heroes, freeHeroPlace(), hero->getHeroID());
	// Troops kept their places while the heroes changed, so those of another element are taken
	// away now.
	for (int at = 1; at <= HeroPartyCtrl::places; at++)
		if (int element = elementOfTroop(troop(at)); element && element != elementOf(hero(at)))
			put(troops, at, 0);
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", true}});
}

bool PartyDraft::hasRoomFor(const std::vector<HeroPtr> &best) const
{
	return freeHeroPlace() &&
		   std::ranges::any_of(best, [this](const HeroPtr &hero) { return isAllowed(*hero) && !placeOfHero(hero->getHeroID()); });
}

bool PartyDraft::hasGuardFor(int at) const
{
	return hero(at) && std::ranges::any_of(ctrl<GuardCtrl>().getTroopsList(), [&](const GuardTroopPtr &troop) {
			   return !placeOfTroop(troop->uniqueID) && elementOfTroop(troop->uniqueID) == elementOf(hero(at));
		   });
}

bool PartyDraft::hasMoreItems() const
{
	return std::ranges::any_of(itemRead::getAllBattleItems(), [this](int64_t itemID) {
		return countOf(itemID) && !placeOfItem(itemID) && !judgeItem(itemID).isRefused;
	});
}

void PartyDraft::post(const std::vector<GuardTroopPtr> &best)
{
	int before = place;
	for (int at = 1; at <= HeroPartyCtrl::places; at++)
		put(troops, at, 0);
	// judge looks at the hero of the present place, so place itself walks through the party and is
	// restored before the message goes out. The first troop in best that fits is taken.
	for (place = 1; place <= HeroPartyCtrl::places; place++)
		for (const GuardTroopPtr &troop : best)
			if (hero(place) && !this->troop(place) && !placeOfTroop(troop->uniqueID) && !judge(*troop).isRefused)
				put(troops, place, troop->uniqueID);
	place = before;
	send("MESSAGE_HERO_PARTY_GROUPCHANGE", {{"isChange", true}});
}

// --- the fight's own rules: [kind, value...]. Even kinds let in only what they name, odd ones all others.

static bool isNamed(const Value &rule, int64_t value)
{
	// Index 1 is the kind, so the names start at 2: a rule of size 3 has them at 2 and 3.
	for (int64_t i = 2; i <= int64_t(rule.size()); i++)
		if (rule.at(i) == value)
			return true;
	return false;
}

static bool fits(const Value &rule, const Hero &hero)
{
	switch (rule.at(1).toInt()) {
	case ArrayHeroType::HEROSTARCANT: return !isNamed(rule, hero.getRarity());
	case ArrayHeroType::HEROSTARMUST: return isNamed(rule, hero.getRarity());
	// The two UP kinds compare with one value instead of a list: with 4, this one admits 3 and
	// below, the next one 4 and above.
	case ArrayHeroType::HEROSTARUPCANT: return hero.getRarity() < rule.at(2).toInt();
	case ArrayHeroType::HEROSTARUPMUST: return hero.getRarity() >= rule.at(2).toInt();
	case ArrayHeroType::HEROFACTIONCANT: return !isNamed(rule, hero.getElement());
	case ArrayHeroType::HEROFACTIONMUST: return isNamed(rule, hero.getElement());
	case ArrayHeroType::HEROQUACANT: return !isNamed(rule, hero.getQuality());
	case ArrayHeroType::HEROQUAMUST: return isNamed(rule, hero.getQuality());
	case ArrayHeroType::HEROIDCANT: return !isNamed(rule, hero.getHeroID());
	case ArrayHeroType::HEROIDMUST: return isNamed(rule, hero.getHeroID());
	default: return true;
	}
}

static bool fits(const Value &rule, int64_t itemID)
{
	switch (rule.at(1).toInt()) {
	case ItemLimitType::ITEMTYPE: return isNamed(rule, itemRead::getItemItemType(itemID));
	case ItemLimitType::ITEMTYPECANT: return !isNamed(rule, itemRead::getItemItemType(itemID));
	case ItemLimitType::ITEMIDMUST: return isNamed(rule, itemID);
	case ItemLimitType::ITEMIDCANT: return !isNamed(rule, itemID);
	case ItemLimitType::ITEMRARECANT: return !isNamed(rule, itemRead::getItemBase(itemID)["rarity"].toInt());
	default: return true;
	}
}

// One rule that doesn't fit is enough to bar, and no rules at all let everything in. The type of
// Thing picks the fits for heroes or the one for items.
template <class Thing> static bool fitsAll(const Value &rules, const Thing &thing)
{
	for (const Value &rule : rules.items())
		if (!fits(rule, thing))
			return false;
	return true;
}

bool PartyDraft::isAllowed(const Hero &hero) const
{
	return !filterHeroList[hero.getHeroID()] && fitsAll(limit["heroLimit"], hero);
}

PartyDraft::Verdict PartyDraft::judge(const Hero &hero) const
{
	int heroID = hero.getHeroID();
	// What bars a hero counts before his place in the party. All cases return, so further down
	// heroLimit alone can still make isAllowed fail.
	if (const Value &reason = filterHeroList[heroID])
		switch (ruleType) {
		case 1: return {true, i18nt(781002), "icon_herostate_dead.png"};
		case 3: return {true, i18nt(140217), "icon_herostate_used.png"};
		case 5: return {true, i18nt(900026, {{"num", reason}}), "icon_herostate_used.png"};
		case 6: return {true, i18nt(930076), "icon_herostate_banned.png"};
		default: return {true};
		}
	if (int at = placeOfHero(heroID))
		return at == place ? Verdict() : Verdict{true, i18nt(310031)};
	return isAllowed(hero) ? Verdict() : Verdict{true, i18nt(140216), "icon_herostate_banned.png"};
}

// Unlike a hero or an item, a troop that stands at another place isn't refused for it, since
// setTroop can swap the two.
PartyDraft::Verdict PartyDraft::judge(const GuardTroop &troop) const
{
	Value row = GuardRead::getGuardBaseCfg(troop.troopsID);
	// The value is the highest rarity let in: with 3, a troop of 4 is refused.
	for (const Value &rule : limit["guardLimit"].items())
		if (rule.at(1) == int(GuardLimitType::TROOPSTAR) && row["rarity"].toInt() > rule.at(2).toInt())
			return {true, i18nt(140216), "icon_herostate_banned.png"};
	return row["camp"] == elementOf(hero(place)) ? Verdict() : Verdict{true, i18nt("party_other_element")};
}

PartyDraft::Verdict PartyDraft::judgeItem(int64_t itemID) const
{
	if (int at = placeOfItem(itemID))
		return at == place ? Verdict() : Verdict{true, i18nt("party_item_inside")};
	return fitsAll(limit["itemLimit"], itemID) ? Verdict() : Verdict{true, i18nt(140216), "icon_herostate_banned.png"};
}

bool PartyDraft::isRecommended(const Hero &hero) const
{
	Value row = heroRead::getTemplateCfg(hero.getHeroID());
	// One matching rule is enough here, while the limits must all be met.
	for (const Value &rule : limit["heroRecommand"].items())
		if (int kind = rule.at(1).toInt(); (kind == HeroRecommandType::HEROFACTION && isNamed(rule, hero.getElement())) ||
										   (kind == HeroRecommandType::HEROJOB && isNamed(rule, row["job"].toInt())) ||
										   (kind == HeroRecommandType::HEROIDMUST && isNamed(rule, hero.getHeroID())))
			return true;
	return false;
}

} // namespace game
