#!/bin/sh
# Renders the title scene into public/assets: title and title-larga.
#   build.sh [finish]     finish: only grade again, from the layers of the last run
# Models and layers stay in TMPDIR; a model is built again when its sources change.
set -e
cd "$(dirname "$0")"
work="${TMPDIR:-/tmp}/title-art"
mkdir -p "$work"
run() { nice -n 19 blender -b --factory-startup --python "$@"; }
if [ "$1" != finish ]; then
  for driver in ${DRIVERS:?npm run art sets it}; do
    for kind in cat car; do
      sources="parts.py ../cats/catlib/*.py ../cats/wardrobe.py"
      [ $kind = car ] && sources="parts.py ../cars/*.py ../cars/models/$driver.py"
      state=$(cat $sources | cksum)
      if [ "$state" != "$(cat "$work/$kind-$driver.state" 2>/dev/null)" ]; then
        run parts.py -- "$work" "$kind-$driver"
        echo "$state" > "$work/$kind-$driver.state"
      fi
    done
  done
  run logo.py -- "$work/logo.exr"
  run scene.py -- "$work" "$work/back.npy" back scale=0.5 samples=6
  run scene.py -- "$work" "$work/road.npy" road scale=0.6 samples=4
  run scene.py -- "$work" "$work/cast.npy" cast scale=1.5 samples=6
fi
run finish.py -- "$work/cast.npy" "$work/road.npy" "$work/back.npy" "$work/logo.exr" ../../public/assets
