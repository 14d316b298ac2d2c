#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/constdef/GuideDef.h"

namespace game {

// What plays guides and stories. Each is entered where it is built, and GameGuide calls it by its name:
//
//	const GuidePlayer player{"guideStep", [](const ValueList &args) { return flow(...); }};   // guide id, GuideType
//
// "guideStep_auxiliary" gets a feature's table, "PlotPlayer" a plot's id, steps and parameters and puts out its result
// and whether the player jumped out, "VideoPlotPlayer" a video and a guide's step and puts out the latter;
// "preloadPlotRes" and "freedPlotRes" get a plot's id.
struct GuidePlayer {
	using Make = std::function<Tab(const ValueList &arguments)>;
	GuidePlayer(std::string name, Make make);
	~GuidePlayer(); // a test's own; the former one is back then
	GuidePlayer(const GuidePlayer &) = delete;
	static Tab of(const std::string &name, ValueList arguments); // one that nobody has built is told once, and ends at once

private:
	std::string name_;
	Make make_;
};

// Decides which guide runs, so that the kinds of guidance keep out of one another's way (docs/guides.md).
//
// The main guides lead a newcomer in their order; a trigger guide belongs to something that has happened; a mild one only
// reminds, and gives way to both; a customised one is a feature's own. A story is told over any of them. Each is a child, so what
// runs can be seen from its name alone.
//
// mayGuide() is the one answer to who may guide now. The player lets a guide that leads go when he taps beside it or loses a
// battle: it runs on as a mild one. So hasGuide() is true just while he is led, and whoever has something of his own to show him
// asks nothing else.
class GameGuide : public vandoContext {
public:
	STEPS(GameGuide, s1, event)
	using PlotDone = std::function<void(const Value &result)>;

	enum class Say { wait, remind, lead };
	// What a guide may do now, or on the screen where it would show itself. It waits while another one leads, while a story is
	// told, and until a battle is won, but for what it has to say on the battlefield.
	Say mayGuide(int64_t guideID, std::string_view screen = {}) const;
	void letGo(); // by what leads: from now on it only reminds

	bool hasGuide() const { return hasMainStep() || hasTriggerGuide(); } // the player is led
	bool hasGuideOn(std::string_view screen) const;                      // he is led there, or reminded of it
	bool hasMainStep() const { return hasSub("main_step"); }
	bool hasTriggerGuide() const { return hasSub("module_step"); }
	bool hasMildGuide() const { return hasSub("module_mild"); }
	bool hasCustomizeGuide() const { return hasSub("module_customize"); }
	bool hasPlot() const { return hasSub("play_plot"); }
	static bool hasUnwonBattle(); // still fought, or lost

	// --- the main guides
	std::optional<int64_t> getCurMainGuideID() const; // the first that is not finished; none once the last one is
	bool isExistMainGuide() const { return getCurMainGuideID().has_value(); }
	std::optional<int64_t> getMainNextID() const; // after the one that plays
	bool isExistNextGuide() const { return hasMainStep() && getMainNextID(); }
	bool startMain(); // that which is due; false: none is, or it may not lead now
	void stopMain() { stop("main_step"); }
	void finishAllMainGuide();

	// --- the others
	bool startTriggerGuide(int64_t guideID); // false: it doesn't lead now, or there is none
	void stopTriggerGuide() { stop("module_step"); }
	void finishTriggersGuide();
	void startMildGuide(int64_t guideID); // which shows itself as soon as it may
	void stopMildGuide() { stop("module_mild"); }
	void startCustomizeGuide(const Value &tab);
	void stopCustomizeGuide() { stop("module_customize"); }

	void onBattleBegin();
	void checkAllGuide();  // starts whatever is due
	void stopGuide();      // all of them; a story goes on
	void stopPlot();       // of who plays no more: its handler isn't called
	void checkStopGuide(); // before the data goes; a battle's guide stays

	int64_t getPlayGuideID() const { return guideRecordInfo.curPlayID; }
	void setPlayGuideID(int64_t guideID) { guideRecordInfo.curPlayID = guideID; }
	bool isLocalBattleSection(int64_t sectionID) const;
	static bool isGuideClosed(); // developers have switched them off
	static void setGuideClosed(bool isClosed);
	static bool isOpenGuideJump();
	static void setGuideJump(bool isOpen);

	// --- stories. An id, or one for male and one for female players. The handler is always called, without a result when
	// nothing was played; only stopPlot() drops it.
	void startPlot(const Owner &owner, const Value &plotID, PlotDone finishHandle = {});
	void startPlot(const Value &plotID) { startPlot(*this, plotID); }
	void startGenderPlot(const Owner &owner, int64_t id, PlotDone finishHandle = {});
	Tab tabGenderPlot(const Owner &owner, int64_t id, PlotDone finishHandle = {});        // for a child of one's own
	Tab tabPlot(const Value &plotID) { return flow(this, &GameGuide::playPlot, plotID); } // of a guide's own
	Tab tabStartVideoPlot(const std::string &videoName, const Value &guideStep);
	void setupPlotParams(const Value &params) { plotParams_ = params; } // for the next story that plays
	bool checkCanPlayPlotChapter(int64_t plotID) const;                 // it hasn't been seen yet, or may be seen again
	bool checkCanPlayPlot(const Value &plotID) const; // the same for an id or one for either player; false for none
	Tab tabPreloadPlotRes(const Value &plot);         // its pictures, for whoever knows before that it will be told
	void freedPlotRes(const Value &plot) { call("freedPlotRes", GuidePlayer::of("freedPlotRes", {plot})); }

	struct {
		int64_t curPlayID = 0;
	} guideRecordInfo;

private:
	struct Handler {
		Owner::Life owner;
		PlotDone done;
		void operator()(const Value &result) const
		{
			if (done && !owner.expired())
				done(result);
		}
	};
	void s1();
	void onSubStopped(vandoContext &sub) override;
	bool isStoryTold() const; // by whomever
	Flow<Value> playPlot(Context &c, Value plotID);
	Flow<> playGuide(Context &c, int64_t guideID, int type);
	Flow<> playOwnPlot(Context &c, Value plotID, Handler handler);
	std::optional<int64_t> firstUnfinished(std::vector<int64_t> ids) const;

	Value plotParams_;
	Handler plotHandler_;
};

extern GameGuide *gGameGuide;

} // namespace game
