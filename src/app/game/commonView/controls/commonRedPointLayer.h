#pragma once

#include "engine/base/Value.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Particles.h"
#include "engine/node/View.h"
#include "engine/text/Label.h"
#include "engine/widget/Widget.h"

namespace game {

// A numbered red dot that the finger pulls off its place. It hangs on like a drop; let go far from home it bursts and the owner
// is told, near home it springs back. It lies over the list whose badge it takes the place of, as large as the screen:
//
//	auto layer = make<Node>()->as<commonRedPointLayer>();
//	layer->initWithData({.number = "7", .sender = button, .callBack = [this](auto &event) { read(event.otherData); },
//						 .autoEnableTouch = true, .mailItem = {row}});
class commonRedPointLayer : public View {
public:
	struct MailItem {
		Ref<Node> itemNode; // its imgNumberBg is the badge in the list
		bool isSet = false;
	};
	struct Event {
		Ref<Widget> sender;
		int eventType; // REDPOINT_VANISH
		MailItem mailItem;
		Value otherData;
	};
	struct Data {
		std::string number = {};
		Ref<Widget> sender = {}; // what is touched
		std::function<void(const Event &)> callBack = {};
		bool autoEnableTouch = false; // else the owner hands the touches on by touchCallBack()
		Value otherData = {};
		MailItem mailItem = {};
	};
	explicit commonRedPointLayer(Node &layer);
	void initWithData(Data data);

	struct Began {
		std::string number;
		Point centerPos; // the badge's middle in the world
		Value otherData = {};
	};
	void touchBegan(const Ref<Widget> &sender, const Began &began);
	void touchCallBack(const Ref<Widget> &sender, TouchPhase phase); // the later phases
	void setNumber(const std::string &number);                       // once there is a dot
	const std::string &getNumber() const { return data_.number; }
	bool isVanish() const; // let go now it would burst
	double homeRadius() const;
	void createGlNode(); // for developers: shows how the drop is made

private:
	void onSenderTouch(size_t badge, TouchPhase phase);
	void createRedPoint(const std::string &number);
	void update();
	void draw();
	struct Meeting { // where the bridge leaves both discs, and what draws its edges in
		Point p1, p2, p3, p4, p5, p6;
		double d = 0;
	};
	std::optional<Meeting> calcMetaBall(double r, double radius) const; // none while one disc lies in the other
	void bridge(double r);
	void drawMeeting();
	void runRedPointAnimation();
	void runVanishAnimation();

	Data data_;                // of the badge that is dragged, or was bound last
	std::vector<Data> badges_; // all that are bound to this layer
	Ref<Node> numberBg_, moving_;
	Ref<Label> labelNumber_;
	Ref<DrawNode> drawing_, diagnosis_;
	Ref<ParticleSystem> effectVanish_;
	Point home_, dragged_;
	bool isNeedDraw_ = false;
};

} // namespace game
