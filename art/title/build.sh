#!/bin/sh
# Renders the title scene into public/assets: title and title-larga, and title-alta for upright windows.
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
  for layout in wide upright; do
    run scene.py -- "$work" "$work/$layout-back.npy" back layout=$layout scale=0.5 samples=6
    run scene.py -- "$work" "$work/$layout-road.npy" road layout=$layout scale=0.6 samples=4
  done
  run scene.py -- "$work" "$work/wide-cast.npy" cast scale=1.5 samples=6
  for driver in $DRIVERS; do
    run scene.py -- "$work" "$work/upright-$driver.npy" $driver layout=upright scale=1.5 samples=6
  done
fi
for layout in wide upright; do run finish.py -- $layout "$work" ../../public/assets; done
