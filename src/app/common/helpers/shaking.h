#pragma once

#include "engine/node/View.h"

#include <vector>

// How the player holds his device, and that he shakes it. On a desktop developers hold one: see developer/phone.
namespace game {

class basePanel;

struct Tilt { // in thousandths of standard gravity: x to the device's right, y to its top, z out of its screen
	double x = 0, y = 0, z = 0;
	double timestamp = 0; // seconds by the game's clock
};

// Hands every sample to all who have a name here. It lives in the running scene, and looks only while somebody listens.
class shakeOffsetModule : public View {
public:
	using Handler = std::function<void(const Tilt &tilt)>;
	using View::View;
	static shakeOffsetModule *getInstance(); // null without a scene

	void addHandl(const Owner &owner, const std::string &name, Handler fun); // another one of that name goes
	void delHandl(const std::string &name);
	void setAccelerometerInterval(double seconds);
	void stop();
	bool isOn() const { return sampling_ != 0; }

private:
	struct Entry {
		Owner::Life owner;
		std::string name;
		Handler fun;
	};
	void run();
	void caculateShack();
	void printList() const;

	std::vector<Entry> callBackList_;
	Scheduler::Handle sampling_ = 0;
	double interval_ = 1.0 / 60;
};

void ZadaDAddShakeOffsetHandl(const Owner &owner, shakeOffsetModule::Handler fun, const std::string &name);
void ZadaDDelShakeOffsetHandl(const std::string &name);

// The screen hears of each shake until it closes; two seconds after one the next can come. A screen of the same class takes the
// place of an earlier one.
void ZadaDShackON(const basePanel &target, std::function<void()> callback);
void ZadaDShackOFF(const basePanel &target);
void ZadaDShackOFF(); // for all of them

} // namespace game
