#include "battle/NRand.h"
#include "engine/files/TypedText.h"
#include "server/Feature.h"
#include "server/FriendEnum.h"
#include "server/alliance.h"
#include "server/chat.h"
#include "server/rank.h"

#include <algorithm>

// Friends: who asks whom, and the gifts that they give each other once a day. People keep their friends in their accounts;
// generated lords keep nothing and are friends with whoever has them in his book.
namespace server {

namespace {

enum Handle { AGREE = 1, IGNORE, AGREEALL, IGNOREALL }; // what to do with applications
enum Find { ID = 1, NAME };

const Value &rule(World &world, const char *name)
{
	return world.table("friend_variable")[1][name];
}

struct Friend {
	int64_t uid = 0;
	int64_t gaveDay = 0, gotDay = 0; // when the player gave him something last, and took something of his
	bool waits = false;              // a gift of his lies there
	FIELDS(uid, gaveDay, gotDay, waits)
};

// A player's book, opened for one answer. keep() writes it back.
struct Book {
	std::vector<Friend> friends;
	std::vector<int64_t> applies, applied; // who has asked him, and whom he has asked
	int64_t day = 0;                       // of the next two
	int giveTimes = 0, receiveTimes = 0, reports = 0;
	std::vector<Friend> parted; // today, after a gift: who makes friends again gives no second one
	FIELDS(friends, applies, applied, day, giveTimes, receiveTimes, reports, parted)

	explicit Book(Player &of) : player(&of)
	{
		engine::readRecord(std::as_const(of).state("friends"), *this);
		if (int64_t today = of.world().today(); std::exchange(day, today) != today)
			giveTimes = receiveTimes = reports = 0, parted.clear();
	}
	void keep() const { engine::writeRecord(player->state("friends"), *this); }

	Friend *find(int64_t uid)
	{
		auto found = std::find_if(friends.begin(), friends.end(), [&](const Friend &one) { return one.uid == uid; });
		return found == friends.end() ? nullptr : &*found;
	}
	bool isAskedBy(int64_t uid) const { return std::find(applies.begin(), applies.end(), uid) != applies.end(); }
	bool hasAsked(int64_t uid) const { return std::find(applied.begin(), applied.end(), uid) != applied.end(); }
	bool isFull() const { return static_cast<int64_t>(friends.size()) >= rule(player->world(), "friendNumLimit").toWhole(); }

	Player *player;
};

Value recordOf(const World &world, int64_t uid, const Friend *own = nullptr)
{
	const Lord *lord = world.lord(uid);
	if (!lord)
		return {};
	Value record = engine::toRecord(static_cast<const Dress &>(*lord));
	int64_t seen = lastSeen(world, uid);
	record.set("uid", uid);
	record.set("nickname", lord->nickname);
	record.set("playerLev", lord->playerLev);
	record.set("combat", powerOf(world, *lord));
	record.set("isOnline", seen >= world.now());
	record.set("endOnlineTime", seen);
	if (own) {
		record.set("isGive", own->gaveDay == world.today());
		record.set("isGet", own->waits                     ? FriendGetTypeEnum::HAVE_GET
							: own->gotDay == world.today() ? FriendGetTypeEnum::ALREADT_GET
														   : FriendGetTypeEnum::NONE);
	}
	return record;
}

template <class T> Value recordsOf(World &world, const std::vector<T> &all)
{
	Value list = Value::list();
	for (const T &one : all) {
		Value record;
		if constexpr (std::is_same_v<T, Friend>)
			record = recordOf(world, one.uid, &one);
		else
			record = recordOf(world, one);
		if (record)
			list.push(record);
	}
	return list;
}

Value bookOf(const Book &book)
{
	return Value::table({{"friends", recordsOf(book.player->world(), book.friends)},
						 {"giveTimes", book.giveTimes},
						 {"receiveTimes", book.receiveTimes},
						 {"applied", engine::toRecord(book.applied)},
						 {"applyNum", book.applies.size()}});
}

void tell(Player &player, const char *what, Value content)
{
	player.push("friendUpdate", Value::table({{what, std::move(content)}, {"applyNum", Book(player).applies.size()}}));
}

// --- coming and going

void enter(Player &player, int64_t uid)
{
	Book book(player);
	std::erase(book.applies, uid);
	std::erase(book.applied, uid);
	if (book.find(uid))
		return book.keep();
	auto before = std::ranges::find(book.parted, uid, &Friend::uid);
	book.friends.push_back(before == book.parted.end() ? Friend{.uid = uid} : *before);
	std::erase_if(book.parted, [&](const Friend &one) { return one.uid == uid; });
	book.keep();
	tell(player, "friend", recordOf(player.world(), uid, &book.friends.back()));
	if (!player.hasDone(DeedEnum::FRIEND_MADE, uid)) // whoever comes back isn't one more
		player.happened({.what = DeedEnum::FRIEND_MADE, .which = uid});
}

void makeFriends(World &world, int64_t one, int64_t other)
{
	if (Player *player = world.player(one))
		enter(*player, other);
	if (Player *player = world.player(other))
		enter(*player, one);
}

bool hasRoom(World &world, int64_t uid)
{
	Player *player = world.player(uid);
	return !player || !Book(*player).isFull();
}

// Somebody asks a player. False: too many have.
bool ask(Player &player, int64_t uid)
{
	Book book(player);
	if (book.isAskedBy(uid))
		return true;
	if (static_cast<int64_t>(book.applies.size()) >= rule(player.world(), "applyLimit").toWhole())
		return false;
	book.applies.push_back(uid);
	book.keep();
	tell(player, "applyInfo", recordOf(player.world(), uid));
	return true;
}

// A generated lord makes up his mind about who has asked him, also on a journey.
void decide(World &world, int64_t lordUid, int64_t uid)
{
	const Lord *lord = world.lord(lordUid);
	Player *player = world.player(uid);
	if (!lord || !player)
		return;
	Book book(*player);
	if (book.hasAsked(lordUid) && !book.isFull())
		makeFriends(world, uid, lordUid);
}

void decideSoon(World &world, int64_t lordUid, int64_t uid)
{
	constexpr int64_t thinking = 15;
	if (world.lord(lordUid) && world.lord(lordUid)->isRobot)
		world.later(thinking, [&world, lordUid, uid] { decide(world, lordUid, uid); });
}

Answer friendApply(Player &player, const Value &asked)
{
	World &world = player.world();
	int64_t uid = asked["uid"].toWhole();
	Book book(player);
	if (uid == player.uid())
		return Answer::refused("FRIEND_SELF");
	if (!world.lord(uid))
		return Answer::refused("FRIEND_UNKNOWN");
	if (book.find(uid))
		return Answer::refused("FRIEND_ALREADY");
	if (book.isFull())
		return Answer::refused("FRIEND_FULL");
	if (!hasRoom(world, uid))
		return Answer::refused("FRIEND_OTHER_FULL");
	if (book.isAskedBy(uid)) { // both want it
		makeFriends(world, player.uid(), uid);
		return {};
	}
	if (book.hasAsked(uid))
		return {}; // a second tap
	if (Player *other = world.player(uid); other && !ask(*other, player.uid()))
		return Answer::refused("FRIEND_OTHER_BUSY");
	book.applied.push_back(uid);
	book.keep();
	decideSoon(world, uid, player.uid());
	return {};
}

Answer friendApplyList(Player &player, const Value &)
{
	return Value::table({{"applyList", recordsOf(player.world(), Book(player).applies)}});
}

// Both give what is wrong, or "".
std::string agree(Player &player, int64_t uid)
{
	if (Book(player).isFull())
		return "FRIEND_FULL";
	if (!hasRoom(player.world(), uid))
		return "FRIEND_OTHER_FULL";
	makeFriends(player.world(), player.uid(), uid);
	return "";
}
std::string ignore(Player &player, int64_t uid)
{
	Book book(player);
	std::erase(book.applies, uid);
	book.keep();
	if (Player *other = player.world().player(uid)) { // he may ask again
		Book his(*other);
		std::erase(his.applied, player.uid());
		his.keep();
		tell(*other, "refusedUid", player.uid());
	}
	return "";
}

// One application, or all; of all, those for which there is room.
Answer friendApplyHandle(Player &player, const Value &asked)
{
	int what = asked["handlerType"].toInt();
	int64_t one = asked["uid"].toWhole();
	bool isOne = what == AGREE || what == IGNORE;
	if (what < AGREE || what > IGNOREALL)
		return Answer::refused("WRONG_PARAMETER");
	if (isOne && !Book(player).isAskedBy(one))
		return Answer::refused("FRIEND_APPLY_GONE");
	std::vector<int64_t> done;
	std::string problem;
	for (int64_t uid : isOne ? std::vector{one} : Book(player).applies) {
		std::string refused = what == AGREE || what == AGREEALL ? agree(player, uid) : ignore(player, uid);
		if (refused.empty())
			done.push_back(uid);
		else
			problem = refused;
	}
	if (done.empty() && !problem.empty())
		return Answer::refused(problem);
	return Value::table({{"uids", engine::toRecord(done)}, {"applyNum", Book(player).applies.size()}});
}

Answer friendDel(Player &player, const Value &asked) // nothing changes when he is none any more
{
	int64_t uid = asked["uid"].toWhole();
	auto part = [](Player &from, int64_t who) {
		Book book(from);
		if (const Friend *one = book.find(who); one && std::max(one->gaveDay, one->gotDay) == from.world().today())
			book.parted.push_back({.uid = who, .gaveDay = one->gaveDay, .gotDay = one->gotDay});
		std::erase_if(book.friends, [&](const Friend &one) { return one.uid == who; });
		book.keep();
	};
	if (!Book(player).find(uid))
		return {};
	part(player, uid);
	if (Player *other = player.world().player(uid)) {
		part(*other, player.uid());
		tell(*other, "delUid", player.uid());
	}
	return {};
}

// --- gifts

// A gift comes to a player; from somebody who isn't his friend none does.
void receive(Player &player, int64_t from)
{
	Book book(player);
	Friend *giver = book.find(from);
	if (!giver)
		return;
	giver->waits = true;
	book.keep();
	tell(player, "friend", recordOf(player.world(), from, giver));
}

void give(Book &book, Friend &to)
{
	Player &player = *book.player;
	to.gaveDay = player.world().today();
	book.giveTimes++;
	if (Player *other = player.world().player(to.uid))
		receive(*other, player.uid());
	player.happened({.what = DeedEnum::FRIEND_GIFT, .which = to.uid});
}

void get(Book &book, Friend &from)
{
	from.waits = false;
	from.gotDay = book.player->world().today();
	book.receiveTimes++;
	book.player->give(costs(rule(book.player->world(), "gift")));
}

bool mayGive(const Book &book, const Friend &to)
{
	World &world = book.player->world();
	return to.gaveDay != world.today() && book.giveTimes < rule(world, "sendLimit").toWhole();
}
bool mayGet(const Book &book, const Friend &from)
{
	return from.waits && book.receiveTimes < rule(book.player->world(), "receiveLimit").toWhole();
}

Answer giftAnswer(const Book &book, const std::vector<Friend> &changed)
{
	return Value::table({{"friends", recordsOf(book.player->world(), changed)},
						 {"giveTimes", book.giveTimes},
						 {"receiveTimes", book.receiveTimes}});
}

Answer friendGive(Player &player, const Value &asked)
{
	Book book(player);
	Friend *to = book.find(asked["uid"].toWhole());
	if (!to)
		return Answer::refused("FRIEND_NOT_ONE");
	if (to->gaveDay == player.world().today()) // a second tap
		return giftAnswer(book, {*to});
	if (!mayGive(book, *to))
		return Answer::refused("FRIEND_LIMIT");
	give(book, *to);
	book.keep();
	return giftAnswer(book, {*to});
}

Answer friendGet(Player &player, const Value &asked)
{
	Book book(player);
	Friend *from = book.find(asked["uid"].toWhole());
	if (!from)
		return Answer::refused("FRIEND_NOT_ONE");
	if (!from->waits) // the same claim again pays nothing
		return from->gotDay == player.world().today() ? giftAnswer(book, {*from}) : Answer::refused("FRIEND_NO_GIFT");
	if (!mayGet(book, *from))
		return Answer::refused("FRIEND_LIMIT");
	get(book, *from);
	book.keep();
	return giftAnswer(book, {*from});
}

Answer friendGiveGetAll(Player &player, const Value &)
{
	Book book(player);
	std::vector<Friend> changed;
	for (Friend &one : book.friends) {
		bool gives = mayGive(book, one), gets = mayGet(book, one);
		if (gives)
			give(book, one);
		if (gets)
			get(book, one);
		if (gives || gets)
			changed.push_back(one);
	}
	book.keep();
	return giftAnswer(book, changed);
}

// --- finding and reporting

Answer friendInfos(Player &player, const Value &)
{
	return Value::table({{"book", bookOf(Book(player))}});
}

// Whoever has that uid, or some of those whose name holds the text: the whole name first.
Answer friendSearch(Player &player, const Value &asked)
{
	constexpr size_t most = 20;
	World &world = player.world();
	std::vector<int64_t> found;
	if (asked["mode"] == int(ID)) {
		if (int64_t uid = asked["uid"].toWhole(); uid != player.uid() && world.lord(uid))
			found.push_back(uid);
	} else if (auto name = typedText(asked["name"], 1, 32)) {
		for (const Lord *lord : world.lords())
			if (lord->uid != player.uid() && engine::isWithin(*name, lord->nickname))
				found.insert(engine::isSameName(*name, lord->nickname) ? found.begin() : found.end(), lord->uid);
		found.resize(std::min(found.size(), most));
	}
	return Value::table({{"searchList", recordsOf(world, found)}});
}

// What players say of others is kept for whoever runs the server, the newest some hundred of them.
Answer friendReport(Player &player, const Value &asked)
{
	constexpr size_t longest = 400, most = 500;
	World &world = player.world();
	int64_t uid = asked["uid"].toWhole();
	auto text = typedText(asked["text"], 0, longest);
	if (!text || uid == player.uid() || !world.lord(uid))
		return Answer::refused("WRONG_PARAMETER");
	Book book(player);
	if (book.reports++ >= rule(world, "reportLimit").toInt())
		return Answer::refused("FRIEND_REPORTED");
	book.keep();
	Value report = Value::table({{"from", player.uid()}, {"uid", uid}, {"text", *text}, {"time", player.now()}});
	world.add("reports", report, most);
	return {};
}

void load(Player &player)
{
	Book book(player);
	player.push("friendSync", Value::table({{"book", bookOf(book)}}));
	for (int64_t uid : book.applied) // the server may have ended before they had made up their minds
		decideSoon(player.world(), uid, player.uid());
}

// --- generated lords: they give to their friends, answer who has asked, and sometimes ask themselves

void act(World &world, Lord &lord, battle::NRand &random)
{
	constexpr int giving = 7000, asking = 150; // of 10000, a day
	if (lord.awayUntil > world.now())
		return;
	for (const auto &player : std::vector(world.people())) {
		Book book(*player);
		if (book.hasAsked(lord.uid))
			decide(world, lord.uid, player->uid());
		else if (book.find(lord.uid) && random.chance(giving))
			receive(*player, lord.uid);
	}
	if (world.people().empty() || !random.chance(asking))
		return;
	Player &player = *world.people()[static_cast<size_t>(random.RandomInt(0, static_cast<int>(world.people().size()) - 1))];
	if (Book book(player); !book.find(lord.uid) && !book.isFull())
		ask(player, lord.uid);
}

const Register friends{{.name = "friends",
						.requests = {{"friendInfos", friendInfos},
									 {"friendGive", friendGive},
									 {"friendGet", friendGet},
									 {"friendGiveGetAll", friendGiveGetAll},
									 {"friendApplyList", friendApplyList},
									 {"friendApplyHandle", friendApplyHandle},
									 {"friendSearch", friendSearch},
									 {"friendApply", friendApply},
									 {"friendDel", friendDel},
									 {"friendReport", friendReport}},
						.load = load,
						.playerNewDay = load, // gifts may be given again
						.lordActs = act}};

} // namespace

} // namespace server
