#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/constdef/SystemDef.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"

namespace game {

const Controller<DispatchCtrl> dispatchCtrlEntry{"DispatchCtrl", Stage::EARLY};

int DispatchCtrl::getDispatchHero(int dispatchType) const
{
	auto found = heroes_.find(dispatchType);
	return found == heroes_.end() ? 0 : found->second;
}

Value DispatchCtrl::getDispatchDataForType(int dispatchType) const
{
	int heroID = getDispatchHero(dispatchType);
	return heroID ? Value::table({{"heroID", heroID}, {"dispatchType", dispatchType}}) : Value();
}

Value DispatchCtrl::getDispatchDataForID(int heroID) const
{
	for (auto [type, hero] : heroes_)
		if (hero && hero == heroID)
			return getDispatchDataForType(type);
	return {};
}

int DispatchCtrl::getRepresentDispatchType(int systemID) const
{
	for (const Value &place : dispatchDefaultConfigRead::getCfg(systemID)["dispatchPos"].items())
		if (getDispatchHero(place.toInt()))
			return place.toInt();
	return 0;
}

static int shareOf(int dispatchType, int post) // percent
{
	Value row = dispatchRead::getDispatchPositionCfg(dispatchType);
	return row["least"].toInt() + row["share"].toInt() * post;
}
Value DispatchCtrl::getDispatchEffectTxt(int dispatchType, int post)
{
	int share = shareOf(dispatchType, post);
	return share > 0 ? i18nt("dispatch_effect", {{"num", share}}) : Value();
}
int DispatchCtrl::getPlaceShare(int dispatchType) const
{
	int heroID = getDispatchHero(dispatchType);
	return heroID ? shareOf(dispatchType, ctrl<CouncilCtrl>().getMinisterPositionLv(heroID)) : 0;
}

int DispatchCtrl::getHouseShare(int systemID) const
{
	int share = 0;
	for (const Value &place : dispatchDefaultConfigRead::getCfg(systemID)["dispatchPos"].items())
		share += getPlaceShare(place.toInt());
	return share;
}

Value DispatchCtrl::getHouseEffectTxt(int systemID) const
{
	int share = getHouseShare(systemID);
	return share > 0 ? i18nt("dispatch_effect", {{"num", share}}) : Value();
}

void DispatchCtrl::reqDispatch(int heroID, int dispatchType)
{
	request("dispatchHero", Value::table({{"dispatchType", dispatchType}, {"heroID", heroID}}),
			[this](const Value &content) { take(content["dispatchs"]); });
}

void DispatchCtrl::take(const Value &changed)
{
	Value places = Value::list();
	bool isSent = false;
	for (const Value &one : changed.items()) {
		heroes_[one["dispatchType"].toInt()] = one["heroID"].toInt();
		places.push(one["dispatchType"]);
		isSent |= one["heroID"].toInt() != 0;
	}
	send(isSent ? "MESSAGE_HERO_OCCUPATION_DISPATCHHERO" : "MESSAGE_HERO_OCCUPATION_UNDISPATCH", {{"occupations", places}});
}

void DispatchCtrl::onMessageRegister()
{
	push("dispatchSync", [this](const Value &content) {
		heroes_.clear();
		for (const Value &one : content["dispatchs"].items())
			heroes_[one["dispatchType"].toInt()] = one["heroID"].toInt();
	});
}

// An open place is free, and somebody has time. With a place it asks about this one alone.
const Hint freePlaces{gHintType::COUNCIL_DISPATCH,
					  [](const Value &place) {
						  if (!ctrl<SystemUnlockCtrl>().isUnlock(SystemDef::SystemID::COUNCIL))
							  return 0;
						  auto &dispatch = ctrl<DispatchCtrl>();
						  auto heroes = ctrl<heroCtrl>().getHeroArray();
						  bool hasTime = std::any_of(heroes.begin(), heroes.end(),
													 [&](auto &hero) { return !dispatch.getDispatchDataForID(hero->heroID); });
						  int count = 0;
						  for (const Value &house : dispatchDefaultConfigRead::getCfgs())
							  for (const Value &one : house["dispatchPos"].items())
								  if (hasTime && (!place || place == one) && !dispatch.getDispatchHero(one.toInt()) &&
									  dispatchRead::getPosUnlock(one.toInt()).isOpen)
									  count++;
						  return count;
					  },
					  {"MESSAGE_HERO_OCCUPATION_DISPATCHHERO", "MESSAGE_HERO_OCCUPATION_UNDISPATCH", "MESSAGE_NEW_HERO_SYNC",
					   "MESSAGE_SYSTEM_UNLOCK"}};

} // namespace game
