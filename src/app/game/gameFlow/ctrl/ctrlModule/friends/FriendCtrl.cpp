/*
 * Mirrors the player's friends, the day's gifts and the applications in data_. A full book
 * replaces nearly everything at the login, on a new day or on request; smaller updates and answers
 * are merged into it friend by friend. Messages go out after the data they speak of has been
 * changed. The list of applicants is the exception among the data: it exists only once it has been
 * asked for, and until then just their number is known.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/friends/FriendCtrl.h"

#include "app/common/read/FriendRead.h"

#include <algorithm>

namespace game {

const Controller<FriendCtrl> friendCtrlEntry{"FriendCtrl", Stage::EARLY};

using FriendDef::ApplyHandleType;
using FriendDef::SortType;

// --- asking

std::optional<FriendInfo> FriendCtrl::getFriendInfo(int64_t uid) const
{
	for (const FriendInfo &one : data_.friends)
		if (one.uid == uid)
			return one;
	return {};
}

int FriendCtrl::getGiftNum() const
{
	auto waiting = std::count_if(data_.friends.begin(), data_.friends.end(),
								 [](const FriendInfo &one) { return one.isGet == FriendGetTypeEnum::HAVE_GET; });
	// What waits is capped by what may still be taken today: with a limit of 30, 28 taken and 5
	// waiting it is 2. If the limit has been passed, it is 0 and not negative.
	return std::min(int(waiting), std::max(0, FriendRead::getReceiveLimit() - data_.receiveTimes));
}

bool FriendCtrl::sortFun(const FriendInfo &a, const FriendInfo &b, const std::vector<int> &sortTypes)
{
	auto key = [](const FriendInfo &one, int type) -> int64_t { // the lowest comes first
		switch (type) {
		// Anyone online gets the lowest key and so stands before all who are offline; those follow
		// by when they were last seen, the latest first and the unknown 0 last. Friends who are
		// both online tie here and go on to the next key.
		case SortType::STATE: return one.isOnline ? -std::numeric_limits<int64_t>::max() : -one.endOnlineTime;
		case SortType::ONLINETIME: return -one.endOnlineTime;
		case SortType::GETTIME: return one.isGet == FriendGetTypeEnum::HAVE_GET ? 0 : 1;
		default: return one.uid;
		}
	};
	for (int type : sortTypes)
		if (int64_t first = key(a, type), second = key(b, type); first != second)
			return first < second;
	// No two friends share a uid, so different ones never tie and the order stays the same from
	// one sorting to the next.
	return a.uid < b.uid;
}

// --- what the server tells

void FriendCtrl::onMessageRegister()
{
	push("friendSync", [this](const Value &content) { // at the login, and on a new day
		take(content["book"]);
		send("MESSAGE_FRIEND_GIVEGET_UPDATA", {{"updateList", toRecord(data_.friends)}});
		send("MESSAGE_FRIEND_REDNTC");
	});
	push("friendUpdate", [this](const Value &content) {
		takeUpdate(content);
		send("MESSAGE_FRIEND_REDNTC");
	});
}

void FriendCtrl::take(const Value &book)
{
	// The applicants aren't among the FIELDS of Data and don't come with the book, so they would
	// be lost when data_ is replaced. The uids in applied aren't either, but the book brings them
	// and they are filled in anew below.
	auto applies = std::move(data_.applies);
	data_ = fromRecord<Data>(book);
	data_.applies = std::move(applies);
	for (const Value &uid : book["applied"].items())
		data_.applied.insert(uid.toWhole());
}

void FriendCtrl::takeFriend(const FriendInfo &info)
{
	// A known friend is overwritten in his place, so the list never holds him twice and its order
	// doesn't change.
	auto known = std::find_if(data_.friends.begin(), data_.friends.end(), [&](auto &one) { return one.uid == info.uid; });
	if (known == data_.friends.end())
		data_.friends.push_back(info);
	else
		*known = info;
}

void FriendCtrl::takeUpdate(const Value &content)
{
	if (Value record = content["friend"]) {
		auto info = fromRecord<FriendInfo>(record);
		// Must be asked before takeFriend, after which everybody is known. A new friend changes
		// the list, a known one only his entry, and the messages differ accordingly.
		bool isNew = !getFriendInfo(info.uid);
		takeFriend(info);
		// Being friends settles the application, so he no longer counts as asked.
		data_.applied.erase(info.uid);
		if (isNew)
			send("MESSAGE_FRIEND_LISTUPNTC");
		else
			send("MESSAGE_FRIEND_GIVEGET_UPDATA", {{"updateList", Value::list({record})}});
	}
	// A delUid of 0 means that nobody has gone.
	if (int64_t gone = content["delUid"].toWhole()) {
		std::erase_if(data_.friends, [&](auto &one) { return one.uid == gone; });
		send("MESSAGE_FRIEND_LISTUPNTC");
	}
	data_.applied.erase(content["refusedUid"].toWhole()); // he may be asked again
	data_.applyNum = content["applyNum"].toInt();
	// Without a loaded list the applicant only counts in applyNum; a list begun with him alone
	// would pass for the complete one.
	if (Value applicant = content["applyInfo"]; applicant && data_.applies) {
		data_.applies->push_back(fromRecord<FriendInfo>(applicant));
		sendApplies();
	}
}

void FriendCtrl::resetData(bool)
{
	// The list of applicants becomes unknown again, not empty, and has to be asked for anew.
	data_ = {};
}

// --- requests

void FriendCtrl::requestFriendInfos()
{
	request("friendInfos", Value::table(), [this](const Value &content) {
		take(content["book"]);
		send("MESSAGE_FRIEND_UPDATALIST");
	});
}

void FriendCtrl::exchange(const char *name, int64_t uid)
{
	// A uid of 0 stands for all friends and is left out of the request.
	request(name, uid ? Value::table({{"uid", uid}}) : Value::table(), [this](const Value &content) {
		for (const Value &one : content["friends"].items())
			takeFriend(fromRecord<FriendInfo>(one));
		// Has to be compared before the new number is stored: going from 4 to 6 means that gifts
		// were taken, while merely giving leaves it at 4 and sends no second message.
		bool hasTaken = content["receiveTimes"] != data_.receiveTimes;
		data_.giveTimes = content["giveTimes"].toInt();
		data_.receiveTimes = content["receiveTimes"].toInt();
		send("MESSAGE_FRIEND_GIVEGET_UPDATA", {{"updateList", content["friends"]}});
		if (hasTaken)
			send("MESSAGE_FRIEND_UPDATA_FRIENDSHIP");
	});
}

void FriendCtrl::sendApplies() const
{
	// The list must have been loaded; callers make sure of that, as there is no check here.
	send("MESSAGE_FRIEND_GETAPPLYLIST", {{"applyList", toRecord(*data_.applies)}});
}

void FriendCtrl::requestFriendGetApplyList()
{
	request("friendApplyList", Value::table(), [this](const Value &content) {
		data_.applies = fromRecord<FriendInfos>(content["applyList"]);
		// The full list is at hand, so the number is taken from it and the two agree.
		data_.applyNum = int(data_.applies->size());
		sendApplies();
	});
}

void FriendCtrl::requestFriendApplyHandle(int type, int64_t uid)
{
	Value asked = Value::table({{"handlerType", type}});
	if (uid)
		asked.set("uid", uid);
	request("friendApplyHandle", asked, [this, type](const Value &content) {
		data_.applyNum = content["applyNum"].toInt();
		// Only those the server has dealt with leave the list. If 5 wait and AGREEALL finds room
		// for 3, uids names 3 and the other 2 are sent out again below.
		for (const Value &done : content["uids"].items())
			if (data_.applies)
				std::erase_if(*data_.applies, [&](const FriendInfo &one) { return done == one.uid; });
		send("MESSAGE_FRIEND_APPLY_HANDLE", {{"handlerType", type}, {"uids", content["uids"]}});
		bool isAll = type == ApplyHandleType::AGREEALL || type == ApplyHandleType::IGNOREALL;
		if (isAll && data_.applies && !data_.applies->empty()) // there wasn't room for all
			sendApplies();
	});
}

void FriendCtrl::requestFriendSearch(int mode, int64_t uid, const std::string &name)
{
	bool isID = mode == FriendDef::FindModeType::ID;
	// Only the field that fits the mode is sent; what is found goes into the message and isn't
	// kept.
	request("friendSearch", Value::table({{"mode", mode}, {isID ? "uid" : "name", isID ? Value(uid) : Value(name)}}),
			[](const Value &content) { send("MESSAGE_FRIEND_SEARCHLIST", {{"searchList", content["searchList"]}}); });
}

void FriendCtrl::onApplyFriend(int64_t uid)
{
	request("friendApply", Value::table({{"uid", uid}}), [this, uid](const Value &) {
		// If he had asked too, the update may have made him a friend before this answer; noting
		// him as asked then would leave a mark that the friendship no longer clears.
		if (!getFriendInfo(uid)) // both had asked
			data_.applied.insert(uid);
		send("MESSAGE_FRIEND_APPLY_SUCCESS", {{"uid", uid}});
	});
}

void FriendCtrl::requestFriendDel(int64_t uid)
{
	request("friendDel", Value::table({{"uid", uid}}), [this, uid](const Value &) {
		// Removing him does nothing if an update has already done so, but the message is sent
		// either way.
		std::erase_if(data_.friends, [&](auto &one) { return one.uid == uid; });
		send("MESSAGE_FRIEND_UPDATALIST");
	});
}

void FriendCtrl::onReportFriend(int64_t uid, const std::string &text)
{
	request("friendReport", Value::table({{"uid", uid}, {"text", text}}),
			[](const Value &) { send("MESSAGE_FRIEND_REPORTSUCCESS"); });
}

} // namespace game
