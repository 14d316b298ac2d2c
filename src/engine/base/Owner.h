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

	Owner() = default;
	Owner(const Owner &) = delete;
	Owner &operator=(const Owner &) = delete;
	Life life() const;
	bool hasEnded() const { return ended_; }

protected:
	~Owner() = default;
	void endLife()
	{
		ended_ = true;
		life_.reset();
	}
	bool wasWatched() const { return watched_; } // somebody has kept a callback for it

private:
	mutable std::shared_ptr<const void> life_; // made when first asked for: most owners keep no callback
	bool ended_ = false;
	mutable bool watched_ = false;
};

// An owner of its own, for callbacks that are to end before the thing that asked for them does.
class Scope : public Owner {
public:
	~Scope() { endLife(); }
};

} // namespace engine
