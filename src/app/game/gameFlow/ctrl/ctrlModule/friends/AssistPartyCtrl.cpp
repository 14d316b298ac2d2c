/*
 * Looks after requests for help with teams: the player's own, and the teams others suggest for
 * them. The server's pushes replace the list of requests, while the suggestions for a request are
 * fetched one by one and kept under its assistID. Asking and suggesting go to the server first,
 * and only its answer sends the card into the chat. The red dot compares the replies of all
 * requests with the number stored on the device when the player last looked.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/friends/AssistPartyCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/read/guardRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"

#include <algorithm>
#include <numeric>
#include <tuple>

namespace game {

const Controller<AssistPartyCtrl> assistPartyCtrlEntry{"AssistPartyCtrl", Stage::EARLY};

std::optional<AssistPartyCtrl::Suggestions> AssistPartyCtrl::getheroTeamListByAssistID(const std::string &assistID) const
{
	// No entry means that nobody has asked the server yet; an entry with an empty list means that
	// there are no suggestions.
	auto known = data_.suggestions.find(assistID);
	return known == data_.suggestions.end() ? std::nullopt : std::optional(known->second);
}

// What the player has seen is kept on the device: how many teams there were then.
static constexpr const char *seen = "Game:TeamAssist:seen-integer";

int AssistPartyCtrl::countReplies() const
{
	return std::accumulate(data_.list.begin(), data_.list.end(), 0,
						   [](int sum, const Request &one) { return sum + one.replyNum; });
}

int AssistPartyCtrl::getNewNum() const
{
	// With 3 and 4 replies and 5 seen, 2 are new. When a request goes, its replies go too and the
	// sum may fall below what was seen, which counts as 0.
	return data_.list.empty() ? 0 : std::max(0, countReplies() - ZadaDConfigGet(seen, {.byUID = true}).toInt());
}

void AssistPartyCtrl::setAllSeen() const
{
	// Stores and tells only when the number differs, so calling it again without new replies sends
	// no further message.
	if (int count = countReplies(); ZadaDConfigGet(seen, {.byUID = true}).toInt() != count) {
		ZadaDConfigSet(seen, count, {.byUID = true});
		send("MESSAGE_TEAMASSIST_TEAMINFO"); // the red dot goes
	}
}

std::vector<GuardTroopPtr> AssistPartyCtrl::getGuardCampList(int camp)
{
	// Both numbers are negated so that the ascending sort puts the highest first: rarity 5 becomes
	// -5 and comes before -3. Among equal rarities the higher index leads.
	std::vector<std::tuple<int, int, GuardTroopPtr>> sorted; // the rarest first
	for (const Value &row : gConfig->getServerTable("guard_base").items()) {
		int index = row["index"].toInt();
		// These are made up from the table, not troops the player owns, so the index serves as the
		// unique ID too.
		GuardTroop troop{.uniqueID = index, .troopsID = index, .level = GuardRead::getGuardMaxLevel(index)};
		if (row["camp"] == camp)
			sorted.emplace_back(-row["attributeRare"].toInt(), -index, std::make_shared<const GuardTroop>(troop));
	}
	std::sort(sorted.begin(), sorted.end());
	std::vector<GuardTroopPtr> troops;
	for (auto &[rare, index, troop] : sorted)
		troops.push_back(troop);
	return troops;
}

void AssistPartyCtrl::onMessageRegister()
{
	push("teamAssistSync", [this](const Value &content) {
		data_.list = fromRecord<std::vector<Request>>(content["list"]);
		// The stored number must come down with the sum. Had it stayed at 7 while the sum fell to
		// 3, the next 4 replies would never show as new.
		if (ZadaDConfigGet(seen, {.byUID = true}).toInt() > countReplies()) // old requests have gone
			setAllSeen();
		send("MESSAGE_TEAMASSIST_LIST_SYNC");
	});
	push("teamAssistUpdate", [this](const Value &content) {
		data_.list = fromRecord<std::vector<Request>>(content["list"]);
		send("MESSAGE_TEAMASSIST_LIST_UPDATE_SYNC");
	});
}

void AssistPartyCtrl::requestAddTeamAssist(const Value &asked)
{
	Value sent = Value::table();
	// Only these fields describe the request to the server; names and conversation matter to the
	// card alone.
	for (const char *field : {"teamType", "star", "faction", "desc"})
		sent.set(field, asked[field]);
	// Only in a conversation of two is the target a player; elsewhere nobody in particular is
	// asked.
	if (asked["conversationType"] == ZVKPexSDKEnum::IMChatUIType::Single)
		sent.set("askedUid", asked["targetId"].toWhole());
	request("teamAssistAdd", sent, [this, asked](const Value &content) {
		auto made = fromRecord<Request>(content["request"]);
		// The request may already be in the list through a push that came before this answer; it
		// mustn't stand there twice.
		if (std::ranges::none_of(data_.list, [&](const Request &one) { return one.assistID == made.assistID; }))
			data_.list.push_back(made);
		// The additions go into a copy, so the record that was handed in stays as it was. The text
		// shown is the one the server returns, not the one that was typed.
		Value card = asked.clone();
		card.set("assistID", content["request"]["assistID"]);
		card.set("teamassist_type", asked["teamType"]);
		card.set("display_content", content["request"]["desc"]);
		gGameSDK->chat.sendTeamHelperMessage(asked["targetId"].toText(), asked["conversationType"].toInt(), card);
		send("MESSAGE_TEAMASSIST_TEAM_ADD");
	});
}

void AssistPartyCtrl::requestAddTeamAssistInfo(const Value &suggestion)
{
	// The server gets a single entry of heroTeam, while the card below carries all of it.
	Value sent = Value::table({{"assistID", suggestion["assistID"]}, {"heroTeam", suggestion["heroTeam"].at(1)}});
	request("teamAssistInfoAdd", sent, [suggestion](const Value &) {
		Value card = Value::table({{"heroTeam", suggestion["heroTeam"]},
								   {"teamType", suggestion["teamType"]},
								   {"teamassist_type", suggestion["teamType"]},
								   {"player_name", suggestion["player_name"]},
								   {"target_name", suggestion["target_name"]},
								   {"display_content", suggestion["desc"]}});
		// The conversation is named from the asker's side. If player 5 asked player 7, targetId is
		// 7; when 7 replies, the card must go to 5, the playerID, or he would write to himself. In
		// other conversations targetId holds for both sides.
		bool isForMe = suggestion["targetId"] == ctrl<PlayerBaseCtr>().getPlayerID(); // asked in a conversation of two
		gGameSDK->chat.sendTeamResultMessage(suggestion[isForMe ? "playerID" : "targetId"].toText(),
											 suggestion["conversationType"].toInt(), card);
		send("MESSAGE_TEAMASSIST_INFO_ADD");
	});
}

void AssistPartyCtrl::requestGetCanEditNum(const std::string &assistID)
{
	request("teamAssistEditNum", Value::table({{"assistID", assistID}}),
			[](const Value &content) { send("MESSAGE_TEAMASSIST_EDITNUM", {{"editNum", content["editNum"]}}); });
}

void AssistPartyCtrl::requestGetAssistIDTeamInfo(const std::string &assistID)
{
	request("teamAssistTeamInfo", Value::table({{"assistID", assistID}}), [this, assistID](const Value &content) {
		// Replaces what was known for this request; an empty answer is stored too, so it counts as
		// asked.
		data_.suggestions[assistID] = fromRecord<Suggestions>(content["list"]);
		send("MESSAGE_TEAMASSIST_TEAMINFO");
	});
}

void AssistPartyCtrl::requestUsed(const std::string &assistID, int64_t helpUID)
{
	// Only the server is told; the suggestions kept here stay as they are.
	request("teamAssistUsed", Value::table({{"assistID", assistID}, {"helpUID", helpUID}}));
}

} // namespace game
