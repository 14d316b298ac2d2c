#pragma once

#include "app/common/tabMachine/Tab.h"
#include "app/common/ui/basePanel.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ProgressBar.h"

namespace game {

// What it keeps: who played last, as what name, and on which server.
inline constexpr const char *userNameSetting = "System:LoginView:UserName-string";
inline constexpr const char *lordNameSetting = "System:LoginView:LordName-string"; // nothing: he knows only the one above
inline constexpr const char *serverSetting = "System:LoginView:SvrTag-integer";
inline constexpr const char *placeSetting = "System:LoginView:Place-string"; // "host:port"; "": the client's own

// The first screen: shows how the start and the login go on, and hands the player into the game.
//
// The root flow drives it. Developers choose here who they are and on which server they play; after a login
// that nobody came out of, the player can try again.
class QXLoginView : public basePanel {
public:
	explicit QXLoginView(Node &layout);

	void startUpdate();
	void endUpdate();
	void preInitEnd() { showVersion(); }
	void startGame(); // the login may begin
	void startLogin();
	void setFlowStep(const std::string &flowName, const Value &cfg = {}); // a key of LoginFlowConfig; cfg {pro, tip}
	// From one step of the login to the next the bar may go on: 1 from the maker's login to the link, then to the proof of who he
	// is, to his data, to the end. Share: 0 to 1 of the way. Nothing while another step is under way.
	void loadWhenTheRightRange(int rangeId, double share);
	void onRestore() override; // waits for what comes next
	void enterGame();
	void offerAgain(int reason);                        // nobody has logged in; the id of a text
	std::string offerAnother(const std::string &taken); // in place of a name that the game itself has found; "": he has typed it

	// Waits until the player has said who he is: {ip, port, lang, account}.
	TabOf<Value> tabGetDevLoginInfo(const std::string &name, int serverTag, int languageTag);

private:
	void onResize() override;
	enum class Part { none, progress, start, again };
	void show(Part part);
	void showProgress(double percent, const std::string &tip);
	void glideTo(double percent);
	void showVersion();
	void showNextHint();
	void chooseServer(int tag);
	void chooseLanguage(int tag);
	void showOffer();
	void greet(const std::string &name);
	std::string place() const;
	std::string former() const;
	std::string account() const;
	Value answer();

	Ref<Node> nodeStart = child("nodeStart"), nodeProgress = child("nodeProgress"), nodeAgain = child("nodeAgain");
	Ref<ProgressBar> barProgress = child<ProgressBar>("barProgress");
	Ref<Label> txtTip = child<Label>("txtTip"), txtPercent = child<Label>("txtPercent"), txtHint = child<Label>("txtHint"),
			   txtVersion = child<Label>("txtVersion");
	Ref<EditBox> editAccount = child<EditBox>("editAccount");
	Ref<Button> btnServer = child<Button>("btnServer"), btnLanguage = child<Button>("btnLanguage");
	Value server_, language_; // rows of their tables
	struct {
		std::string account, name; // for somebody who types none: of who was here last, or a new one. name "": he doesn't know it
	} offered_;
	bool asksName_ = true;
	int draws_ = 0;                       // of names that others had already
	std::optional<std::string> entering_; // who has said who he is
	int hint_ = 0;
	double reached_ = 0; // where the bar glides to
};

} // namespace game
