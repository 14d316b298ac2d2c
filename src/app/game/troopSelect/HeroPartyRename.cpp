/*
 * Shows a panel with one text box in which a party gets its name: onInit puts the present name
 * there, and the confirm button sends the party with the new one through HeroPartyCtrl and closes
 * the panel.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"

namespace game {

// Gives one of the player's parties a name of its own. Without letters it gets its usual one back.
class HeroPartyRename : public touchPanel {
public:
	struct Args {
		int partyType = HeroPartyCtrl::PartyType::CUSTOMIZE, group = 1;
		static Args from(const Value &data)
		{
			return {data["partyType"].toInt(HeroPartyCtrl::PartyType::CUSTOMIZE), data["group"].toInt(1)};
		}
	};
	explicit HeroPartyRename(Node &layout) : touchPanel(layout)
	{
		constexpr int longest = 14;
		setHaveTextField(true);
		inputName->setMaxLength(longest);
		child<Button>("btnConfirm")->setClickCallback([this] { rename(); });
	}
	void onInit(const Args &args)
	{
		args_ = args;
		Value name = ctrl<HeroPartyCtrl>().getPartyName(args.partyType, args.group);
		// A name that is text can be edited in the box. Otherwise it goes through the localized
		// hint, and the box itself stays empty.
		inputName->setString(name.isText() ? name.toText() : "");
		setLocalString(inputName->getHint(), name.isText() ? Value("") : name);
	}

private:
	void rename()
	{
		Value party = ctrl<HeroPartyCtrl>().getParty(args_.partyType, args_.group);
		// A party that doesn't exist yet gets a table with its index, so that the name has
		// somewhere to go.
		if (!party)
			party = Value::table({{"index", args_.group}});
		party.set("partyName", inputName->getString());
		ctrl<HeroPartyCtrl>().reqHeroPartyReset(args_.partyType, args_.group, party);
		closePanel();
	}

	Args args_;
	Ref<EditBox> inputName = child<EditBox>("inputName");
};

const Screen<HeroPartyRename> heroPartyRenameScreen{"HeroPartyRename"};

} // namespace game
