/*
 * Answers older helpers by name with tables of functions that are built when asked for. A caller
 * goes from getObject() to "playertop_", from there through getModule to a module, and calls one
 * of its functions; ZadaDGetCtrl() takes these steps in one. The functions look up their
 * controller at each call, so a table that somebody keeps still gives current values. An unknown
 * name, or any request before the login, ends in an empty Value.
 */
#include "app/game/gameFlow/ctrl/gModuleMgr.h"

#include "app/common/localized/i18n.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"

namespace game::gModuleMgr {

namespace {

// Adapts a function without parameters to the form a Value can hold. Arguments that a caller
// passes are ignored.
Value function(std::function<Value()> answer)
{
	return ValueFunction([answer = std::move(answer)](const ValueList &) { return answer(); });
}

Value level()
{
	return ctrl<PlayerBaseCtr>().getLevel();
}

// Guards calls made without arguments, since front() of an empty list is undefined.
Value first(const ValueList &arguments)
{
	return arguments.empty() ? Value() : arguments.front();
}

} // namespace

Value getModule(const std::string &name)
{
	// A new table is made at each request, so a module can be added as one more branch. The names
	// are what callers look up and must match exactly.
	if (name == "timeCtrl")
		return Value::table({{"getServerTime", function([] { return Value(ctrl<TimeCtrl>().getServerTime()); })},
							 {"getServerTimeReq", function([] {
								  ctrl<LinkCtrl>().checkAndDoQuickPing(); // its answer brings the time
								  return Value();
							  })}});
	if (name == "lordInfoCtrl")
		return Value::table({{"getVip", function([] {
								  // Two results travel as one list, the level and whether it is
								  // above 0: VIP 3 gives {3, true}, VIP 0 gives {0, false}.
								  int vip = ctrl<PlayerBaseCtr>().getVIPLevel();
								  return Value::list({vip, vip > 0});
							  })},
							 {"getAnchorStatus", function([] { return Value(0); })},
							 {"getLordInfo", function([] {
								  auto &lord = ctrl<PlayerBaseCtr>();
								  Value dress = lord.getDress();
								  // sourceKid and partition both carry the server ID, and both
								  // head fields come from the same dress record.
								  return Value::table({{"base", Value::table({{"level", level()},
																			  {"sourceKid", lord.getServerID()},
																			  {"partition", lord.getServerID()},
																			  {"nickName", lord.getPlayerName()},
																			  {"imageId", dress["imageHeadID"]},
																			  {"avatar", dress["avatar"]}})},
													   {"abbr", lord.getAllianceName()}});
							  })},
							 {"getBaseInfo", function([] {
								  return Value::table({{"gold", ctrl<PlayerResourceCtr>().getDiamond()},
													   {"level", level()},
													   {"nickName", ctrl<PlayerBaseCtr>().getPlayerName()}});
							  })}});
	if (name == "cityCtrl") // the castle and all in it are as high as the lord
		return Value::table({{"getCastleLevel", function(level)},
							 {"getBuildMaxLv", function(level)},
							 {"getCurCityPos", function([] { return Value(); })},
							 {"getResCount", ValueFunction([](const ValueList &arguments) {
								  return Value(ctrl<PlayerResourceCtr>().getResource(first(arguments).toWhole()));
							  })}});
	if (name == "kingdomMapCtrl")
		return Value::table({{"getKingdomClass", function([] { return Value(); })}});
	if (name == "kingdomCtrl")
		return Value::table({{"isFoundKingdomID", ValueFunction([](const ValueList &arguments) { // one knows but one's own
								  // For a player of server 12, asking for 12 gives true and a
								  // table with the name, asking for 13 gives false and an empty
								  // table. The second part is a table either way, so it can be
								  // indexed without a check.
								  bool isOwn = first(arguments).toInt() == ctrl<PlayerBaseCtr>().getServerID();
								  std::string kname = i18n("common_text_342", Value::table({{"kid", first(arguments).toText()}}));
								  return Value::list({isOwn, isOwn ? Value::table({{"kname", kname}}) : Value::table()});
							  })}});
	if (name == "accountExtCtrl")
		return Value::table({{"getAccountPid", function([] { return Value(ctrl<PlayerBaseCtr>().getPlayerID()); })}});
	if (name == "badgeExchangeCtrl")
		return Value::table(
			{{"getLeftCanBuyNum", function([] { return Value(0); })}, {"getMostLimit", function([] { return Value(0); })}});
	return {};
}

Value getObject(const std::string &name)
{
	// hasCtrl() is asked first because ctrl() would hand out an empty controller while it is out
	// of use. An empty player ID means that nobody has logged in.
	if (name != "gametop" || !hasCtrl<PlayerBaseCtr>() || ctrl<PlayerBaseCtr>().getPlayerID().empty())
		return {};
	// Map and kingdom are one number here, the player's server ID, read at the time of the call.
	auto kingdom = function([] { return Value(ctrl<PlayerBaseCtr>().getServerID()); });
	return Value::table({{"playertop_", Value::table({{"getModule", ValueFunction([](const ValueList &arguments) {
														   return getModule(first(arguments).toText());
													   })},
													  {"getMapID", kingdom},
													  {"getKingdomID", kingdom}})}});
}

} // namespace game::gModuleMgr

namespace game {

Value ZadaDGetCtrl(const std::string &name, const Value &gametop)
{
	// A gametop that was passed in is used as it is; otherwise one is fetched. Before the login
	// player is empty, and the test below keeps getModule from being called on it.
	Value player = (gametop ? gametop : gModuleMgr::getObject("gametop"))["playertop_"];
	return player ? player["getModule"].call({name}) : Value();
}

Value ZadaDGetFactionType()
{
	// getModule() has no branch for "factionCtrl", so this relies on an empty Value giving an
	// empty Value when it is indexed and called.
	return ZadaDGetCtrl("factionCtrl")["getFactionId"].call();
}

} // namespace game
