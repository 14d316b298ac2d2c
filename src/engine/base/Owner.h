#pragma once

#include <memory>

namespace engine {

// Whatever callbacks may belong to: nodes, views, controllers, contexts.
//
// A function that keeps a callback takes its owner first, keeps owner.life() beside the callback and
// asks it before each call; so a callback ends with its owner and nobody has to take it back.
class Owner {
public:
	using Life = std::weak_ptr<const void>;

	Owner() : life_(std::make_shared<char>()) {}
	Owner(const Owner &) = delete;
	Owner &operator=(const Owner &) = delete;
	Life life() const { return life_; }
	bool hasEnded() const { return !life_; }

protected:
	~Owner() = default;
	void endLife() { life_.reset(); }

private:
	std::shared_ptr<const void> life_;
};

// An owner of its own, for callbacks that are to end before the thing that asked for them does.
class Scope : public Owner {
public:
	~Scope() { endLife(); }
};

} // namespace engine
