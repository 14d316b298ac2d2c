#pragma once

#include "server/AllianceEnum.h"
#include "server/Player.h"

namespace server {

// What features need of alliances. The records themselves are the world's (World.h).

const Value &allianceRules(World &world); // the row of alliance_variable

// Whether somebody's position gives him a right, over another member where it is one over members.
bool mayDo(const Alliance &alliance, int64_t uid, PermissionEnum::Number what, int64_t target = 0);

std::vector<Player *> peopleOf(World &world, const Alliance &alliance); // members with an account, also who is away
int64_t lastSeen(const World &world, int64_t uid);                      // now, for who is online

bool isFull(World &world, const Alliance &alliance);
// Somebody comes or goes, and everybody hears of it. The last one to go dissolves the alliance.
void joinAlliance(World &world, int64_t uid, int64_t aid);
void leaveAlliance(World &world, int64_t uid, AllianceNoticeOpEnum::Number how = AllianceNoticeOpEnum::EXIT_ALLIANCE);
void tellAlliance(World &world, int64_t aid, int64_t except = 0); // its members' clients learn how it is now
void applyToAlliance(World &world, int64_t uid, int64_t aid);
void appoint(World &world, int64_t aid, int64_t uid, int position); // AlliancePositionEnum
bool deposeLeader(World &world, int64_t aid);                       // false: he hasn't been away for long enough

// A line of the server in the alliance's chat: {name, ...} of whom it tells.
void allianceNotice(World &world, int64_t aid, AllianceNoticeOpEnum::Number what, Value content);

// Something that a member has bought holds something for all of them.
void sharePresent(World &world, const Lord &buyer, int64_t goodsId);

} // namespace server
