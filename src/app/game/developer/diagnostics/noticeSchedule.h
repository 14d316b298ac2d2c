#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// What an older part of the game has a phone remind its player of: each with a key and a text of its own, beside the numbered
// reminders of NotifyMgr. No part of the game calls it; testNoticeView shows it and can hand it to the phone.
namespace game::developer::noticeSchedule {

struct Notice {
	const char *key;
	const char *text;                            // English, as everything that only developers see
	const char *setting;                         // with which the player switches it off; "": he can't
	std::function<std::vector<double>()> delays; // in so many seconds; none: there is nothing to wait for
};
const std::vector<Notice> &notices();
bool isOn(const Notice &notice);
void addNotice(); // all that are due, to the phone

// Seconds from now until a card that runs so long still has but a day left; on its last day until its end. 0: it doesn't run.
double cardReminder(int64_t left);
// Today at that time, or tomorrow when it is past.
double nextAt(int hour, int minute = 0);

} // namespace game::developer::noticeSchedule
