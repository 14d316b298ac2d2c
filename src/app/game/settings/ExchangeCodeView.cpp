/*
 * Sends a typed code to ExchangeCodeCtrl and waits for the answer as a message. The tap itself
 * changes nothing on screen; showResult either names the problem or closes the box.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/ExchangeCodeCtrl.h"
#include "engine/files/TypedText.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

namespace game {

// Where a code is typed. A wrong one stays in its field, and below it stands what is wrong.
class ExchangeCodeView : public touchPanel {
public:
	explicit ExchangeCodeView(Node &layout) : touchPanel(layout)
	{
		constexpr double answerTakes = 0.5; // else a second tap would be a second try
		setHaveTextField(true);
		auto redeem = [this] {
			// Blanks are taken out before the check, so a field with nothing but blanks sends no
			// request.
			std::string code = engine::withoutBlanks(child<EditBox>("inputCode")->getString());
			if (!code.empty())
				ctrl<ExchangeCodeCtrl>().reqRedeem(code);
		};
		child<Button>("btnRedeem")->setClickCallback(redeem, answerTakes);
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_EXCHANGE_CODE_RESULT",
			   [this](const Value &message) { showResult(server::Redeemed(message["result"].toInt())); });
	}
	void showResult(server::Redeemed result)
	{
		using enum server::Redeemed;
		// Only the results listed here keep the box open. Any other number closes it as a success
		// would, so a new kind of refusal needs its entry here.
		const std::map<server::Redeemed, const char *> problems{{unknown, "code_unknown"},
																{notToday, "code_not_today"},
																{hadAlready, "code_had"},
																{tooManyTries, "code_too_many"},
																{ofFriend, "code_of_friend"}};
		if (auto problem = problems.find(result); problem != problems.end())
			setLocalString(child<Label>("labProblem"), i18nt(problem->second));
		else
			closePanel();
	}
};

// SettingMainView opens the box by this string, so the two must stay the same.
const Screen<ExchangeCodeView> exchangeCodeScreen{"ExchangeCodeView"};

} // namespace game
