#include "server/chat.h"

#include "battle/NRand.h"
#include "engine/files/Json.h"
#include "server/Feature.h"
#include "server/alliance.h"

#include <algorithm>

namespace server {

namespace {

constexpr size_t keptLines = 100, longestLine = 300, longestCard = 4000; // letters; bytes
constexpr int single = 1, group = 3;                                     // kinds of conversations, as clients name them

struct Line {
	int64_t id = 0, uid = 0, time = 0;
	std::string content;
	bool isCard = false;
	FIELDS(id, uid, time, content, isCard)
};
struct Channel {
	int64_t last = 0;
	std::vector<Line> lines; // the oldest first
	FIELDS(last, lines)
};

std::string languageChannel(const std::string &language)
{
	return "lang-" + language;
}

std::string pairChannel(int64_t one, int64_t other)
{
	return "pair-" + std::to_string(std::min(one, other)) + "-" + std::to_string(std::max(one, other));
}

Value stateOf(World &world, const std::string &channel)
{
	return world.state("chat " + channel);
}

// Which channel a client means; "": none that is open to him.
std::string channelOf(Player &player, const Value &asked)
{
	std::string target = asked["targetId"].toText();
	if (asked["conversationType"] == single) {
		int64_t uid = asked["targetId"].toWhole();
		return uid != player.uid() && player.world().lord(uid) ? pairChannel(uid, player.uid()) : "";
	}
	bool isOwnAlliance = player.lord().allianceID && target == allianceChannel(player.lord().allianceID);
	return isOwnAlliance || target == languageChannel(player.lord().language) ? target : "";
}

// A line as clients have it, for one of those who read it.
Value lineFor(World &world, const std::string &channel, const Line &line, int64_t reader, int64_t other)
{
	Value record = engine::toRecord(line);
	bool isPair = channel.starts_with("pair-");
	record.set("conversationType", isPair ? single : group);
	record.set("targetId", isPair ? std::to_string(other) : channel);
	record.set("isOwn", line.uid == reader);
	if (const Lord *lord = line.uid ? world.lord(line.uid) : nullptr) {
		record.set("name", lord->nickname);
		Value dress = engine::toRecord(static_cast<const Dress &>(*lord));
		for (auto [field, value] : dress.entries())
			record.set(field, value);
	}
	return record;
}

// Who reads it now, with the other one's uid in a conversation of two.
std::vector<std::pair<Player *, int64_t>> readersOf(World &world, const std::string &channel)
{
	std::vector<std::pair<Player *, int64_t>> readers;
	for (auto &person : world.people()) {
		if (!person->isOnline())
			continue;
		const Lord &lord = person->lord();
		if (lord.allianceID && channel == allianceChannel(lord.allianceID))
			readers.emplace_back(person.get(), 0);
		else if (channel == languageChannel(lord.language))
			readers.emplace_back(person.get(), 0);
		else if (channel.starts_with("pair-"))
			for (const Value &other : person->state("chat")["pairs"].items())
				if (channel == pairChannel(lord.uid, other.toWhole()))
					readers.emplace_back(person.get(), other.toWhole());
	}
	return readers;
}

int64_t unread(World &world, Player &player, const std::string &channel)
{
	int64_t read = player.state("chat")["read"][channel].toWhole(), count = 0;
	for (const Value &line : stateOf(world, channel)["lines"].items())
		count += line["id"].toWhole() > read && line["uid"] != player.uid();
	return count;
}

void setRead(Player &player, const std::string &channel)
{
	Value state = player.state("chat");
	if (!state["read"])
		state.set("read", Value::table());
	Value(state["read"]).set(channel, stateOf(player.world(), channel)["last"].toWhole());
}

void addPair(Player &player, int64_t other) // they have a conversation from now on
{
	Value state = player.state("chat");
	Value pairs = state["pairs"] ? state["pairs"] : Value::list();
	for (const Value &one : pairs.items())
		if (one == other)
			return;
	pairs.push(other);
	state.set("pairs", pairs);
}

// Which generated lord answers a line: the one it is for, or at times somebody of the alliance. 0: nobody.
int64_t whoAnswers(World &world, const std::string &channel, const Lord &writer, int64_t reader, int64_t last)
{
	auto isHere = [&](int64_t uid) {
		const Lord *lord = world.lord(uid);
		return lord && lord->isRobot && lord->awayUntil <= world.now();
	};
	if (reader)
		return isHere(reader) ? reader : 0;
	const Alliance *alliance = world.alliance(writer.allianceID);
	if (!alliance || channel != allianceChannel(alliance->aid) || last % 2)
		return 0;
	std::vector<int64_t> others;
	std::copy_if(alliance->members.begin(), alliance->members.end(), std::back_inserter(others), isHere);
	return others.empty() ? 0 : others[static_cast<size_t>(last / 2) % others.size()];
}

void maybeAnswer(World &world, const std::string &channel, const Lord &writer, int64_t reader)
{
	const Value &lines = world.table("chat_talk")["answers"];
	int64_t last = stateOf(world, channel)["last"].toWhole(), who = whoAnswers(world, channel, writer, reader, last);
	if (!who || lines.empty())
		return;
	std::string answer = lines.at(1 + static_cast<int>(last / 2 % static_cast<int64_t>(lines.size()))).toText();
	constexpr int64_t thinking = 6;
	world.later(thinking, [&world, channel, who, answer, reader] {
		if (const Lord *lord = world.lord(who); lord && (reader || channel == allianceChannel(lord->allianceID)))
			say(world, channel, who, answer);
	});
}

// --- requests

Answer chatConversations(Player &player, const Value &)
{
	World &world = player.world();
	Value all = Value::list();
	auto add = [&](int kind, const std::string &target, const std::string &channel, const char *bizType, const std::string &name,
				   int64_t other) {
		auto lines = engine::fromRecord<Channel>(stateOf(world, channel)).lines;
		Value record = Value::table({{"conversationType", kind},
									 {"targetId", target},
									 {"bizType", bizType},
									 {"name", name},
									 {"unread", unread(world, player, channel)}});
		if (!lines.empty())
			record.set("line", lineFor(world, channel, lines.back(), player.uid(), other));
		if (const Lord *lord = other ? world.lord(other) : nullptr) {
			record.set("headID", lord->headID);
			record.set("imageHeadID", lord->imageHeadID);
			record.set("headFrameID", lord->headFrameID);
		}
		all.push(record);
	};
	if (const Alliance *alliance = world.alliance(player.lord().allianceID))
		add(group, allianceChannel(alliance->aid), allianceChannel(alliance->aid), "alliance", alliance->allianceName, 0);
	std::string language = languageChannel(player.lord().language);
	add(group, language, language, "lang", player.lord().language, 0);
	for (const Value &other : player.state("chat")["pairs"].items())
		if (const Lord *lord = world.lord(other.toWhole()))
			add(single, std::to_string(lord->uid), pairChannel(lord->uid, player.uid()), "single", lord->nickname, lord->uid);
	return Value::table({{"conversations", all}, {"isMuted", player.state("chat")["mutedUntil"].toWhole() > player.now()}});
}

Answer chatHistory(Player &player, const Value &asked)
{
	std::string channel = channelOf(player, asked);
	if (channel.empty())
		return Answer::refused("WRONG_PARAMETER");
	auto lines = engine::fromRecord<Channel>(stateOf(player.world(), channel)).lines;
	auto count = std::min<size_t>(lines.size(), static_cast<size_t>(std::clamp(asked["count"].toInt(static_cast<int>(keptLines)),
																			   1, static_cast<int>(keptLines))));
	Value all = Value::list();
	for (auto line = lines.end() - static_cast<std::ptrdiff_t>(count); line != lines.end(); ++line)
		all.push(lineFor(player.world(), channel, *line, player.uid(), asked["targetId"].toWhole()));
	if (asked["isRead"].toBool())
		setRead(player, channel);
	if (asked["isRead"].toBool() && asked["conversationType"] == single)
		addPair(player, asked["targetId"].toWhole()); // it is in his list from now on
	return Value::table({{"lines", all}});
}

Answer send(Player &player, const Value &asked, const std::string &content, bool isCard)
{
	World &world = player.world();
	std::string channel = channelOf(player, asked);
	if (channel.empty())
		return Answer::refused("WRONG_PARAMETER");
	if (player.state("chat")["mutedUntil"].toWhole() > player.now())
		return Answer::refused("CHAT_MUTED");
	int64_t other = asked["conversationType"] == single ? asked["targetId"].toWhole() : 0;
	if (other) {
		addPair(player, other);
		if (Player *reader = world.player(other))
			addPair(*reader, player.uid());
	}
	say(world, channel, player.uid(), content, isCard);
	setRead(player, channel);
	if (!isCard)
		maybeAnswer(world, channel, player.lord(), other);
	return {};
}

Answer chatSend(Player &player, const Value &asked)
{
	auto text = typedText(asked["content"], 1, longestLine);
	return text ? send(player, asked, *text, false) : Answer::refused("WRONG_PARAMETER");
}

// A card that a feature of the client has made. Notices and invitations are the server's alone.
Answer chatShare(Player &player, const Value &asked)
{
	auto content = engine::Json::decode(asked["content"].toText());
	std::string kind = content ? content.value["bizType"].toText() : "";
	if (asked["content"].text().size() > longestCard || (kind != "201" && kind != "202") || content.value["opType"] ||
		content.value["imType"])
		return Answer::refused("WRONG_PARAMETER");
	return send(player, asked, engine::Json::encode(content.value), true);
}

// Each generated lord says something to his alliance now and then.
void talk(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int often = 3500;
	const Value &lines = world.table("chat_talk")["lines"];
	const Alliance *alliance = world.alliance(lord.allianceID);
	if (alliance && !peopleOf(world, *alliance).empty() && !lines.empty() && random.chance(often))
		say(world, allianceChannel(alliance->aid), lord.uid,
			lines.at(random.RandomInt(1, static_cast<int>(lines.size()))).toText());
}

const Register chat{{.name = "chat",
					 .requests = {{"chatConversations", chatConversations},
								  {"chatHistory", chatHistory},
								  {"chatSend", chatSend},
								  {"chatShare", chatShare}},
					 .dissolved = [](World &world, int64_t aid) { world.forget("chat " + allianceChannel(aid)); },
					 .lordActs = talk}};

} // namespace

std::string allianceChannel(int64_t aid)
{
	return "alliance-" + std::to_string(aid);
}

void say(World &world, const std::string &channel, int64_t uid, std::string content, bool isCard)
{
	auto kept = engine::fromRecord<Channel>(stateOf(world, channel));
	kept.lines.push_back({.id = ++kept.last, .uid = uid, .time = world.now(), .content = std::move(content), .isCard = isCard});
	if (kept.lines.size() > keptLines)
		kept.lines.erase(kept.lines.begin());
	engine::writeRecord(stateOf(world, channel), kept);
	std::map<std::tuple<int64_t, bool, int64_t>, Value> news; // most readers are told the same
	for (auto [reader, other] : readersOf(world, channel)) {
		int64_t waiting = unread(world, *reader, channel);
		Value &told = news[{other, reader->uid() == uid, waiting}];
		if (!told)
			told =
				Value::table({{"line", lineFor(world, channel, kept.lines.back(), reader->uid(), other)}, {"unread", waiting}});
		reader->push("chatNew", told);
	}
}

std::optional<std::string> typedText(const Value &typed, size_t least, size_t most)
{
	std::string text;
	size_t letters = 0, following = 0; // bytes of the letter that are still to come
	for (unsigned char byte : typed.toText()) {
		bool isFollowing = (byte & 0xc0) == 0x80;
		if (isFollowing != (following > 0))
			return {};
		if (isFollowing)
			following--;
		else if (letters++; byte >= 0xc2 && byte < 0xf5)
			following = byte >= 0xf0 ? 3 : byte >= 0xe0 ? 2 : 1;
		else if (byte >= 0x80)
			return {};
		text += byte < ' ' || byte == 0x7f ? ' ' : static_cast<char>(byte);
	}
	bool isBlank = text.find_first_not_of(' ') == std::string::npos;
	if (following || letters < least || letters > most || (least && isBlank))
		return {};
	return text;
}

} // namespace server
