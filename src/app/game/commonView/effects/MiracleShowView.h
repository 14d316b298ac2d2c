#pragma once

#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"

namespace game {

// Light falls from above and a banner tells of a miracle, once or several times. What lies below can be touched meanwhile, and
// it goes by itself. GlobalAniMgr::showMiracleAni() opens it.
class MiracleShowView : public basePanel {
public:
	static constexpr const char *sequence = "MiracleShowView:playAniArray"; // on the UI context
	struct Args {
		int type = 1, count = 1;
		double time = 1.2; // from one to the next
		static Args from(const Value &data) { return {data["type"].toInt(1), data["count"].toInt(1), data["time"].toReal(1.2)}; }
	};
	explicit MiracleShowView(Node &layout);
	void onInit(const Args &args) { playAniArray(args.type, args.count, args.time); }
	void playAniArray(int miracle, int count, double time);

private:
	Flow<> playAll(vandoContext &, int miracle, int count, double time);
	void playOnce(int miracle);

	Scheduler::Handle end_ = 0; // of the last one, also when no more shall follow
};

} // namespace game
