#!/usr/bin/env bash
# Makes the picture at the top of the README anew.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/setup.sh
Build release playtest gallery bake
Bake
build/release/playtest --start bench/late-game.json --pictures build/pictures/screens docs/screens.play
build/release/gallery row docs/screens.webp build/pictures/screens/{fight,village,king,weapons}.png
