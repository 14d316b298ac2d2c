#pragma once

#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

namespace game::developer {

// A panel over the game that a finger drags by its title and folds up by its arrow. It stands by its upper left corner, and its
// content hangs below: in nodeContent y counts down from 0.
class MovablePanel : public View {
public:
	explicit MovablePanel(Node &on);
	struct Look {
		std::string title;
		Size contentSize{300, 300}; // no wider than the screen
		bool contentVisible = true;
	};
	template <class Panel = MovablePanel> static ViewRef<Panel> add(Node &to, Point at, const Look &look, int z = 100)
	{
		auto node = make<Node>();
		to.addChild(node, z, look.title);
		node->setPosition(at);
		ViewRef<Panel> panel = node->as<Panel>();
		panel->build(look);
		return panel;
	}
	void setPanelContentVisible(bool isVisible);

	const Ref<Node> nodeContent = make<Node>();

	// Pieces for it. They work also while the link to the server is down.
	static Ref<Button> button(Node &to, Point centre, Size size, const std::string &title, std::function<void()> act,
							  const char *picture = "btn_public_29.png", double fontSize = 20);
	static Ref<EditBox> box(Node &to, Point centre, Size size, const std::string &hint,
							std::function<void(const std::string &)> changed = {});
	static Ref<Slider> slider(Node &to, Point centre, Size size, double percent, std::function<void(double percent)> changed);
	static Ref<Sprite> backdrop(Node &to, Size size = {},
								Color color = {}); // behind all, from the lower left corner; else the screen's size

	virtual void build(const Look &look); // once, by add()

protected:
	Size size_; // of the content

private:
	Ref<Node> arrow_;
};

// One with a list of rows that can be tapped, and a field over it.
class MovableList : public MovablePanel {
public:
	using MovablePanel::MovablePanel;
	void setInput(const std::string &hint, std::function<void(const std::string &text)> changed);
	void setRowHeight(double height) { rowHeight_ = height; }
	struct Row {
		std::vector<std::string> cells; // one below each header; without headers one alone
		std::function<void()> tapped;
	};
	void setHeaders(const std::vector<std::pair<std::string, double>> &headers); // titles, and how much of the width each takes
	void show(std::vector<Row> rows, bool scrollsToTop = true);
	void renew(std::function<std::vector<std::string>(int row)> cells); // what is seen, from 0; the rows stay

	void build(const Look &look) override;

private:
	void place();

	Ref<EditBox> input_;
	Ref<Node> header_, row_;
	Ref<ScrollView> view_ = make<ScrollView>();
	ViewRef<commonAutoScrollList> list_;
	std::vector<double> widths_{1};
	double rowHeight_ = 40;
};

// One with what a record holds, as text.
class MovableText : public MovableList {
public:
	using MovableList::MovableList;
	void updateInfo(const Value &record); // nothing: what it shows stays
	void build(const Look &look) override;
};

} // namespace game::developer
