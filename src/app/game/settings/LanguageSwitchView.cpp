/*
 * Lists the rows of setting_language as buttons and switches to the one tapped. LanguageItem draws
 * a row, while the click is attached by LanguageSwitchView, which has to close itself afterwards.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/base/Errors.h"
#include "engine/widget/Button.h"

namespace game {

namespace {

class LanguageItem : public View {
public:
	using Record = Value; // a row of setting_language
	using View::View;
	void init(const Value &row, int)
	{
		Ref<Button> btnLanguage = child<Button>("btnLanguage");
		// A row without a name shows its language code instead.
		btnLanguage->setTitleText(row["name"].toText(row["language"].toText()));
		// Compared with the upper-case form, so the table must spell its codes that way or no row
		// is marked.
		child("iconChosen")->setVisible(row["language"].toText() == gConfig->getLanguageToUpper());
	}
};

// Chooses the language in which the game speaks. All that is open follows at once.
class LanguageSwitchView : public touchPanel {
public:
	using touchPanel::touchPanel;
	void onInit()
	{
		std::vector<Value> languages;
		for (const Value &row : gConfig->getClientTable("setting_language").items())
			languages.push_back(row);
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(
				cellsOf<LanguageItem>(child("languageItem"), languages, [this](LanguageItem &cell, const Value &row, int) {
					// The code is copied into the callback, because row is only a reference lent
					// for this call and the tap comes later.
					cell.child<Button>("btnLanguage")->setClickCallback([this, language = row["language"].toText()] {
						choose(language);
					});
				}));
	}

private:
	void choose(const std::string &language)
	{
		// Tapping the language already in use only closes the box. Otherwise the switch is made
		// before the controller's request is sent.
		if (language != gConfig->getLanguageToUpper()) {
			engine::guarded([&] { gConfig->setLanguage(language, false, true); });
			ctrl<PlayerBaseCtr>().requrestLanguageClientSyn();
		}
		closePanel();
	}
};
const Screen<LanguageSwitchView> languageSwitchViewScreen{"LanguageSwitchView"};

} // namespace

} // namespace game
