#include "server/lordNames.h"

#include "engine/files/TypedText.h"
#include "server/chat.h"

#include <algorithm>

// The state "login" has them: account, isNew, isNamed: his lord's name is of his own choice, formerNames.
namespace server {

std::optional<std::string> lordName(const Value &typed)
{
	constexpr size_t longest = 24; // as many as the gate's field takes
	return typedText(typed, 1, longest);
}

static const Value &formerNames(const Player &player)
{
	return player.state("login")["formerNames"];
}

bool isNameFree(const World &world, const std::string &name, int64_t uid)
{
	return !NamesOfOthers(world, uid).has(name);
}

NamesOfOthers::NamesOfOthers(const World &world, int64_t uid)
{
	for (const Lord *lord : world.lords())
		if (lord->uid != uid)
			add(lord->nickname);
	for (const auto &player : world.people())
		if (player->uid() != uid) {
			add(accountName(*player));
			for (const Value &former : formerNames(*player).items())
				add(former.toText());
		}
}

void NamesOfOthers::add(const std::string &name)
{
	for (std::string &key : engine::nameKeys(name))
		keys_.insert(std::move(key));
}

bool NamesOfOthers::has(const std::string &name) const
{
	return std::ranges::any_of(engine::nameKeys(name), [this](const std::string &key) { return keys_.contains(key); });
}

std::string accountName(const Player &player)
{
	return player.state("login")["account"].toText();
}

static bool wasCalled(const Player &player, const std::string &name)
{
	for (const Value &former : formerNames(player).items())
		if (engine::isSameName(former.toText(), name))
			return true;
	return false;
}

bool isCalled(const Player &player, const std::string &name)
{
	return engine::isSameName(player.lord().nickname, name) || wasCalled(player, name);
}

bool isNewLord(const Player &player)
{
	return player.state("login")["isNew"].toBool();
}

bool isNamedLord(const Player &player)
{
	return player.state("login")["isNamed"].toBool();
}

void callLord(Player &player, const std::string &name)
{
	constexpr size_t mostFormer = 20;
	Value login = player.state("login");
	std::string before = std::exchange(player.lord().nickname, name);
	if (login["isNamed"] && !wasCalled(player, before)) {
		Value former = listIn(login, "formerNames");
		former.push(before);
		if (former.size() > mostFormer)
			former.remove(1);
	}
	login.set("isNamed", true);
}

} // namespace server
