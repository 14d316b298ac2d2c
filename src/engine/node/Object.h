#pragma once

#include "engine/base/Owner.h"

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// Base of what the engine makes: nodes, actions, textures, schedulers.
//
// Life and memory are two things. dispose() ends the life: callbacks, children and GL objects go.
// The memory stays as long as a Ref points at it, so calls on an ended object are harmless. An object
// whose last Ref goes during a frame is freed after that frame: its own callback may be running.
class Object : public Owner {
public:
	Object();
	virtual ~Object();

	bool alive() const { return !hasEnded(); }
	void dispose();
	// Counted: a held node outlives its removal from the tree, with its state and callbacks.
	void hold() { holds_++; }
	void release();
	bool isHeld() const { return holds_ > 0; }
	bool isShared() const { return refs_ > 1; }     // more than one Ref points at it
	uint64_t identity() const { return identity_; } // unique for the whole run
	void onDestroyed(const Owner &owner, std::function<void()> callback);

	static int living(); // how many have been made and not yet ended: 0 when a client has gone

protected:
	virtual void onDispose() {}  // once, at the end of the life
	virtual void onReleased() {} // the last hold has gone

private:
	template <class T> friend class Ref;
	friend class Director;
	void addRef() { refs_++; }
	void dropRef()
	{
		if (--refs_ == 0)
			unreferenced();
	}
	void unreferenced();

	int refs_ = 0, holds_ = 0;
	bool buried_ = false; // waits for the end of the frame to be freed
	uint64_t identity_;
	std::vector<std::pair<Life, std::function<void()>>> destroyed_;
};

// Points at an Object and keeps its memory. True while the object lives.
template <class T> class Ref {
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T *object) : object_(object) { add(); }
	Ref(const Ref &other) : Ref(other.object_) {}
	Ref(Ref &&other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
	template <class U, std::enable_if_t<std::is_convertible_v<U *, T *>, int> = 0> Ref(const Ref<U> &other) : Ref(other.get()) {}
	~Ref() { drop(); }
	Ref &operator=(Ref other) noexcept
	{
		std::swap(object_, other.object_);
		return *this;
	}

	explicit operator bool() const { return object_ && object_->alive(); }
	T *get() const { return object_; }
	T *operator->() const { return checked(); }
	T &operator*() const { return *checked(); }
	template <class U> friend bool operator==(const Ref &a, const Ref<U> &b) { return a.get() == b.get(); }
	friend bool operator==(const Ref &a, const T *b) { return a.object_ == b; }
	friend bool operator==(const Ref &a, std::nullptr_t) { return !a.object_; }

private:
	T *checked() const
	{
		if (!object_)
			throw std::logic_error("call through an empty reference");
		return object_;
	}
	void add()
	{
		if (object_)
			const_cast<std::remove_const_t<T> *>(object_)->addRef();
	}
	void drop()
	{
		if (object_)
			const_cast<std::remove_const_t<T> *>(object_)->dropRef();
	}

	T *object_ = nullptr;
};

template <class T, class... Args> Ref<T> make(Args &&...args)
{
	return Ref<T>(new T(std::forward<Args>(args)...));
}

} // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
	size_t operator()(const engine::Ref<T> &ref) const noexcept { return std::hash<T *>()(ref.get()); }
};
