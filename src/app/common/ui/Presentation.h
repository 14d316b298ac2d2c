#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <memory>

namespace game {

// Keeps a screen at what it shows while something plays that leads to the new state: sparks that fly to a bar, a reward that
// is unpacked. Then it shows what is true, however the playing ended: at its end, stopped, or with its nodes gone.
//
//	Presentation activity{*this, [this] { showActivity(); }};       // a member
//	activity.refresh();                                             // the data has changed: now, or when all has played
//	flySparks(icon, [this, playing = activity.play()] { land(); }); // whatever holds it is playing
class Presentation {
public:
	using Playing = std::shared_ptr<void>;

	Presentation(const engine::Owner &owner, std::function<void()> show) : owner_(owner), show_(std::move(show)) {}
	Playing play(); // show() is called on the frame after the last copy has gone
	bool isPlaying() const { return !playing_.expired(); }
	void refresh();
	void finish(); // shows it at once, whatever still plays

private:
	const engine::Owner &owner_;
	std::function<void()> show_;
	std::weak_ptr<void> playing_;
};

} // namespace game
