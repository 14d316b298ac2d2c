#include "engine/node/Object.h"

#include "engine/node/Director.h"

#include <atomic>

namespace engine {

namespace {
std::atomic<int> livingCount{0}; // for diagnosis and tests only
std::atomic<uint64_t> lastIdentity{0};
} // namespace

Object::Object() : identity_(++lastIdentity)
{
	livingCount++;
}

Object::~Object()
{
	if (alive()) {
		livingCount--; // onDispose() of the subclasses ran already, or had nothing left to do
		endLife();
	}
}

void Object::dispose()
{
	if (!alive())
		return;
	Ref<Object> self(refs_ > 0 ? this : nullptr); // the end may drop the last reference
	livingCount--;
	endLife();
	onDispose();
	for (auto &[owner, callback] : std::exchange(destroyed_, {}))
		if (!owner.expired())
			callback();
}

void Object::release()
{
	if (holds_ > 0 && --holds_ == 0)
		onReleased();
}

void Object::onDestroyed(const Owner &owner, std::function<void()> callback)
{
	destroyed_.emplace_back(owner.life(), std::move(callback));
}

void Object::unreferenced()
{
	if (hasDirector()) {
		director().bury(this);
		return;
	}
	refs_ = 1; // its own end may take references and give them back
	dispose();
	delete this;
}

int Object::living()
{
	return livingCount;
}

} // namespace engine
