/*
 * Says what the alliance's red hints count and which messages concern them. A Hint joins a type
 * with a counting function and a list of messages, while a HintSum names the types that it
 * gathers. The counts are read from the controllers and the chat, so nothing is stored here.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AlliancePresentCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"

namespace game {

namespace {

// Somebody would like to join, and the player may let him in.
const Hint applications{gHintType::ALLIANCE_APPLICATION,
						[](const Value &) { return ctrl<AllianceCtrl>().getApplyCount(); },
						{"MESSAGE_ALLIANCE_UPDATE_APPLYCOUNT", "MESSAGE_ALLIANCE_GETINFO"}};

// There are presents to take.
const Hint presents{
	gHintType::ALLIANCE_PRESENT,
	[](const Value &) { return ctrl<AlliancePresentCtrl>().isOpen() ? ctrl<AlliancePresentCtrl>().getRewardCount() : 0; },
	{"MESSAGE_ALLIANCE_GIFT_LIST", "MESSAGE_ALLIANCE_GIFT_NEW", "MESSAGE_ALLIANCE_GIFT_REWARD",
	 "MESSAGE_ALLIANCE_GIFT_CDTIMEOVER", "MESSAGE_ALLIANCE_GETINFO"}};

// Somebody has written to the alliance.
const Hint messages{
	gHintType::ALLIANCE_MESSAGE,
	[](const Value &) { return gGameSDK ? gGameSDK->chat.IMGetUnReadMessageCount(ctrl<AllianceCtrl>().getChannelID()) : 0; },
	{"MESSAGE_SDK_IM_UNREAD_MESSAGE", "MESSAGE_ALLIANCE_GETINFO"}};

const HintSum management{gHintType::ALLIANCE_MANAGE, [] { return std::vector<int>{gHintType::ALLIANCE_APPLICATION}; }};
// Applications come in by way of ALLIANCE_MANAGE: three of them count there first and then here.
// Listing them here too would bring them in twice. ALLIANCE_MESSAGE isn't part of this sum.
const HintSum all{gHintType::ALLIANCE, [] {
					  return std::vector<int>{gHintType::ALLIANCE_MANAGE, gHintType::ALLIANCE_PRESENT,
											  gHintType::ALLIANCE_INTRUSION, gHintType::ALLIANCE_DUEL_ENTRANCE};
				  }};

} // namespace

} // namespace game
