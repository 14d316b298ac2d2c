#pragma once

#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"

namespace game {

// Somebody whom visits can meet, as a card on a wheel: townsfolk, a partner, or who belongs into prison. Locked ones are dark and
// tell what opens them.
class VisitBuildItem : public View {
public:
	struct Record {
		int64_t id = 0; // the character; 0: a partner wherever he or she is met
		int characterType = 0;
		int64_t partnerID = 0;
		Value unlock, row; // nothing in unlock: locked
		bool isUnlock() const;
	};
	explicit VisitBuildItem(Node &card);
	void init(const Record &record, int index);
	void updateChooseIndex(int index) { child("nodeChoose")->setVisible(index == index_); }
	int getIndex() const { return index_; }
	int64_t getCharacterId() const { return record_.id; }
	void setHandle(std::function<void(int index)> handle) { handle_ = std::move(handle); }

	static int avatarOf(const Record &record); // as the player likes: some townsfolk are there as man and as woman
	static Value nameOf(const Record &record);

private:
	void showPartner(const Record &record);
	Record record_;
	int index_ = 0;
	std::function<void(int index)> handle_;
};

// The wheel of such cards: one is chosen, and fills what stands beside it.
class VisitRoleWheel : public View {
public:
	using Chosen = std::function<void(const VisitBuildItem::Record &record)>;
	explicit VisitRoleWheel(Node &scrollView) : View(scrollView) {}
	void init(const Ref<Node> &card, double margin, Chosen chosen);
	void showRecords(std::vector<VisitBuildItem::Record> records); // who was chosen by place stays so
	void choose(int index);
	void chooseCharacter(int64_t characterID);
	std::vector<Ref<Node>> cards() const;

private:
	Ref<Node> card_;
	double margin_ = 0;
	Chosen chosen_;
	std::vector<VisitBuildItem::Record> records_;
	int selectIndex_ = 1;
};

// A figure as large as the screen has room for; another one fades in.
class VisitFigure : public View {
public:
	explicit VisitFigure(Node &place);
	void show(int avatarID);

private:
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};

} // namespace game
