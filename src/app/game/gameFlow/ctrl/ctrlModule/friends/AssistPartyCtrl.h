#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/GuardCtrl.h"

namespace game {

// Help with teams: what the player has asked for, what others have suggested, and whose team he puts together.
//
// Every request ends in a message after the answer; a refused one in none, and no card is sent. A team is a party record as
// HeroPartyCtrl has them, but troopUID means a kind of troop.
class AssistPartyCtrl : public CtrlBase {
public:
	struct Request {
		std::string assistID, desc;
		int teamType = 1, star = 5, replyNum = 0; // replyNum: teams that have been suggested
		std::vector<int> faction;
		int64_t ts = 0;
		FIELDS(assistID, desc, teamType, star, replyNum, faction, ts)
	};
	struct Suggestion {
		Value party;
		std::string userName;
		int64_t helpUID = 0, ts = 0;
		FIELDS(party, userName, helpUID, ts)
	};
	using Suggestions = std::vector<Suggestion>;
	const std::vector<Request> &getAssistList() const { return data_.list; }                 // in no order
	std::optional<Suggestions> getheroTeamListByAssistID(const std::string &assistID) const; // nothing: ask for them

	int getNewNum() const; // teams that have come since the player looked at his requests
	void setAllSeen() const;

	// Whose team is put together, and what he has asked for.
	struct ViewData {
		int64_t playerID = 0;
		int maxStar = 0; // 0: nothing is asked for
		std::vector<int> showFactions;
	};
	void setViewData(const ViewData &view) { view_ = view; }
	void setViewData() { view_ = {}; }
	const ViewData &getViewData() const { return view_; }
	static std::vector<GuardTroopPtr> getGuardCampList(int camp); // kinds of troops beside its heroes, each at its best

	// request: {teamType, star, faction, desc, playerID, player_name, conversationType, targetId}; its card goes into that
	// conversation. MESSAGE_TEAMASSIST_TEAM_ADD
	void requestAddTeamAssist(const Value &request);
	// {assistID, teamType, heroTeam, desc, player_name, target_name, playerID, conversationType, targetId}: the last two as the
	// request has them. ..._INFO_ADD
	void requestAddTeamAssistInfo(const Value &suggestion);
	void requestGetCanEditNum(const std::string &assistID);         // ..._EDITNUM {editNum}
	void requestGetAssistIDTeamInfo(const std::string &assistID);   // ..._TEAMINFO
	void requestUsed(const std::string &assistID, int64_t helpUID); // this one's team has been taken over

	void onMessageRegister() override;
	void resetData(bool) override { data_ = {}; }

private:
	int countReplies() const;
	struct Data {
		std::vector<Request> list;
		std::map<std::string, Suggestions> suggestions;
	};
	Data data_;
	ViewData view_; // whoever set it takes it back
};

} // namespace game
