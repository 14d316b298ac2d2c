/*
 * One form serves both to found an alliance and to change an existing one; which of the two is
 * settled at construction, by whether the player is a member then. onInit fills the widgets from
 * the controller's AllianceInfo, and written() later reads them back as a single table. confirm()
 * has problem() check that table, then either offers the purchase that creates the alliance or
 * passes it to save(), which sends just the fields that differ. Sending doesn't close the box: the
 * success messages do. The badge has no input widget of its own, so its two numbers are kept in
 * flagID_ and patternID_ and change by message.
 */
#include "app/game/allianceView/AllianceCreateView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceRead.h"
#include "app/common/read/shieldedWordsRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/allianceView/AllianceFlagView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/items/purchase.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/files/TypedText.h"
#include "engine/text/TextLayout.h"
#include "engine/widget/EditBox.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<AllianceCreateView> allianceCreateViewScreen{"AllianceCreateView"};

namespace {

// Tags of the entries in dropBoxApply. written() compares the chosen tag with verified to get the
// boolean isVerify, and onInit maps it back.
enum Approval { atOnce = 1, verified };

Value priceOfOne()
{
	return Value::list({ResourceTypeEnum::CRYSTAL, ResourceIDEnum::CRYSTAL, allianceRead::getConsumeResCount()});
}

// Counts the characters that toCharacters yields, not the bytes of the string. The counters and
// the check for a minimum length both use it, so they agree on names outside ASCII.
int64_t lengthOf(const std::string &text)
{
	return int64_t(engine::toCharacters(text).size());
}

} // namespace

AllianceCreateView::AllianceCreateView(Node &layout) : touchPanel(layout), isNew_(!ctrl<AllianceCtrl>().isJoinAlliance())
{
	setHaveTextField(true);
	child("nodeCost")->setVisible(isNew_);
	child("btnConfirm")->setVisible(isNew_);
	child("btnSave")->setVisible(!isNew_);
	createBoxes();
	// Leaves digits only, so "1,500" becomes "1500" and a minus sign can't be typed. The text is
	// written back only if something was removed; a second pass over the result finds nothing more
	// to do.
	child<EditBox>("editboxPowerLimit")->addEditBoxEventListener([](EditBox &box, EditBoxEvent) {
		std::string digits = box.getString();
		if (std::erase_if(digits, [](char c) { return c < '0' || c > '9'; }))
			box.setString(digits);
	});
	child<Button>("btnConfirm")->setClickCallback([this] { confirm(); });
	child<Button>("btnSave")->setClickCallback([this] { confirm(); });
	child<Button>("btnChangeFlag")->setClickCallback([this] { gUIMgr->showBox<AllianceFlagView>({flagID_, patternID_}); });
}

void AllianceCreateView::createBoxes()
{
	child("dropBoxApply")->as<commonDropDownBox>()->initData({{i18nt(810011), atOnce}, {i18nt(810012), verified}});
	std::vector<commonDropDownBox::Entry> languages;
	for (const allianceRead::Language &one : allianceRead::getLanguageList())
		languages.push_back({i18nt(one.text), one.id});
	child("dropBoxLanguage")->as<commonDropDownBox>()->initData(languages);
	for (const char *box : {"dropBoxApply", "dropBoxLanguage"})
		child(box)->as<commonDropDownBox>()->setOpensUpwards(true);
}

// Limits a field and shows how many characters are left: with most = 20 and 5 typed, the label
// says 15. The maximum with 0 keeps the count from going negative if the field holds a longer
// text.
void AllianceCreateView::bindLimit(const char *field, const char *counter, int most)
{
	auto edit = child<EditBox>(field);
	edit->setMaxLength(most);
	auto count = [label = child<Label>(counter), most](EditBox &box, EditBoxEvent) {
		setLocalString(label, i18nt(810092, {{"num", std::max<int64_t>(0, most - lengthOf(box.getString()))}}));
	};
	edit->addEditBoxEventListener(count);
	// Counts once by hand, so that the label is right before the first edit. For that, the field
	// must already hold its text, which is why onInit sets the strings before it binds the limits.
	count(*edit, EditBoxEvent::changed);
}

void AllianceCreateView::onInit(const Args &)
{
	AllianceInfo info = ctrl<AllianceCtrl>().getAllianceInfo();
	child<EditBox>("editboxNewName")->setString(info.allianceName);
	child<EditBox>("editboxNewDesc")->setString(info.describe);
	child<EditBox>("editboxPowerLimit")->setString(std::to_string(info.trophyLimit));
	child("dropBoxApply")->as<commonDropDownBox>()->setChooseTag(info.isVerify ? verified : atOnce);
	// The entries are tagged by language id, but the record holds the language by name, so an
	// existing alliance's language has to be looked up. A new one starts with the system's
	// language.
	child("dropBoxLanguage")
		->as<commonDropDownBox>()
		->setChooseTag(isNew_ ? allianceRead::getSystemLanguageID() : allianceRead::getLanguageIDByName(info.language));
	bindLimit("editboxNewName", "labNameLimit", allianceRead::getNameLimit());
	bindLimit("editboxNewDesc", "labDescLimit", allianceRead::getDescLimit());
	// Must be set before showBadge(), which draws from these two fields.
	flagID_ = info.flagID;
	patternID_ = info.patternID;
	showBadge();
	showCost();
}

void AllianceCreateView::showCost()
{
	auto cost = child<Label>("labCostNum");
	bool isEnough = getResourceOrItemNum(priceOfOne()) >= allianceRead::getConsumeResCount();
	cost->setString(groupThousands(allianceRead::getConsumeResCount()));
	// costColor_ was read from the label at construction, before this line could tint it. Reading
	// it here instead would pick up the warning colour after the first shortage, and the label
	// would never turn back.
	cost->setColor(isEnough ? costColor_ : unaffordable);
}

void AllianceCreateView::onMessageListener()
{
	listen("MESSAGE_ALLIANCE_CREATE_SUCCEED", [this](const Value &) {
		soundAux->playName("sound_alliance_setUp");
		closePanel();
	});
	listen("MESSAGE_ALLIANCE_DATA", [this](const Value &) {
		// isNew_ still tells how the box was opened, even though the player is a member by now.
		// Whoever is editing keeps the form when new data comes in.
		if (!isNew_)
			return;
		gUIMgr->closeByName("ItemBuyTip", true); // another alliance has accepted him meanwhile
		closePanel();
	});
	listen("MESSAGE_ALLIANCE_CHANGE_SUCCEED", [this](const Value &) {
		closePanel();
		ZadaDShowMsgTip(i18nt(810091));
	});
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this](const Value &) { showCost(); });
	listen("MESSAGE_ALLIANCE_BADGE_CHOSEN", [this](const Value &message) {
		flagID_ = message["flagID"].toInt();
		patternID_ = message["patternID"].toInt();
		showBadge();
	});
}

void AllianceCreateView::showBadge()
{
	alliance::showBadge(*child("nodeBadge"), flagID_, patternID_);
}

// The keys must be those of the record that toRecord() makes of AllianceInfo, since save()
// compares the two by key. The values must have the same form as well, hence the language by name
// and the limit as a number.
Value AllianceCreateView::written() const
{
	return Value::table(
		{{"allianceName", child<EditBox>("editboxNewName")->getString()},
		 {"language", allianceRead::getLanguage(child("dropBoxLanguage")->as<commonDropDownBox>()->getSelectTag().toInt())},
		 {"flagID", flagID_},
		 {"patternID", patternID_},
		 {"describe", child<EditBox>("editboxNewDesc")->getString()},
		 {"isVerify", child("dropBoxApply")->as<commonDropDownBox>()->getSelectTag() == verified},
		 {"trophyLimit", Value(child<EditBox>("editboxPowerLimit")->getString()).toInt()}});
}

// What is wrong with the form, as the text of a toast; "": nothing.
std::string AllianceCreateView::problem(const Value &form) const
{
	// Blanks are left out for the check only; the form keeps the name as typed. A name of nothing
	// but blanks thus counts 0 characters. The first problem found is returned, so the order of
	// the checks decides which toast is seen.
	std::string name = engine::withoutBlanks(form["allianceName"].toText());
	if (lengthOf(name) < allianceRead::getNameLowerLimit())
		return i18n(810068, Value::table({{"num", allianceRead::getNameLowerLimit()}}));
	if (shieldedWordsRead::hasShieldedWord(name))
		return i18n(810070);
	// Looks for the word itself, and not just whether there is one, because this toast quotes it.
	if (std::string word = shieldedWordsRead::findShieldedWord(form["describe"].toText()); !word.empty())
		return i18n(810073, Value::table({{"word", word}}));
	// A limit equal to the highest allowed passes; only a greater one is refused.
	return form["trophyLimit"].toInt() > allianceRead::getTrophyLimit() ? i18n(810074) : "";
}

void AllianceCreateView::confirm()
{
	// Comes before the form is read, so a player short of crystals hears of that first, whatever
	// he has written. Changing an existing alliance skips the price altogether.
	if (isNew_ && getResourceOrItemNum(priceOfOne()) < allianceRead::getConsumeResCount())
		return ZadaDShowInsufficientTips(ResourceIDEnum::CRYSTAL, allianceRead::getConsumeResCount());
	Value form = written();
	if (std::string text = problem(form); !text.empty())
		return ZadaDShowMsgTip(text);
	if (!isNew_)
		return save(form);
	// The handler holds its own copy of the form, as it may run after this method has returned.
	// What is created is therefore the table that was checked, not whatever the fields say by
	// then.
	ZadaDShowConditionBuyLimit(*this, {.cost = priceOfOne(),
									   .handler = [form] { ctrl<AllianceCtrl>().create(form); },
									   .msg = i18nt(820006, {{"num", allianceRead::getConsumeResCount()}})});
}

void AllianceCreateView::save(const Value &form)
{
	// Compares with the controller's record as it is now, not with a copy from onInit. If only the
	// limit went from 100 to 200, just {trophyLimit: 200} is sent. With no difference nothing is
	// sent and the box stays open with a toast.
	Value now = toRecord(ctrl<AllianceCtrl>().getAllianceInfo()), changed = Value::table();
	for (auto [field, value] : form.entries())
		if (now[field] != value)
			changed.set(field, value);
	if (changed.empty())
		ZadaDShowMsgTip(i18nt(810090));
	else
		ctrl<AllianceCtrl>().changeInfo(changed);
}

} // namespace game
