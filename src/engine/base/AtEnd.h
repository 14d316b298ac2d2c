#pragma once

namespace engine {

// Does something when the block ends, however it ends; in a flow also when that is stopped.
//
//	AtEnd close{[&] { view->closePanel(); }};
template <class F> struct AtEnd {
	explicit AtEnd(F f) : run(f) {}
	~AtEnd() { run(); }
	AtEnd(const AtEnd &) = delete;
	F run;
};

} // namespace engine
