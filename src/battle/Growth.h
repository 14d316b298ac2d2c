#pragma once

#include "engine/base/Value.h"

#include <set>

namespace battle {

// Reckons with which heroes a new lord comes to a stage: those he began with and those that joined him, grown by what the
// first victories before it and the chapters' chests have paid, always the weakest next. Where a chapter asks for a lord's level,
// he has won the best stage before it again until he had come so far. To the strong stages he comes later: their rows tell with
// what heroes ("comesWith": {level, positionLv}), after what ./dev month tells.
//
// For who tunes rows; the game itself never asks.
class Growth {
public:
	Growth(); // reads the campaign's rows and what a new lord begins with

	engine::Value partyAt(int stage) const; // {heroInfos [{posID, heroID, level, quality}]}, five at the most
	std::vector<int> stages() const;        // of the campaign, in the order of their chapters
	std::vector<int> eventStages() const;   // of event dungeons, adventures and ranked challenges

private:
	struct Purse;
	void collectBefore(int stage, std::set<int> &stages, std::set<int> &chapters) const;
	void collectChapter(int chapter, std::set<int> &stages, std::set<int> &chapters) const;
	void repeatUntil(int level, const std::set<int> &stages, Purse &purse) const;

	engine::Value sections_, chapters_, levels_, lords_, battles_, start_;
};

} // namespace battle
