#pragma once

#include "engine/base/Fields.h"

namespace server {

using engine::Value;

// What the server keeps of each lord, the person's own as well as the generated ones. The names are
// those of the protocol, so that a record of these can be sent as it stands.

// Something that is given, paid or shown: so many of a kind.
struct Item {
	int type = 0;
	int64_t id = 0, count = 0;
	std::optional<int> extra;
	FIELDS(type, id, count, extra)
};

struct Dress {
	int headID = 0, suitID = 0, imageHeadID = 0, headFrameID = 0;
	FIELDS(headID, suitID, imageHeadID, headFrameID)
	friend bool operator==(const Dress &, const Dress &) = default;
};

struct Hero {
	int64_t id = 0; // unique among its lord's
	int heroID = 0, level = 1, quality = 1, skillLv = 1, breakLv = 0, talentLv = 0, skinID = 0, positionLv = 0;
	FIELDS(id, heroID, level, quality, skillLv, breakLv, talentLv, skinID, positionLv)
	int64_t combat() const;
	friend bool operator==(const Hero &, const Hero &) = default;
};

struct Lord : Dress {
	int64_t uid = 0;
	std::string nickname;
	int sex = 1, playerLev = 1, clothesID = 0, vipLv = 0;
	int64_t exp = 0, allianceID = 0, createTime = 0, loginTime = 0;
	int64_t awayUntil = 0; // a generated lord who travels does nothing until then
	int trophyNum = 0, winNum = 0;
	int battleGress = 0; // the last stage won
	bool isRobot = true;
	std::string sign, language = "en", region;
	std::vector<Hero> heroInfos;
	FIELDS_AND(Dress, uid, nickname, sex, playerLev, clothesID, vipLv, exp, allianceID, createTime, loginTime, awayUntil,
			   trophyNum, winNum, battleGress, isRobot, sign, language, region, heroInfos)

	Hero *hero(int heroID);
	int64_t combat() const; // one number for ranks
	friend bool operator==(const Lord &, const Lord &) = default;
};

struct Alliance {
	struct Apply {
		int64_t uid = 0, applyTime = 0;
		FIELDS(uid, applyTime)
		friend bool operator==(const Apply &, const Apply &) = default;
	};
	int64_t aid = 0;
	std::string allianceName, describe, announcement, language;
	int flagID = 1, patternID = 1, trophyLimit = 0;
	bool isVerify = false;           // its officers decide who joins
	std::vector<int64_t> members;    // the leader first, then as they came
	std::map<int64_t, int> officers; // deputies and elites: their AlliancePositionEnum
	std::vector<Apply> applies;      // who would like to join
	FIELDS(aid, allianceName, describe, announcement, language, flagID, patternID, trophyLimit, isVerify, members, officers,
		   applies)

	friend bool operator==(const Alliance &, const Alliance &) = default;
	int64_t leader() const { return members.empty() ? 0 : members.front(); }
	int position(int64_t uid) const; // 0: he isn't in it
	void remove(int64_t uid);        // a leader is followed by who stands highest
};

} // namespace server
