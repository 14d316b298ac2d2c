#pragma once

namespace game {

// Over everything while the server looks for an opponent; it finds nobody at once, and the screens ask again.
class MatchingSign {
public:
	void show(bool isOn);
	bool isOn() const { return isOn_; }
	static bool givesUp(int attempts); // so many are enough: the player is told

private:
	bool isOn_ = false;
};

} // namespace game
