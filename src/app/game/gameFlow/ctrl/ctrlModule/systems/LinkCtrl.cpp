/*
 * Runs the watch over the link as named sub-flows: "heartbeat" loops while the server answers,
 * "quickPing" asks once, and both go through ping(), which also hands the reply to TimeCtrl. When
 * they give up they report SERVER_DISCONNECTED upwards, as a kick does. A third, "unsaved",
 * repeats its warning until it is stopped by name.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"

#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/constValue.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "engine/node/Director.h"
#include "server/Server.h"

namespace game {

const Controller<LinkCtrl> linkCtrlEntry{"LinkCtrl", Stage::EARLY};

constexpr double quickPingTimeout = 5;
constexpr double warningInterval = 30;

void LinkCtrl::onMessageRegister()
{
	push("kicked", [this](const Value &content) {
		auto reason = gKickedReason2Type.find(content["reason"].toInt());
		tellDisconnected(gDisconnectType::KICKED, reason ? *reason : gKickedReasonType::UNKNOWN);
	});
	push("kingdomSaveSync", [this](const Value &content) {
		// Must be asked before stop(), which ends the sub-flow. The good news is told only to
		// players who were being warned, and a repeated bad push replaces the running warning
		// instead of adding a second.
		bool wasUnsaved = hasSub("unsaved");
		stop("unsaved");
		if (!content["isSaved"].toBool())
			call("unsaved", flow(this, &LinkCtrl::warnUnsaved));
		else if (wasUnsaved)
			ZadaDShowMsgTip(i18nt(335018));
	});
}

void LinkCtrl::logout(bool)
{
	stopPing();
	stop("unsaved");
}

Flow<> LinkCtrl::warnUnsaved(Context &)
{
	for (;;) {
		std::string place = gSvrConfig->own ? gSvrConfig->own->lockedPlace() : "";
		ZadaDShowMsgTip(place.empty() ? i18nt(335017) : i18nt("login_unsaved", {{"place", place}})); // else the disk is full
		co_await g_t::delay(warningInterval);
	}
}

void LinkCtrl::onBFChange(int groundType)
{
	if (groundType == GOTO_FOREG_GROUD)
		checkAndDoQuickPing();
}

void LinkCtrl::startPing()
{
	stopPing();
	call("heartbeat", flow(this, &LinkCtrl::heartbeat));
}

void LinkCtrl::stopPing()
{
	stop("heartbeat");
	stop("quickPing");
}

void LinkCtrl::checkAndDoQuickPing()
{
	// Quick pings need a running heartbeat, so coming to the foreground before startPing() or
	// after logout asks nothing.
	if (hasSub("heartbeat") && !hasSub("quickPing"))
		call("quickPing", flow(this, &LinkCtrl::quickPing));
}

Flow<> LinkCtrl::heartbeat(Context &c)
{
	auto &clock = director().scheduler();
	for (int missed = 0; missed < gConstValue::HEARTBEAT_TIMEOUT_TIMES;) {
		double asked = clock.now();
		bool isAnswered = co_await c.call("ping", flow(this, &LinkCtrl::ping, double(gConstValue::HEARTBEAT_INV)));
		// Only misses in a row count: one answer sets them back to 0.
		missed = isAnswered ? 0 : missed + 1;
		// The interval runs from the asking, not from the answer: if it were 10 and the reply took
		// 2, 8 would be left to wait. A ping that has used it up is followed by the next at once.
		co_await g_t::delay(std::max(0.0, asked + gConstValue::HEARTBEAT_INV - clock.now()));
	}
	onHeartbeatTimeOut();
}

Flow<> LinkCtrl::quickPing(Context &c)
{
	bool isAnswered = co_await c.call("ping", flow(this, &LinkCtrl::ping, quickPingTimeout));
	if (!isAnswered)
		onHeartbeatQuickTimeOut();
}

Flow<bool> LinkCtrl::ping(Context &c, double timeout)
{
	RequestResult result = co_await c.call("heartbeat", gGameServer->tabRequest("heartbeat", {}, timeout));
	// A reply with an error code counts as unanswered, and its content isn't used for the time.
	if (result.code == 0)
		ctrl<TimeCtrl>().sync(result.content);
	co_return result.code == 0;
}

void LinkCtrl::tellDisconnected(const char *type, const char *reason)
{
	upwardNotify(Value::table(
		{{"name", "SERVER_DISCONNECTED"}, {"disconnectType", type}, {"reasonType", reason ? Value(reason) : Value()}}));
}

} // namespace game
