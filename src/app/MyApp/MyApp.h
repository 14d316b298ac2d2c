#pragma once

#include "engine/base/Owner.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

// The application: what has to stand before the first screen is read, and, for developers on a desktop,
// changed data without a restart. The services themselves are made by Client.
class MyApp : public Owner {
public:
	struct Scenes {
		std::function<void()> enterMainScene;  // makes it anew, which starts the game's flow
		std::function<void()> rebuildMainView; // closes all screens and builds the city again, its first tab selected
	};
	explicit MyApp(Scenes scenes) : scenes_(std::move(scenes)) {}
	~MyApp() { endLife(); }

	void run(bool isDeveloper = false);

	// Reads tables, texts, layouts and styles again when files have changed since the last time, and with
	// refresh builds the main view anew. False: nothing had changed.
	bool callReloadPex4Dev(bool refresh = true);
	void returnToMainScene4Dev();

	void exit() { hasExited_ = true; } // the program ends after this frame
	bool hasExited() const { return hasExited_; }

	// The window has come to the front, or gone from it. The same may be told twice.
	enum class Ground { foreground, background };
	void listenGround(const Owner &owner, std::function<void(Ground)> callback)
	{
		listeners_.emplace_back(owner.life(), std::move(callback));
	}
	void setGround(Ground ground);

private:
	void registerFontModels();
	std::vector<std::string> changedFiles();

	Scenes scenes_;
	bool hasExited_ = false;
	std::map<std::string, std::pair<int64_t, int64_t>> stamps_; // time and size of each file of data
	std::vector<std::pair<Owner::Life, std::function<void(Ground)>>> listeners_;
};

extern MyApp *gApp;

} // namespace game
