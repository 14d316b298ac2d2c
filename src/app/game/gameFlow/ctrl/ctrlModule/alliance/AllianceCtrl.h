#pragma once

#include "app/common/gameTimerManager.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// An alliance as everybody may see it; its own members know the announcement, too.
struct AllianceInfo {
	int64_t aid = 0, alliancePoint = 0;
	std::string allianceName, headerName, describe, language, announcement;
	int memberNum = 0, maxMemberNum = 0, trophyLimit = 0, flagID = 1, patternID = 1;
	bool isVerify = false; // its officers decide who joins
	FIELDS(aid, alliancePoint, allianceName, headerName, describe, language, announcement, memberNum, maxMemberNum, trophyLimit,
		   flagID, patternID, isVerify)
	bool operator==(const AllianceInfo &) const = default;
};

struct AllianceMemberInfo {
	int64_t uid = 0, endOnlineTime = 0; // when he was seen last
	int64_t applyTime = 0;              // of who would like to join
	std::string nickname, avatar;
	int playerLev = 0, trophyNum = 0, position = 0; // an AlliancePositionEnum
	bool isOnline = false;
	int headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
	FIELDS(uid, endOnlineTime, applyTime, nickname, playerLev, trophyNum, position, isOnline, headID, suitID, imageHeadID,
		   headFrameID, avatar)
};
using AllianceMembers = std::vector<AllianceMemberInfo>;

// The player's alliance: what he knows of it, and what he does in it. What he may do is decided by the server.
//
// Every request ends in a message after the answer, when the data is up to date; a refused one in none. Who is asked for others'
// alliances gives records in the messages: {allianceInfo, memberList}, {allianceList}.
class AllianceCtrl : public CtrlBase {
public:
	int64_t getAllianceID() const { return own_.allianceInfo.aid; } // 0: none
	bool isJoinAlliance() const { return getAllianceID() != 0; }
	const AllianceInfo &getAllianceInfo() const { return own_.allianceInfo; }
	std::string getAllianceName() const { return own_.allianceInfo.allianceName; }
	std::string getHeaderName() const { return own_.allianceInfo.headerName; }
	std::string getAllianceDesc() const { return own_.allianceInfo.describe; }
	std::string getAnnocement() const { return own_.allianceInfo.announcement; }
	std::string getLanguageID() const { return own_.allianceInfo.language; }
	int getFlagID() const { return own_.allianceInfo.flagID; }
	int getPatternID() const { return own_.allianceInfo.patternID; }
	int getTrophyLimit() const { return own_.allianceInfo.trophyLimit; }
	bool isVerify() const { return own_.allianceInfo.isVerify; }
	int getMemberCount() const { return own_.allianceInfo.memberNum; }
	bool isMemberFull() const { return own_.allianceInfo.memberNum >= own_.allianceInfo.maxMemberNum; }
	int getSelfPosition() const { return own_.position; }
	const std::vector<int> &getSelfPermissions() const { return own_.permissions; }
	bool hasPermission(int permission) const; // a PermissionEnum
	const AllianceMembers &getMemberList() const { return own_.memberList; }
	std::optional<AllianceMemberInfo> getMemberInfo(int64_t uid) const;
	std::string getChannelID() const { return own_.channelID; } // of its chat
	int64_t getJoinTime() const { return own_.joinTime; }       // 0: none
	int getApplyCount() const { return own_.applyNum; }         // who wait for an answer, as far as he may give one

	// 0 the leader is there, 1 he isn't, 2 he has been missed for long, 3 he may be deposed.
	int getImpeachState() const { return impeachState_; }
	int64_t getLeaderOutTime() const { return own_.leaderOutTime; }

	bool hasApplied(int64_t aid) const; // and has no answer yet
	const std::vector<int64_t> &getHasApplyAids() const { return own_.applyAids; }
	void resetHasApplyAids() { own_.applyAids.clear(); }              // until the server tells of them again
	Value getAllianceMemberListByAid(int64_t aid) const;              // nothing: ask for it
	std::string getFilterLanguage() const { return filterLanguage_; } // "": any
	void setFilterLanguage(const std::string &language) { filterLanguage_ = language; }

	void getInfo(); // MESSAGE_ALLIANCE_GETINFO {isFirstJoin, isPopup, reward}
	void cancelPopup();
	void reqReward();
	void create(const Value &record);             // ..._CREATE_SUCCEED, then ..._DATA {allianceInfo}
	void changeInfo(const Value &fields);         // ..._CHANGE_SUCCEED, then ..._DATA
	void join(int64_t aid);                       // ..._APPLYJOIN {aid}; who is a member now also gets ..._DATA
	void exit();                                  // ..._EXIT_SUCCEED
	void fastJoinAlliance();                      // ..._FASTJOIN
	void getRecommendAlliance();                  // ..._RECOMMEND
	void searchAlliance(const std::string &text); // ..._SEARCHLIST
	void reqMemberList(int64_t aid);              // ..._MEMBERLIST {aid, memberList}
	void getOwnMemberList() { reqMemberList(getAllianceID()); }
	void reqAllianceWholeInfo(int64_t aid); // ..._TARGETWHOLEINFO

	void getApplyList();                               // ..._APPLYLIST {applyList}
	void agreeJoin(int64_t uid);                       // ..._AGREEAPPLYJOIN {uid}, or ..._AGREEAPPLYJOINERROR {uid, code}
	void refuseApply(int64_t uid);                     // ..._REFUSEAPPLYJOIN {uid}
	void setMemberPosition(int64_t uid, int position); // ..._UPDATE_MEMBERDATA {uid}
	void kickOut(int64_t uid);                         // the same
	void reqAllianceImpeachHeader();                   // ..._IMPEACH
	void reqAllianceRecruit(const std::string &channel, const std::string &cardTemplate, std::function<void()> done = {});

	// Which alliance has sent the player away, or "". It counts as told: screens that then ask how things stand don't hear it
	// again.
	std::string takeRemoval();
	void tellRemoval(const std::string &from, std::function<void()> closed = {}); // nothing to tell: closed at once

	void onMessageRegister() override;
	void onEnterGame() override { getInfo(); }
	void resetData(bool) override;

private:
	struct Own {
		AllianceInfo allianceInfo;
		AllianceMembers memberList;
		int position = 0, applyNum = 0;
		std::vector<int> permissions;
		std::string channelID;
		int64_t joinTime = 0, leaderOutTime = 0;
		std::vector<int64_t> applyAids;
		std::string removedFrom; // who has sent the player away, until he has been told
		FIELDS(allianceInfo, memberList, position, applyNum, permissions, channelID, joinTime, leaderOutTime, applyAids,
			   removedFrom)
	};
	// What the server says of it now. `before` is told first; then what has changed.
	void take(const Value &content, const std::function<void()> &before = {});
	void act(const char *name, const Value &arguments, std::function<void()> before);
	void updateImpeachState();

	Own own_;
	int impeachState_ = 0;
	std::string filterLanguage_;
	std::map<int64_t, Value> members_; // of others' alliances, as far as they have been asked for
	Scheduler::Handle impeachTimer_ = 0;
};

} // namespace game
