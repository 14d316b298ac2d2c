#pragma once

#include "server/income.h"

#include <map>
#include <optional>
#include <vector>

namespace game {

// Counts collections that the server hasn't confirmed yet, so that each can be shown at once and none is counted twice.
//
// What the server says is taken with the number of the last batch that it has counted. What the player has collected since then
// is subtracted from it: the batch under way, and what has been recorded after it. Only one batch is under way at a time.
// CollectCtrl owns it; it knows neither server nor clock.
class CollectForesight {
public:
	struct Kind { // one kind of income, as the server knows it
		int collectType = 0;
		int64_t times = 0, maxTimes = 0, remainTime = 0;
		int miracleType = 0;  // of the next collection; 0: an ordinary one
		int64_t interval = 1; // seconds for one more time
	};
	struct Uses {
		int64_t count = 0, miracleTimes = 0;
	};
	struct Batch {
		int64_t number = 0;
		std::map<int, Uses> uses; // by type
	};

	void sync(const std::vector<Kind> &kinds, int64_t batch);
	void clear() { *this = {}; }

	bool isKnown(int type) const { return kinds_.contains(type); }
	int64_t times(int type, int64_t now) const; // left
	int64_t maxTimes(int type) const;
	int64_t next(int type, int64_t now) const; // when one more comes; 0: there are enough
	int64_t full(int type, int64_t now) const; // when there will be enough; 0: there are
	int miracleType(int type) const;           // of the next collection, or of one that isn't confirmed
	bool isMiracle(int type) const;            // the next one is

	void use(int type, int64_t count, bool isMiracle, int64_t now);
	Uses unconfirmed(int type) const;
	bool isSettled() const { return !sent_ && recorded_.empty(); }

	std::optional<Batch> take(); // all that is recorded; nothing while another batch is under way
	const std::optional<Batch> &underWay() const { return sent_; }
	// The types of a refused batch, whose uses are given back; what has been recorded since then stays. None when it isn't under
	// way.
	std::vector<int> refuse(int64_t batch);
	void forget(const std::vector<int> &types); // gives back what is recorded, too

private:
	server::CollectTimes at(int type, int64_t now) const;

	std::map<int, Kind> kinds_;
	std::map<int, Uses> recorded_;
	std::map<int, int64_t> began_; // when a full store was first used since the server's last word
	std::optional<Batch> sent_;
	int64_t batch_ = 0; // the last one
};

} // namespace game
