#include "server/profile.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/chat.h"
#include "server/login.h"
#include "server/lordNames.h"

// Who the lord is: chosen once, by who is new. His name and what he says of himself can be changed later.
namespace server {

namespace {

// What may keep him from a name; "": nothing.
std::string whyNot(const Player &player, const std::optional<std::string> &name)
{
	if (!name)
		return "NAME_WRONG";
	return isNameFree(player.world(), *name, player.uid()) ? "" : "NAME_TAKEN";
}

Answer playerChoose(Player &player, const Value &asked)
{
	Lord &lord = player.lord();
	auto name = lordName(asked["name"]);
	if (!isNewLord(player)) { // asked again, by a game that was closed too soon
		bool isSame = lord.imageHeadID == asked["imageHeadID"].toInt() && name == lord.nickname;
		return isSame ? Answer() : Answer::refused("LORD_CHOSEN");
	}
	const Value &image = player.world().table("player_image")[asked["imageHeadID"]];
	if (!image)
		return Answer::refused("WRONG_PARAMETER");
	if (std::string problem = whyNot(player, name); !problem.empty())
		return Answer::refused(problem);
	lord.imageHeadID = asked["imageHeadID"].toInt();
	lord.sex = lord.headID = lord.suitID = lord.headFrameID = lord.clothesID = image["gender"].toInt();
	callLord(player, *name);
	player.state("login").remove("isNew");
	tellLord(player);
	return {};
}

// The first time it is free. Whoever is called so already has paid.
Answer playerRename(Player &player, const Value &asked)
{
	auto name = lordName(asked["nickname"]);
	if (name == player.lord().nickname)
		return {};
	if (std::string problem = whyNot(player, name); !problem.empty())
		return Answer::refused(problem);
	Value changes = player.state("playerNameSync");
	int64_t count = changes["count"].toWhole(), today = player.world().today();
	if (count && changes["day"] == today)
		return Answer::refused("NAME_CHANGED_TODAY");
	if (int64_t price = priceOfName(count); price && !player.pay({{ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, price}}))
		return Answer::refused("NOT_ENOUGH");
	changes.set("count", count + 1);
	changes.set("day", today);
	player.push("playerNameSync", changes.clone());
	callLord(player, *name);
	tellLord(player);
	return {};
}

Answer playerSign(Player &player, const Value &asked)
{
	constexpr size_t longest = 60;
	auto sign = typedText(asked["sign"], 0, longest);
	if (!sign)
		return Answer::refused("WRONG_PARAMETER");
	player.lord().sign = *sign;
	tellLord(player);
	return {};
}

const Register profile{
	{.name = "profile",
	 .requests = {{"playerChoose", playerChoose}, {"playerRename", playerRename}, {"playerSign", playerSign}}}};

} // namespace

} // namespace server
