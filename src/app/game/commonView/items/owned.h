#pragma once

#include "engine/base/Owner.h"

#include <functional>

namespace game {

// The callback for as long as its owner lives; afterwards it does nothing.
template <class R, class... A> std::function<R(A...)> owned(const Owner &owner, std::function<R(A...)> callback)
{
	if (!callback)
		return {};
	return [life = owner.life(), callback = std::move(callback)](A... arguments) -> R {
		if (life.expired())
			return R();
		return callback(std::forward<A>(arguments)...);
	};
}

// A callback together with its owner, for what is kept by somebody who may outlive who gave it: a box, a request.
//
//	gUIMgr->showBox<ItemSellView>({.itemCfgID = id, .confirmHandler = {*this, [this] { sell(); }}});
template <class... A> class OwnedCall {
public:
	OwnedCall() = default;
	OwnedCall(const Owner &owner, std::function<void(A...)> callback) : callback_(owned(owner, std::move(callback))) {}
	explicit operator bool() const { return bool(callback_); }
	void operator()(A... arguments) const // nothing happens without a callback, or when the owner has ended
	{
		if (auto callback = callback_)
			callback(std::forward<A>(arguments)...);
	}

private:
	std::function<void(A...)> callback_;
};

} // namespace game
