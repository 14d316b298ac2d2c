#pragma once

#include "engine/node/View.h"

namespace game {

// A partner as a card: bust, name, stars, and how close they are. A tap opens the partner's page. It stands on the piece
// "beautyCard".
class BeautyCard : public View {
public:
	using Record = int64_t; // the partner's id
	explicit BeautyCard(Node &row);
	void init(const int64_t &partnerID, int index = 0);

private:
	int64_t partnerID_ = 0;
};

} // namespace game
