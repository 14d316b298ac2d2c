/*
 * Samples the device's acceleration on a schedule, hands each sample to named handlers, and lets
 * one of these, the shake detector, call the screens that wait for a shake. Sampler and detector
 * are views on one named layer under the UI root, which the free functions find or create through
 * getInstance(). Adding a handler starts the sampling; a tick that finds no living handler ends
 * it. The detector joins the sampler when its first screen registers and leaves it in unload().
 */
#include "app/common/helpers/shaking.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/ui/UIMgr.h"
#include "engine/base/Log.h"
#include "engine/media/DeviceFacts.h"

namespace game {

namespace {

constexpr const char *layerName = "Panel_Global_physicsShackNode";

// Finds shakes among the samples: a change of so much within so little time.
class ShackModule : public View {
public:
	using View::View;

	void init(const basePanel &target, std::function<void()> fun)
	{
		checkAndClean(target.className());
		extCallBackTbl_.insert(extCallBackTbl_.begin(), {target.life(), target.className(), std::move(fun)});
		if (!isLoaded_)
			load();
	}

	void remove(const std::string &name)
	{
		std::erase_if(extCallBackTbl_, [](const Entry &entry) { return entry.owner.expired(); });
		if (extCallBackTbl_.empty())
			unload();
		else
			checkAndClean(name);
	}

	void unload()
	{
		extCallBackTbl_.clear();
		isLoaded_ = false;
		// Forgetting the last shake lets a screen that registers later hear one without waiting
		// out the pause.
		shakenAt_.reset();
		node.as<shakeOffsetModule>()->delHandl("ShackModule");
	}

private:
	struct Entry {
		Owner::Life owner;
		std::string name;
		std::function<void()> fun;
	};

	void load()
	{
		isLoaded_ = true;
		node.as<shakeOffsetModule>()->addHandl(*this, "ShackModule", [this](const Tilt &tilt) { judgeShack(tilt); });
	}

	void checkAndClean(const std::string &name)
	{
		std::erase_if(extCallBackTbl_, [&](const Entry &entry) { return entry.name == name || entry.owner.expired(); });
	}

	void judgeShack(const Tilt &tilt)
	{
		bool hasLost = std::erase_if(extCallBackTbl_, [](const Entry &entry) { return entry.owner.expired(); }) > 0;
		if (hasLost && extCallBackTbl_.empty()) { // the screens have closed without a word
			unload();
			return;
		}
		constexpr double shackInterval = 2, shackSensitivity = 700, shortest = 50; // seconds; a change a second; milliseconds
		double now = tilt.timestamp * 1000;
		// Nothing is stored during the pause, so the first sample after it is compared with one at
		// least two seconds old and in practice only becomes the new base.
		if (shakenAt_ && now - *shakenAt_ < shackInterval * 1000)
			return;
		double passed = last_ ? now - last_->timestamp * 1000 : 0;
		// At 60 samples a second about every third is used, 50 ms apart; the 0.001 keeps rounding
		// from pushing that third one just under the limit.
		if (last_ && passed < shortest - 0.001)
			return;
		Tilt before = last_.value_or(tilt);
		last_ = tilt;
		// The very first sample has nothing to be compared with and is only kept.
		if (passed <= 0 || device().isDesktop())
			return;
		double x = tilt.x - before.x, y = tilt.y - before.y, z = tilt.z - before.z;
		// A change of 3500 within 50 ms gives 3.5 / 50 * 10000 = 700, the threshold; spread over
		// 100 ms it is only 350.
		double speed = std::sqrt(x * x + y * y + z * z) / 1000 / passed * 10000;
		if (speed < shackSensitivity)
			return;
		log("final speed = " + numberText(speed));
		shakenAt_ = now;
		// Walks a copy, since a callback may register or remove screens; it may also close one
		// that is still to come, hence the second look at the owner.
		for (const Entry &entry : std::vector(extCallBackTbl_))
			if (!entry.owner.expired())
				entry.fun();
	}

	std::vector<Entry> extCallBackTbl_; // the newest first
	bool isLoaded_ = false;
	std::optional<Tilt> last_;
	std::optional<double> shakenAt_; // milliseconds
};

} // namespace

shakeOffsetModule *shakeOffsetModule::getInstance()
{
	Node *panelView = gUIMgr ? gUIMgr->getRoot() : nullptr;
	if (!panelView)
		return nullptr;
	Ref<Node> layer = panelView->childByName(layerName);
	if (!layer)
		panelView->addChild(layer = make<Node>(), 0, layerName);
	return layer->as<shakeOffsetModule>();
}

void shakeOffsetModule::addHandl(const Owner &owner, const std::string &name, Handler fun)
{
	std::erase_if(callBackList_, [&](const Entry &entry) { return entry.name == name; });
	callBackList_.push_back({owner.life(), name, std::move(fun)});
	printList();
	run();
}

void shakeOffsetModule::delHandl(const std::string &name)
{
	// The schedule isn't touched here: if this was the last handler, the next tick stops it.
	log("funName=" + name);
	std::erase_if(callBackList_, [&](const Entry &entry) { return entry.name == name; });
	printList();
}

void shakeOffsetModule::printList() const
{
	std::string names;
	for (const Entry &entry : callBackList_)
		names += " " + entry.name;
	log("self.callBackList" + names);
}

void shakeOffsetModule::run()
{
	if (!sampling_)
		sampling_ = node.schedule([this](double) { caculateShack(); }, interval_);
}

void shakeOffsetModule::stop()
{
	// Setting the handle to 0 is what isOn() and run() go by. The handlers stay in the list, but
	// hear nothing until run() is called again.
	node.unschedule(std::exchange(sampling_, 0));
}

void shakeOffsetModule::setAccelerometerInterval(double seconds)
{
	interval_ = seconds;
	// A running schedule keeps the interval it was started with, so it has to be started anew; a
	// stopped one takes the new interval at its next run().
	if (sampling_) {
		stop();
		run();
	}
}

void shakeOffsetModule::caculateShack()
{
	std::erase_if(callBackList_, [](const Entry &entry) { return entry.owner.expired(); });
	if (callBackList_.empty()) {
		stop();
		return;
	}
	Vec3 held = device().acceleration;
	Tilt tilt{held.x * 1000, held.y * 1000, held.z * 1000, node.getScheduler().now()};
	// A copy again: judgeShack() can take its own handler out of the list while it is being
	// called.
	for (const Entry &entry : std::vector(callBackList_))
		if (!entry.owner.expired())
			entry.fun(tilt);
}

void ZadaDAddShakeOffsetHandl(const Owner &owner, shakeOffsetModule::Handler fun, const std::string &name)
{
	if (auto module = shakeOffsetModule::getInstance())
		module->addHandl(owner, name, std::move(fun));
}

void ZadaDDelShakeOffsetHandl(const std::string &name)
{
	if (auto module = shakeOffsetModule::getInstance())
		module->delHandl(name);
}

void ZadaDShackON(const basePanel &target, std::function<void()> callback)
{
	if (auto module = shakeOffsetModule::getInstance())
		module->node.as<ShackModule>()->init(target, std::move(callback));
}

void ZadaDShackOFF(const basePanel &target)
{
	if (auto module = shakeOffsetModule::getInstance())
		module->node.as<ShackModule>()->remove(target.className());
}
void ZadaDShackOFF()
{
	if (auto module = shakeOffsetModule::getInstance())
		module->node.as<ShackModule>()->unload();
}

} // namespace game
