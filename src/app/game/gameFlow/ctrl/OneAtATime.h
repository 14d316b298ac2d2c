#pragma once

#include "app/game/gameFlow/ctrl/CtrlBase.h"

#include <utility>

namespace game {

// Base of a controller that makes requests one after the other, since people double-click: a second tap before the answer is no
// other wish.
//
//	class SkinCtrl : public OneAtATime<CtrlBase> {
//	requestAlone("skinWear", asked, [](const Value &) { send("MESSAGE_SKIN_UNLOCK"); });
//
// Each ends by itself: with its answer, also one that comes after a healed link, with a refusal, or on the way to the login. So
// resetData(), which a broken link brings about as well, leaves it alone.
template <class Base> class OneAtATime : public Base {
public:
	bool isAsking() const { return isAsking_; }

protected:
	// As request(), but nothing while another one of these is open.
	void requestAlone(std::string_view name, const Value &message, std::function<void(const Value &content)> done = {},
					  std::function<void(int code)> refused = {})
	{
		if (std::exchange(isAsking_, true))
			return;
		auto answered = [this](auto then) {
			return [this, then = std::move(then)](const auto &answer) {
				isAsking_ = false; // before others hear of it, who may ask for more
				if (then)
					then(answer);
			};
		};
		this->request(name, message, answered(std::move(done)), answered(std::move(refused)));
	}

private:
	bool isAsking_ = false;
};

} // namespace game
