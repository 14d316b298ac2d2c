#pragma once

#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game::alliance {

// The speech bubble in which the steward reads the announcement: it grows with the text up to some rows, then the text can be
// moved. For who may change the announcement, all of it is a button.
class AllianceTalk : public View {
public:
	explicit AllianceTalk(Node &layout);
	void updateView(const Value &title, const Value &text); // plain or deferred; players' texts are no markup
	void updateBtnEditShow(bool mayEdit);
	void setHandle(std::function<void()> edit) { child<Button>("btnEdit")->setClickCallback(std::move(edit)); }

private:
	void showAni();
};

} // namespace game::alliance
