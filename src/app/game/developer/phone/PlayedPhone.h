#pragma once

#include "engine/base/Owner.h"
#include "engine/base/Value.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Scheduler.h"
#include "engine/node/Touch.h"

#include <deque>
#include <map>
#include <set>

namespace game::developer {

// Lets a desktop's client believe that it runs on a phone. What the phone would do is done here so that one can look at it: the
// album is a folder of pictures, sharing copies the words, reminders and achievements are lists, permission is asked for, and
// keys shake and tilt it. testPhoneView shows all of it.
class PlayedPhone : public Owner {
public:
	static void play(const std::string &platform); // "android" or "ios"; "desktop": no phone any more
	static PlayedPhone *get();                     // null on a plain desktop
	~PlayedPhone();

	struct Reminder {
		std::string text;
		int64_t due;
		bool isDaily;
	};
	std::map<std::string, Reminder> reminders;
	std::set<std::string> achievements;
	std::map<std::string, double> voices, films; // by name, how many seconds
	std::deque<std::string> heard;               // what it was asked to do, the newest last
	std::vector<std::string> album() const;      // names of pictures
	std::string channel;                         // the edition that it tells whoever asks; "": the desktop's

	// --- what the player has allowed it
	enum class Permission { unasked, refused, granted };
	static constexpr const char *kinds[] = {"album", "microphone", "reminders"};
	static Permission permission(const std::string &kind);
	static void setPermission(const std::string &kind, Permission permission);
	// Asks the player where he hasn't been asked yet, then tells. Never inside this call.
	void ask(const std::string &kind, std::function<void(bool isGranted)> told);

	// --- in the player's hand
	void shake();
	void tilt(double degrees); // further to the right
	double roll = 0;
	static bool takesKey(const KeyEvent &key); // Ctrl+K shakes, Ctrl+left and right tilt

private:
	using Native = DeviceFacts::Native;
	using Method = std::function<Native(const Value &arguments)>;
	explicit PlayedPhone(bool isApple);
	Native call(const std::string &className, const std::string &method, const Value &arguments);
	void addReminders();
	void addAchievements();
	void addPictures();
	void addRecorders();
	void addHeads();
	void hold(); // as it is tilted
	std::string argument(const Value &arguments, int place, const char *name) const;

	bool isApple_;
	std::map<std::string, Method> methods_;
	std::optional<double> voiceSince_, filmSince_;
	Scheduler::Handle shaking_ = 0;
};

} // namespace game::developer
