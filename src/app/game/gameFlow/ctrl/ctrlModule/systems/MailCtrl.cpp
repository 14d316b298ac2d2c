/*
 * Holds the letters that the server pushes as a whole list with mailSync, and tells the screens
 * what has changed. take() swaps the new list in and compares it with the old one to choose its
 * messages. The requests leave the list alone: their replies only send a message and show rewards,
 * so read and taken marks change here with a push.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/MailCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "engine/files/Json.h"

#include <algorithm>

namespace game {

const Controller<MailCtrl> mailCtrlEntry{"MailCtrl", Stage::EARLY};

static Value kindOf(const MailCtrl::Mail &mail)
{
	Value row = gConfig->getServerConfigByKey("mail", "mailType", mail.mailType, true);
	return row ? row : gConfig->getServerConfigByKey("mail", "mailType", 1, true); // an update may have taken its own away
}

static Value wordsOf(const MailCtrl::Mail &mail, const std::string &own, const char *column)
{
	// The letter's own words win; otherwise the text comes from the column of its kind, with the
	// values in the letter's JSON param.
	return own.empty() ? i18nt(kindOf(mail)[column], Json::decode(mail.param).value) : Value(own);
}

Value MailCtrl::Mail::getTitle() const
{
	return wordsOf(*this, title, "mailTitle");
}

Value MailCtrl::Mail::getText() const
{
	return wordsOf(*this, text, "mailText");
}

int MailCtrl::Mail::getSystemID() const
{
	return kindOf(*this)["systemID"].toInt();
}

std::optional<MailCtrl::Mail> MailCtrl::getMail(std::string_view id) const
{
	auto found = std::ranges::find(mails_, id, &Mail::id);
	// A copy, so it stays valid when take() replaces the list.
	return found == mails_.end() ? std::nullopt : std::optional(*found);
}

std::vector<Value> MailCtrl::getAllMailConfigRead()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("mail").items())
		rows.push_back(row);
	return rows;
}

int MailCtrl::countWaiting() const
{
	// A letter counts once, even if it is both unread and full: of one unread with a gift, one
	// read with a gift and one read and empty, 2 are waiting.
	return int(std::ranges::count_if(mails_, [](const Mail &mail) { return !mail.isRead || mail.holdsSomething(); }));
}

void MailCtrl::reqRead(const std::string &id)
{
	request("mailRead", Value::table({{"id", id}}),
			[this, id](const Value &) { send("MESSAGE_SERVER_MAIL_OPERATE", {{"id", id}}); });
}

void MailCtrl::reqReward(const std::string &id)
{
	request("mailReward", Value::table({{"id", id}}), [this, id](const Value &content) {
		send("MESSAGE_SERVER_MAIL_OPERATE", {{"id", id}});
		gameUtil::showIfAny(content["reward"]);
	});
}

void MailCtrl::reqRewardAll()
{
	request("mailRewardAll", Value::table(), [this](const Value &content) {
		send("MESSAGE_SERVER_MAIL_ALL_OPERATE");
		gameUtil::showIfAny(content["reward"]);
	});
}

void MailCtrl::reqDelete()
{
	request("mailDelete", Value::table(), [this](const Value &) { send("MESSAGE_CLIENT_MAIL_CLEAN"); });
}

void MailCtrl::take(std::vector<Mail> mails)
{
	// Counted before the exchange, because countWaiting() reads mails_.
	int waiting = countWaiting();
	std::vector<Mail> before = std::exchange(mails_, std::move(mails));
	// Letters are matched by id alone, so one whose marks have changed is neither new nor deleted;
	// MESSAGE_SERVER_MAIL_DATA covers it.
	auto isIn = [](const std::vector<Mail> &all, const Mail &mail) {
		return std::ranges::find(all, mail.id, &Mail::id) != all.end();
	};
	for (const Mail &mail : mails_)
		if (!isIn(before, mail))
			send("MESSAGE_SERVER_MAIL_NEW", {{"id", mail.id}});
	// The new list is already in place, so getMail() finds nothing for these ids.
	for (const Mail &mail : before)
		if (!isIn(mails_, mail))
			send("MESSAGE_SERVER_MAIL_DEL", {{"id", mail.id}});
	send("MESSAGE_SERVER_MAIL_DATA");
	if (countWaiting() != waiting)
		send("MESSAGE_CLIENT_MAIL_HINT");
	if (mails_.size() != before.size())
		send("MESSAGE_CLIENT_MAIL_NUM");
}

void MailCtrl::onMessageRegister()
{
	push("mailSync", [this](const Value &content) { take(fromRecord<std::vector<Mail>>(content["mails"])); });
}

} // namespace game
