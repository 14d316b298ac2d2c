#pragma once

#include "app/constdef/FriendDef.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"
#include "server/FriendEnum.h"
#include "server/ServerEnum.h"

#include <set>

namespace game {

// A friend, or somebody who would like to be one, or who was found.
struct FriendInfo {
	int64_t uid = 0, combat = 0, endOnlineTime = 0; // when he was seen last; 0: nobody knows
	std::string nickname;
	int playerLev = 0, headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
	bool isOnline = false, isGive = false; // isGive: he has had today's gift
	int isGet = 0;                         // a FriendGetTypeEnum: what there is of his own gift
	FIELDS(uid, combat, endOnlineTime, nickname, playerLev, headID, suitID, imageHeadID, headFrameID, isOnline, isGive, isGet)
};
using FriendInfos = std::vector<FriendInfo>;

// The player's friends, who would like to be one, and the gifts of the day.
//
// Every request ends in a message after the answer, when the data is up to date; a refused one in none.
class FriendCtrl : public CtrlBase {
public:
	const FriendInfos &getFriendArray() const { return data_.friends; }
	int getFriendNum() const { return int(data_.friends.size()); }
	std::optional<FriendInfo> getFriendInfo(int64_t uid) const;
	int getGiveTimes() const { return data_.giveTimes; } // today
	int getReceiveTimes() const { return data_.receiveTimes; }
	int getApplyNum() const { return data_.applyNum; }                                        // who wait for an answer
	int getGiftNum() const;                                                                   // that can be taken today
	bool getSearchPlayerApplyState(int64_t uid) const { return data_.applied.contains(uid); } // he has been asked
	// Whether a comes before b: the first key decides, then the next; at last the uid.
	static bool sortFun(const FriendInfo &a, const FriendInfo &b, const std::vector<int> &sortTypes);

	void requestFriendInfos(); // MESSAGE_FRIEND_UPDATALIST
	void requestFriendList() { requestFriendInfos(); }
	void requestFriendGive(int64_t uid) { exchange("friendGive", uid); } // ..._GIVEGET_UPDATA {updateList}
	void requestFriendGet(int64_t uid) { exchange("friendGet", uid); }   // the same, and ..._UPDATA_FRIENDSHIP
	void onGiveGetAll() { exchange("friendGiveGetAll", 0); }
	void requestFriendGetApplyList();                         // ..._GETAPPLYLIST {applyList}, also when another one asks then
	void requestFriendApplyHandle(int type, int64_t uid = 0); // ..._APPLY_HANDLE {handlerType, uids}
	void requestFriendSearch(int mode, int64_t uid, const std::string &name); // ..._SEARCHLIST {searchList}
	void onApplyFriend(int64_t uid);                                          // ..._APPLY_SUCCESS {uid}
	void requestFriendDel(int64_t uid);                                       // ..._UPDATALIST
	void onReportFriend(int64_t uid, const std::string &text);                // ..._REPORTSUCCESS

	void onMessageRegister() override;
	void resetData(bool backToLogin) override;

private:
	struct Data {
		FriendInfos friends;
		int giveTimes = 0, receiveTimes = 0, applyNum = 0;
		std::set<int64_t> applied;
		FIELDS(friends, giveTimes, receiveTimes, applyNum)
		std::optional<FriendInfos> applies; // once they have been asked for
	};
	void take(const Value &book);
	void takeFriend(const FriendInfo &info);
	void takeUpdate(const Value &content);
	void exchange(const char *name, int64_t uid);
	void sendApplies() const;

	Data data_;
};

} // namespace game
