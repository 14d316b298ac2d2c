#pragma once

#include "app/common/tabMachine/vandoContext.h"
#include "app/common/ui/basePanel.h"
#include "engine/base/Claim.h"

namespace game {

// Something that is played in place of the city: a battle, a duel, a small game. Its class enters itself in its .cpp:
//
//	const Playable<TinyGemMatch> tinyGemMatchEntry{"TinyGemMatch"};
class Play : public vandoContext {
public:
	virtual void BeginPlay(const Value &data) = 0;
	virtual void StopPlay(const Value & /*data*/) { stop(); } // before its end: leaves it tidily
	// Whoever closes its screen past it, ends it: it would play on for nobody. Where the player is then is theirs to say.
	void endWith(const ViewRef<basePanel> &screen);

	using Make = Tab (*)();
	static std::map<std::string, Make, std::less<>> &all() // filled before main(), never changed after
	{
		static std::map<std::string, Make, std::less<>> makers;
		return makers;
	}
};

template <class T> struct Playable {
	explicit Playable(std::string name, Place place = Place::current())
	{
		claim("play", name, place);
		Play::all().emplace(std::move(name), [] { return Tab::of<T>(); });
	}
};

// Hosts what is played: at most one of each kind, and a battle alone.
class gamePlay : public vandoContext {
public:
	STEPS(gamePlay, event)

	template <class T = Play> Ref<T> getPlay(std::string_view name) const { return getSub<T>(name); } // null: it doesn't run
	bool getIsGameplayBattle() const; // a battle or a small game; not a duel or a hunt

	// "GameBattle" as the child "battle". It gets the data when it enters.
	Ref<Play> createNewBattle(const Value &battleData);
	void enterBattle(const Value &battleData);
	void stopBattle(bool isEnterBattle = false); // true: for the next one

	void enterHuntBattle() { startPlay("huntBattle", {}); }
	void stopHuntBattle() { stopPlay("huntBattle", {}); }
	void startBattle_Duel(const Value &data) { startPlay("DuelBattle", data); }
	void stopBattle_Duel(const Value &data) { stopPlay("DuelBattle", data); }
	void startTinyGame_TinyGemMatch(const Value &data) { startPlay("TinyGemMatch", data); }
	void stopTinyGame_TinyGemMatch(const Value &data) { stopPlay("TinyGemMatch", data); }
	void startTinyGame_TinySaveDog(const Value &data) { startPlay("TinySaveDog", data); }
	void stopTinyGame_TinySaveDog(const Value &data) { stopPlay("TinySaveDog", data); }

	// The city's screen, and what it does when it comes.
	void enterCityView(const ViewRef<basePanel> &cityView, const Tab &tabEnter);
	void leaveCityView();
	ViewRef<basePanel> getCityView() const { return cityView_; }

private:
	Ref<Play> make(const std::string &name, const std::string &className);
	void startPlay(const std::string &name, const Value &data);
	void stopPlay(const std::string &name, const Value &data);

	ViewRef<basePanel> cityView_;
};

extern gamePlay *gGamePlay;

bool isFighting(); // whoever plays a battle, a duel, a hunt or a small game hears of other things afterwards

} // namespace game
