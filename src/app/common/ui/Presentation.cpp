#include "app/common/ui/Presentation.h"

#include "engine/node/Director.h"

namespace game {

Presentation::Playing Presentation::play()
{
	if (Playing running = playing_.lock())
		return running;
	Playing begun(this, // of nothing, it would be taken for none above
				  [this, life = owner_.life()](void *) {
					  if (!life.expired())
						  engine::director().scheduler().after(owner_, 0, [this] { refresh(); });
				  });
	playing_ = begun;
	return begun;
}

void Presentation::refresh()
{
	if (!isPlaying())
		show_();
}

void Presentation::finish()
{
	playing_.reset();
	show_();
}

} // namespace game
