#pragma once

#include "app/common/ItemInfo.h"
#include "app/game/gameFlow/ctrl/GameCtrl.h"
#include "engine/base/Fields.h"

namespace game {

// The player's letters.
class MailCtrl : public CtrlBase {
public:
	struct Mail {
		std::string id;
		int mailType = 0;
		int64_t sendTime = 0, expireTime = 0;
		Value reward;
		std::string param;
		bool isRead = false, isTaken = false;
		std::string title, text;
		FIELDS(id, mailType, sendTime, expireTime, reward, param, isRead, isTaken, title, text)

		bool holdsSomething() const { return !isTaken && !reward.empty(); }
		Value getTitle() const, getText() const; // deferred texts of its kind, or somebody's own words
		int getSystemID() const;                 // where it leads; 0: nowhere
	};
	std::vector<Mail> getMails() const { return mails_; } // the newest first
	std::optional<Mail> getMail(std::string_view id) const;
	static std::vector<Value> getAllMailConfigRead(); // kinds {mailType, mailTitle, mailText}
	int countWaiting() const;                         // unread ones, and those with something in them

	void reqRead(const std::string &id);
	void reqReward(const std::string &id); // shows what was in it
	void reqRewardAll();
	void reqDelete(); // what has been read and holds nothing

	void onMessageRegister() override;
	void resetData(bool) override { mails_.clear(); }

private:
	void take(std::vector<Mail> mails);
	std::vector<Mail> mails_;
};

} // namespace game
