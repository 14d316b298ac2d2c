#!/usr/bin/env bash
# Makes the pictures of README.md anew. Needs ffmpeg; ./dev has nothing that joins frames.
set -euo pipefail
cd "$(dirname "$0")/../.."
rm -rf build/front
./dev build release kingdom # players' city has no button for developers
build/release/kingdom --play docs/pictures/front.play
join() { # arguments for ffmpeg
	ffmpeg -loglevel error -y "$@"
}
for still in city map; do
	join -i build/front/$still.png -q:v 4 docs/pictures/$still.jpg
done
# Of 60 pictures a second each third one, in the order of their names.
join -framerate 60 -pattern_type glob -i 'build/front/[abcd][0-9]*.png' -vf fps=20 -c:v libwebp_anim -q:v 50 -compression_level 6 -loop 0 \
	docs/pictures/battle.webp
