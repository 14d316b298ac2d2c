#pragma once

#include <memory>
#include <utility>

namespace engine {

// Owns a part that its header only names. It is used like std::unique_ptr, whose classes cost every source that reads the
// header a few milliseconds for each part: worth it in the headers that hundreds read.
template <class T> class Hidden {
public:
	Hidden() = default;
	Hidden(std::unique_ptr<T> made) : part_(made.release()) {}
	Hidden(const Hidden &) = delete;
	Hidden &operator=(const Hidden &) = delete;
	~Hidden() { delete part_; }
	void operator=(std::unique_ptr<T> made) { delete std::exchange(part_, made.release()); }
	void reset() { delete std::exchange(part_, nullptr); }

	explicit operator bool() const { return part_; }
	T *get() const { return part_; }
	T *operator->() const { return part_; }
	T &operator*() const { return *part_; }

private:
	T *part_ = nullptr;
};

} // namespace engine
