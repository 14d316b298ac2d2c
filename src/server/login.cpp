#include "server/login.h"

#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/alliance.h"
#include "server/beauty.h"
#include "server/lordNames.h"
#include "server/rank.h"
#include "server/skins.h"
#include "server/team.h"

// What stands between a login and the game: the time, the player's own record, resources and heroes,
// and what one lord may see of another.
namespace server {

namespace {

constexpr int heroPlaces = 200;

Value joined(Value record, const Value &more)
{
	for (auto [field, value] : more.entries())
		record.set(field, value);
	return record;
}

void load(Player &player)
{
	const Lord &lord = player.lord();
	player.push("serverTimeSync", Value::table({{"time", player.now()}, {"openTime", lord.createTime}}));
	tellLord(player);

	Value resources = Value::list();
	for (auto [id, count] : player.resources())
		resources.push(Value::table({{"id", id}, {"count", count}}));
	resources.push(Value::table({{"id", ResourceIDEnum::TROPHY}, {"count", lord.trophyNum}}));
	player.push("resourceSync", Value::table({{"resources", resources}}));
	player.push("heroSync", Value::table({{"heroInfos", engine::toRecord(lord.heroInfos)}, {"maxNum", heroPlaces}}));
}

Answer heartbeat(Player &player, const Value &)
{
	return Value::table({{"time", player.now()}});
}

Answer languageClientSyn(Player &player, const Value &asked)
{
	constexpr size_t longest = 16; // bytes
	std::string language = asked["language"].toText();
	if (language.size() > longest)
		return Answer::refused("WRONG_PARAMETER");
	player.lord().language = language;
	return {};
}

Answer playeInfoGet(Player &player, const Value &asked)
{
	const Lord *lord = player.world().lord(asked["uid"].toWhole());
	if (!lord)
		return Answer::refused("WRONG_PARAMETER");
	auto alliance = player.world().alliance(lord->allianceID);
	Player *account = player.world().player(lord->uid);
	Value info = joined(engine::toRecord(static_cast<const Dress &>(*lord)),
						Value::table({{"uid", lord->uid},
									  {"nickname", lord->nickname},
									  {"sex", lord->sex},
									  {"clothesID", lord->clothesID},
									  {"playerLev", lord->playerLev},
									  {"combat", powerOf(player.world(), *lord)},
									  {"serverID", 1},
									  {"allianceName", alliance ? Value(alliance->allianceName) : Value()},
									  {"sign", lord->sign},
									  {"language", lord->language},
									  {"region", lord->region},
									  {"isOnline", account && account->isOnline()},
									  {"lastLoginTime", lastSeen(player.world(), lord->uid)},
									  {"vipLv", lord->vipLv},
									  {"checkpointGress", lord->battleGress},
									  {"winNum", lord->winNum}}));
	return Value::table({{"playeInfo", info}, {"strongLineup", engine::toRecord(teamOf(player.world(), lord->uid).heroInfos)}});
}

Answer playerHeroGet(Player &player, const Value &asked)
{
	const Lord *lord = player.world().lord(asked["uid"].toWhole());
	return lord ? Value::table({{"heroInfos", engine::toRecord(lord->heroInfos)}}) : Answer::refused("WRONG_PARAMETER");
}

const Register login{{.name = "login",
					  .requests = {{"heartbeat", heartbeat},
								   {"languageClientSyn", languageClientSyn},
								   {"playeInfoGet", playeInfoGet},
								   {"playerHeroGet", playerHeroGet}},
					  .load = load}};

} // namespace

void tellLord(Player &player)
{
	const Lord &lord = player.lord();
	player.push("playerBaseSync", joined(engine::toRecord(static_cast<const Dress &>(lord)),
										 Value::table({{"uid", lord.uid},
													   {"userID", std::to_string(lord.uid)},
													   {"nickname", lord.nickname},
													   {"sex", lord.sex},
													   {"sexualOrientation", usualPartnerSex(lord)},
													   {"level", lord.playerLev},
													   {"exp", lord.exp},
													   {"vipLevel", lord.vipLv},
													   {"vipActive", lord.vipLv > 0},
													   {"serverID", 1},
													   {"createTime", lord.createTime},
													   {"country", lord.region},
													   {"clothesID", lord.clothesID},
													   {"backgroundID", backgroundOf(player)},
													   {"isNew", isNewLord(player)},
													   {"isNamed", isNamedLord(player)}})));
}

} // namespace server
