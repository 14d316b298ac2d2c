#pragma once

#include "engine/files/FileUtils.h"

namespace engine {

// The update in the player's folder "updatePackage", whose files go before those that came with the game.
//
// It is whole, or it isn't used. Unpacking lists what has come with its digests, and each start compares them before anything
// is read. A new update is on trial until the player has got into the game with it: until then the one before is kept, and comes
// back when the new one fails. The package of one that has failed is remembered and not fetched again; the next one is taken.
//
// It needs nothing of the game, which may be what can't be read. What it remembers stands in the local settings.
class InstalledUpdate {
public:
	struct Fault {
		std::string what;       // empty: there is none
		bool mayBeGood = false; // the same package gets another try: its files were others when they were unpacked
		explicit operator bool() const { return !what.empty(); }
	};
	bool isThere() const;
	std::string name() const;          // tells it from others; "" for none
	bool isOnTrial() const;            // one that an older client has unpacked always is
	Fault test() const;                // compares all of it, and also reads it while it is on trial
	bool drop(const Fault &fault);     // false: it can't be removed
	void setEntering(bool isEntering); // it has failed when the game dies twice meanwhile
	void noteInVain();                 // nobody gets into the game at this start; it gives way after some of these
	void prove();
	void forget(const std::vector<std::string> &gone); // files that it has brought, and that aren't needed any more

	// Packages, by their digests.
	static void refuse(const std::string &package);
	static bool isRefused(const std::string &package);
	// Whether the player has yet to hear that an update isn't used.
	static bool isUntold();
	static void setUntold(bool isUntold);

	// For whoever unpacks: lists what lies in the folder and puts it on trial; and keeps the folder that it has replaced.
	static FileResult seal(const std::string &folder, const std::string &package);
	static void keepFormer(const std::string &replaced, const std::string &folder);

private:
	std::string package() const;                // its digest
	int64_t count(std::string_view line) const; // in the trial's file

	std::string folder_ = files().writablePath() + "updatePackage";
};

} // namespace engine
