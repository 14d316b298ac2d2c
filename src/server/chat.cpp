/*
 * Keeps conversations as numbered lines in the world's entries, one set for each channel, and
 * hands every new line to the readers who are online. A request to write passes channelOf, the
 * mute and mayWrite, then say or sayTo stores and pushes the line, and maybeAnswer may have a
 * generated lord reply a little later. A player's own part is his "chat" state: the partners in
 * "pairs", the last number seen of each channel in "read", and the counter of the current minute.
 * A conversation of two has to be in "pairs" before say runs, since readersOf finds its readers
 * there. Generated lords also speak unasked, through beginTalk and talk.
 */
#include "server/chat.h"

#include "battle/NRand.h"
#include "engine/files/Json.h"
#include "engine/files/TypedText.h"
#include "server/Feature.h"
#include "server/alliance.h"

#include <algorithm>

namespace server {

namespace {

constexpr size_t mostPairs = 50;                                         // conversations of two that somebody has
constexpr int mostInAMinute = 30, worthOfCard = 3;                       // lines of one player
constexpr size_t keptLines = 100, longestLine = 300, longestCard = 4000; // letters; bytes
constexpr int single = 1, group = 3;                                     // kinds of conversations, as clients name them
constexpr int64_t regulars = 50; // generated lords who meet where a language is spoken; they have the first numbers

// The stored form of a line. Other functions read it back by the text keys "uid", "time",
// "content" and "isCard", so a renamed field has to be renamed there too.
struct Line {
	int64_t uid = 0, time = 0;
	std::string content;
	bool isCard = false;
	FIELDS(uid, time, content, isCard)
};

std::string languageChannel(const std::string &language)
{
	return "lang-" + language;
}

bool isLanguageChannel(const std::string &channel)
{
	return channel.starts_with(languageChannel(""));
}

// The smaller uid comes first, so both sides reach the same lines: 12 with 7 and 7 with 12 both
// give "pair-7-12".
std::string pairChannel(int64_t one, int64_t other)
{
	return "pair-" + std::to_string(std::min(one, other)) + "-" + std::to_string(std::max(one, other));
}

std::string linesOf(const std::string &channel) // where they are kept
{
	return "chat " + channel;
}

// 0 stands for a channel without lines, which works because numbers start at 1. beginTalk and
// setRead count on that.
int64_t lastLine(const World &world, const std::string &channel) // its number
{
	const auto &lines = world.entries(linesOf(channel));
	return lines.empty() ? 0 : lines.rbegin()->first;
}

// Which channel a client means; "": none that is open to him.
std::string channelOf(const Player &player, const Value &asked)
{
	// The wish of a client is only compared with names that are built here from his own lord,
	// never used unchecked. In a conversation of two the other one must exist and be somebody
	// else.
	std::string target = asked["targetId"].toText();
	if (asked["conversationType"] == single) {
		int64_t uid = asked["targetId"].toWhole();
		return uid != player.uid() && player.world().lord(uid) ? pairChannel(uid, player.uid()) : "";
	}
	bool isOwnAlliance = player.lord().allianceID && target == allianceChannel(player.lord().allianceID);
	return isOwnAlliance || target == languageChannel(player.lord().language) ? target : "";
}

// A line as clients have it, for one of those who read it.
Value lineFor(const World &world, const std::string &channel, int64_t id, int64_t reader, int64_t other)
{
	// A clone, because the fields set below depend on who reads, and they must not get into the
	// stored line. The number has to be one that is still kept.
	Value record = world.entries(linesOf(channel)).at(id).clone();
	int64_t uid = record["uid"].toWhole();
	record.set("id", id);
	bool isPair = channel.starts_with("pair-");
	record.set("conversationType", isPair ? single : group);
	record.set("targetId", isPair ? std::to_string(other) : channel);
	record.set("isOwn", uid == reader);
	// Lines of the server have uid 0 and go without name and dress, as do those of a lord who no
	// longer exists.
	if (const Lord *lord = uid ? world.lord(uid) : nullptr) {
		record.set("name", lord->nickname);
		record.set("isText", lord->isRobot && !record["isCard"].toBool());
		Value dress = engine::toRecord(static_cast<const Dress &>(*lord));
		for (auto [field, value] : dress.entries())
			record.set(field, value);
	}
	return record;
}

// Who reads it now, with the other one's uid in a conversation of two.
std::vector<std::pair<Player *, int64_t>> readersOf(const World &world, const std::string &channel)
{
	// Each online person is matched by alliance first, then language, then his list of pairs.
	// Somebody whose list lacks the other one is told nothing, even if his uid is in the channel's
	// name. The second value is 0 outside conversations of two.
	std::vector<std::pair<Player *, int64_t>> readers;
	for (auto &person : world.people()) {
		if (!person->isOnline())
			continue;
		const Player &reader = *person;
		const Lord &lord = reader.lord();
		if (lord.allianceID && channel == allianceChannel(lord.allianceID))
			readers.emplace_back(person.get(), 0);
		else if (channel == languageChannel(lord.language))
			readers.emplace_back(person.get(), 0);
		else if (channel.starts_with("pair-"))
			for (const Value &other : reader.state("chat")["pairs"].items())
				if (channel == pairChannel(lord.uid, other.toWhole()))
					readers.emplace_back(person.get(), other.toWhole());
	}
	return readers;
}

int64_t unread(const Player &player, const std::string &channel)
{
	const auto &lines = player.world().entries(linesOf(channel));
	auto first = lines.upper_bound(player.state("chat")["read"][channel].toWhole());
	return std::count_if(first, lines.end(), [&](auto &line) { return line.second["uid"] != player.uid(); });
}

void setRead(Player &player, const std::string &channel)
{
	// The table of seen numbers is made at the first use. Copies of a Value refer to the same
	// record, so setting through the temporary one below changes the player's state.
	Value state = player.state("chat");
	if (!state["read"])
		state.set("read", Value::table());
	Value(state["read"]).set(channel, lastLine(player.world(), channel));
}

std::vector<int64_t> pairsOf(const Player &player) // with whom he has a conversation
{
	return engine::fromRecord<std::vector<int64_t>>(player.state("chat")["pairs"]);
}

// It goes with the second one who forgets it.
void forgetPair(Player &player, int64_t other)
{
	World &world = player.world();
	std::string channel = pairChannel(player.uid(), other);
	// His own mark goes in any case, the lines only if the other one doesn't list him either. A
	// generated lord has no Player, so with him the lines go at once.
	Value(player.state("chat")["read"]).set(channel, {});
	if (Player *second = world.player(other); !second || !std::ranges::count(pairsOf(*second), player.uid()))
		world.forget(linesOf(channel));
}

// They have a conversation from now on. Where there are too many, the one in which nobody has spoken for longest goes.
void addPair(Player &player, int64_t other)
{
	std::vector<int64_t> pairs = pairsOf(player);
	if (std::ranges::count(pairs, other))
		return;
	if (pairs.size() >= mostPairs) {
		// A conversation without lines counts as time 0 and so goes before any in which somebody
		// spoke.
		auto oldest = std::ranges::min_element(pairs, {}, [&](int64_t one) {
			const auto &lines = player.world().entries(linesOf(pairChannel(player.uid(), one)));
			return lines.empty() ? 0 : lines.rbegin()->second["time"].toWhole();
		});
		// The uid is taken out before the erase, which makes the iterator invalid. Forgetting one
		// here leaves the conversation in the other player's list.
		int64_t gone = *oldest;
		pairs.erase(oldest);
		forgetPair(player, gone);
	}
	pairs.push_back(other);
	player.state("chat").set("pairs", engine::toRecord(pairs));
}

// False: faster than anybody can read.
bool mayWrite(Player &player, bool isCard)
{
	// The counter belongs to a minute of the clock and starts again with the next one. It is
	// stored before the answer, so refused tries count too: after 28 lines a card makes 31 and is
	// refused, and a line after it makes 32.
	Value state = player.state("chat");
	int64_t minute = player.now() / 60;
	int written = (state["minute"] == minute ? state["written"].toInt() : 0) + (isCard ? worthOfCard : 1);
	state.set("minute", minute);
	state.set("written", written);
	return written <= mostInAMinute;
}

// Which generated lord answers a line: the one it is for, or at times somebody of the alliance, or of those who meet where a
// language is spoken. 0: nobody.
int64_t whoAnswers(const World &world, const std::string &channel, const Lord &writer, int64_t reader, int64_t last)
{
	// Only generated lords who aren't away can answer; people never do it through here.
	auto isHere = [&](int64_t uid) {
		const Lord *lord = world.lord(uid);
		return lord && lord->isRobot && lord->awayUntil <= world.now();
	};
	// In a conversation of two there is no choice: the partner answers or nobody does.
	if (reader)
		return isHere(reader) ? reader : 0;
	if (isLanguageChannel(channel)) {
		const auto &lines = world.entries(linesOf(channel));
		// The line before the new one decides. If a person wrote it, nobody steps in; if it was a
		// generated lord, the server, or there is none, a regular may.
		auto before = lines.find(last - 1);
		const Lord *speaker = before == lines.end() ? nullptr : world.lord(before->second["uid"].toWhole());
		if (speaker && !speaker->isRobot) // people talk to each other, or he hasn't finished
			return 0;
		for (int64_t i = 0; i < regulars; i++)
			if (int64_t uid = 1 + (last * 7 + i) % regulars; isHere(uid))
				return uid;
		return 0;
	}
	std::vector<int64_t> others;
	const Alliance *alliance = world.alliance(writer.allianceID);
	// In an alliance only lines with even numbers get an answer.
	if (!alliance || channel != allianceChannel(alliance->aid) || last % 2)
		return 0;
	std::copy_if(alliance->members.begin(), alliance->members.end(), std::back_inserter(others), isHere);
	return others.empty() ? 0 : others[static_cast<size_t>(last / 2) % others.size()];
}

// One of those lines of "chat_talk" that were said there longest ago, if ever. "": there are none.
std::string freshLine(const World &world, const std::string &channel, const char *kind, battle::NRand &random)
{
	constexpr size_t choice = 3;
	std::map<std::string, int64_t, std::less<>> lastSaid; // under which number; 0: never
	for (const Value &line : world.table("chat_talk")[kind].items())
		lastSaid[line.toText()] = 0;
	if (lastSaid.empty())
		return "";
	// The entries run from old to new, so the highest number of a repeated line is what remains.
	// Lines that have dropped out of the kept ones count as never said.
	for (auto &[id, said] : world.entries(linesOf(channel)))
		if (auto line = lastSaid.find(said["content"].text()); line != lastSaid.end())
			line->second = id;
	std::vector<std::pair<int64_t, std::string>> lines;
	for (auto &[line, last] : lastSaid)
		lines.emplace_back(last, line);
	// Sorted by number, oldest first, and the third one sets the limit. Numbers 0, 0, 4, 9, 12
	// give the limit 4 and a choice of three; five lines never said all have 0, so all five are
	// open. Without counting the equal ones, the alphabet would decide among them.
	std::ranges::sort(lines);
	int64_t newest = lines[std::min(choice, lines.size()) - 1].first;
	auto count = std::ranges::count_if(lines, [&](auto &line) { return line.first <= newest; });
	return lines[static_cast<size_t>(random.RandomInt(1, static_cast<int>(count))) - 1].second;
}

bool isGreeting(const World &world, std::string said)
{
	// Only ASCII letters are made small or looked at for the end of a word, so bytes of other
	// scripts stay as they are. With "hi" as a greeting, "Hi there" and "HI!" match and "history"
	// doesn't.
	auto isLetter = [](char byte) { return (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z'); };
	for (char &byte : said)
		if (isLetter(byte))
			byte |= 0x20; // a small one
	for (const Value &greeting : world.table("chat_talk")["greetings"].items())
		if (std::string word = greeting.toText(); // whole, where words have ends
			said.starts_with(word) && !(said.size() > word.size() && isLetter(word.back()) && isLetter(said[word.size()])))
			return true;
	return false;
}

// The channel must already hold the line that is to be answered, as the last one. A greeting wins
// over a question, so "hello?" is answered as a greeting if "hello" is one.
void maybeAnswer(World &world, const std::string &channel, const Lord &writer, int64_t reader)
{
	int64_t last = lastLine(world, channel), who = whoAnswers(world, channel, writer, reader, last);
	if (!who)
		return;
	std::string heard = world.entries(linesOf(channel)).rbegin()->second["content"].toText();
	bool isQuestion = heard.ends_with("?") || heard.ends_with("？");
	const char *kind = isGreeting(world, heard) ? "toGreetings" : isQuestion ? "toQuestions" : "answers";
	constexpr int64_t thinking = 6;
	// The lambda keeps uids and looks the lord and the player up again, because either may be gone
	// by the time it runs. The kind may stay a pointer, since it is a string literal.
	world.later(thinking, [&world, channel, who, kind, reader, last, asked = writer.uid] {
		const Lord *lord = world.lord(who);
		const Player *person = world.player(asked);
		const auto &said = world.entries(linesOf(channel));
		// Between two, his line must still be the last. If he writes twice within the wait, the
		// first answer makes the other's line the last one and the second answer is dropped. In a
		// group it only matters that the lord still belongs there.
		bool isOpen =
			reader ? person && std::ranges::count(pairsOf(*person), who) && !said.empty() && said.rbegin()->second["uid"] == asked
				   : lord && (isLanguageChannel(channel) || channel == allianceChannel(lord->allianceID));
		// Seeded from the line's number and the lord, so the same line would get the same choice
		// again.
		battle::NRand random(static_cast<uint64_t>(last * 7919 + who));
		std::string answer = freshLine(world, channel, kind, random);
		// By say and not sayTo, which would put a forgotten conversation back in his list.
		if (isOpen && !answer.empty()) // he may have forgotten the conversation since, or have had his answer
			say(world, channel, who, answer);
	});
}

// --- requests

Answer chatConversations(Player &player, const Value &)
{
	const Player &reader = player;
	const World &world = reader.world();
	Value all = Value::list();
	auto add = [&](int kind, const std::string &target, const std::string &channel, const char *bizType, const std::string &name,
				   int64_t other) {
		Value record = Value::table({{"conversationType", kind},
									 {"targetId", target},
									 {"bizType", bizType},
									 {"name", name},
									 {"unread", unread(reader, channel)}});
		// A channel without lines has no "line" in its record, because lineFor needs one that
		// exists.
		if (int64_t last = lastLine(world, channel))
			record.set("line", lineFor(world, channel, last, reader.uid(), other));
		if (const Lord *lord = other ? world.lord(other) : nullptr) {
			record.set("headID", lord->headID);
			record.set("imageHeadID", lord->imageHeadID);
			record.set("headFrameID", lord->headFrameID);
		}
		all.push(record);
	};
	if (const Alliance *alliance = world.alliance(reader.lord().allianceID))
		add(group, allianceChannel(alliance->aid), allianceChannel(alliance->aid), "alliance", alliance->allianceName, 0);
	std::string language = languageChannel(reader.lord().language);
	add(group, language, language, "lang", reader.lord().language, 0);
	// Partners whose lord no longer exists are passed over but stay in his list.
	for (const Value &other : reader.state("chat")["pairs"].items())
		if (const Lord *lord = world.lord(other.toWhole()))
			add(single, std::to_string(lord->uid), pairChannel(lord->uid, reader.uid()), "single", lord->nickname, lord->uid);
	return Value::table({{"conversations", all}, {"isMuted", reader.state("chat")["mutedUntil"].toWhole() > reader.now()}});
}

Answer chatHistory(Player &player, const Value &asked)
{
	std::string channel = channelOf(player, asked);
	if (channel.empty()) // he has left the alliance, or was removed
		return Value::table({{"lines", Value::list()}});
	const auto &lines = player.world().entries(linesOf(channel));
	// How many old lines to leave out: 100 kept and 20 wanted skip 80, while 200 wanted gives
	// -100, taken as 0 below. A count under 1 is raised to 1, so the iterator can't pass the end.
	auto skipped = static_cast<int64_t>(lines.size()) - std::max<int64_t>(1, asked["count"].toWhole(keptLines));
	Value all = Value::list();
	for (auto line = std::next(lines.begin(), std::max<int64_t>(0, skipped)); line != lines.end(); ++line)
		all.push(lineFor(player.world(), channel, line->first, player.uid(), asked["targetId"].toWhole()));
	if (asked["isRead"].toBool())
		setRead(player, channel);
	if (asked["isRead"].toBool() && asked["conversationType"] == single)
		addPair(player, asked["targetId"].toWhole()); // it is in his list from now on
	return Value::table({{"lines", all}});
}

// The order of the checks matters: a wrong channel or a mute costs nothing from the minute's
// allowance, since mayWrite counts as it checks.
Answer send(Player &player, const Value &asked, const std::string &content, bool isCard)
{
	World &world = player.world();
	std::string channel = channelOf(player, asked);
	if (channel.empty())
		return Answer::refused("WRONG_PARAMETER");
	if (player.state("chat")["mutedUntil"].toWhole() > player.now())
		return Answer::refused("CHAT_MUTED");
	if (!mayWrite(player, isCard))
		return Answer::refused("CHAT_TOO_FAST");
	int64_t other = asked["conversationType"] == single ? asked["targetId"].toWhole() : 0;
	if (other)
		sayTo(world, player.uid(), other, content, isCard);
	else
		say(world, channel, player.uid(), content, isCard);
	// Whoever writes is taken to have seen everything up to his own line.
	setRead(player, channel);
	// After the line is stored, since maybeAnswer takes the channel's last line for the one that
	// was heard. Cards get no answer.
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
	// The limit is in bytes here, not letters. When decoding failed, the kind is empty and the
	// condition is true before the decoded value is touched.
	if (asked["content"].text().size() > longestCard || (kind != "201" && kind != "202") || content.value["opType"] ||
		content.value["imType"])
		return Answer::refused("WRONG_PARAMETER");
	for (const char *part : {"bizInfo", "clickArgs"}) // nobody speaks in somebody else's name
		if (Value told = content.value[part]; told.has("player_name"))
			told.set("player_name", player.lord().nickname);
	// What is kept is the record encoded anew, with the name replaced, and not the text that came
	// in.
	return send(player, asked, engine::Json::encode(content.value), true);
}

// Where nobody has spoken his language yet, three lords begin to, so that he finds a talk there.
void beginTalk(Player &player)
{
	World &world = player.world();
	// They speak after 1, 4 and 9 minutes, each only if the last number is that of the lord before
	// him. A line of anybody else in between ends the opening, and a second newcomer with the same
	// language doesn't start it twice.
	for (int64_t i = 1; i <= 3; i++)
		world.later(i * i * 60, [&world, i, uid = player.uid()] {
			const Player *listener = world.player(uid);
			const Value &lines = world.table("chat_talk")["everywhere"];
			if (!listener || i > static_cast<int64_t>(lines.size()))
				return;
			std::string channel = languageChannel(listener->lord().language); // the client tells it after the login
			if (lastLine(world, channel) == i - 1)
				say(world, channel, i, lines.at(static_cast<int>(i)).toText());
		});
}

void load(Player &player)
{
	World &world = player.world();
	beginTalk(player);
	for (int64_t other : pairsOf(player)) { // the server may have ended before a lord had answered him
		std::string channel = pairChannel(player.uid(), other);
		const auto &lines = world.entries(linesOf(channel));
		// An answered conversation ends with the other one's line, so one that ends with his own
		// typed line is still waiting.
		if (!lines.empty() && lines.rbegin()->second["uid"] == player.uid() && !lines.rbegin()->second["isCard"].toBool())
			maybeAnswer(world, channel, player.lord(), other);
	}
}

// Each generated lord says something now and then: to his alliance if there are people in it, else the regulars where somebody's
// language is spoken.
void talk(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int often = 3500;
	const Alliance *alliance = world.alliance(lord.allianceID);
	bool isAmongPeople = alliance && !peopleOf(world, *alliance).empty();
	// The check for people also protects the draw below, whose upper bound would be -1 in an empty
	// world.
	if (!isAmongPeople && (lord.uid > regulars || world.people().empty()))
		return;
	if (!random.chance(often))
		return;
	// Drawing a person rather than a language lets each language come up as often as it has
	// speakers.
	auto listener = static_cast<size_t>(random.RandomInt(0, static_cast<int>(world.people().size()) - 1));
	std::string channel =
		isAmongPeople ? allianceChannel(alliance->aid) : languageChannel(world.people()[listener]->lord().language);
	if (std::string line = freshLine(world, channel, isAmongPeople ? "lines" : "everywhere", random); !line.empty())
		say(world, channel, lord.uid, line);
}

// Hands the functions above to the server. When an alliance is dissolved its lines go too, so
// nothing is left under its number.
const Register chat{{.name = "chat",
					 .requests = {{"chatConversations", chatConversations},
								  {"chatHistory", chatHistory},
								  {"chatSend", chatSend},
								  {"chatShare", chatShare}},
					 .load = load,
					 .dissolved = [](World &world, int64_t aid) { world.forget(linesOf(allianceChannel(aid))); },
					 .lordActs = talk}};

} // namespace

std::string allianceChannel(int64_t aid)
{
	return "alliance-" + std::to_string(aid);
}

std::string privateLines(int64_t uid, int64_t other)
{
	return linesOf(pairChannel(uid, other));
}

// Doesn't check whether the sender may write there; send does that for players. The line is stored
// first, so that the unread counts and the pushed record already include it.
void say(World &world, const std::string &channel, int64_t uid, std::string content, bool isCard)
{
	if (const Lord *lord = std::as_const(world).lord(uid); lord && lord->isRobot && lord->awayUntil <= world.now())
		world.lord(uid)->loginTime = world.now(); // who speaks is here
	Line line{.uid = uid, .time = world.now(), .content = std::move(content), .isCard = isCard};
	int64_t id = world.add(linesOf(channel), engine::toRecord(line), keptLines);
	// The key holds all that differs between readers: the other's uid, whether the line is his
	// own, and the unread count. If 40 members are online and had read everything, two records do:
	// one for the writer with 0 unread, one for the other 39 with 1.
	std::map<std::tuple<int64_t, bool, int64_t>, Value> news; // most readers are told the same
	for (auto [reader, other] : readersOf(world, channel)) {
		int64_t waiting = unread(*reader, channel);
		Value &told = news[{other, reader->uid() == uid, waiting}];
		if (!told)
			told = Value::table({{"line", lineFor(world, channel, id, reader->uid(), other)}, {"unread", waiting}});
		reader->push("chatNew", told);
	}
}

void sayTo(World &world, int64_t uid, int64_t other, std::string content, bool isCard)
{
	// Both lists get the pair before say looks for readers, or a first line would reach nobody. A
	// side without a Player, as a generated lord, is skipped.
	for (auto [one, second] : {std::pair(uid, other), std::pair(other, uid)})
		if (Player *player = world.player(one))
			addPair(*player, second);
	say(world, pairChannel(uid, other), uid, std::move(content), isCard);
}

std::optional<std::string> typedText(const Value &typed, size_t least, size_t most)
{
	// Goes through the text as UTF-8 and gives up at the first byte out of place. For "é", c3
	// announces one more byte and a9 is that byte; c3 before a plain "a" ends it.
	std::string text;
	size_t following = 0; // bytes of the letter that are still to come
	for (unsigned char byte : typed.toText()) {
		bool isFollowing = (byte & 0xc0) == 0x80;
		if (isFollowing != (following > 0))
			return {};
		if (isFollowing)
			following--;
		else if (byte >= 0xc2 && byte < 0xf5)
			following = byte >= 0xf0 ? 3 : byte >= 0xe0 ? 2 : 1;
		else if (byte >= 0x80)
			return {};
		// Line breaks, tabs and other control characters become blanks rather than vanish, so the
		// words around them stay apart.
		text += byte < ' ' || byte == 0x7f ? ' ' : static_cast<char>(byte);
	}
	// The text ended in the middle of a letter.
	if (following)
		return {};
	// Trimmed before counting, so text of blanks alone has 0 letters and fails a minimum of 1.
	// Bytes that continue a letter aren't counted: "é!" is three bytes and two letters.
	text = engine::withoutBlanks(text);
	auto letters = static_cast<size_t>(std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; }));
	if (letters < least || letters > most)
		return {};
	return text;
}

} // namespace server
