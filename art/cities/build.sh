#!/bin/sh
# Paints the postcards of the circuits into public/assets/cidade, and what drivers see far off into public/assets/visao.
#   build.sh [track id …] [quick]     without a name all eight
set -e
cd "$(dirname "$0")"
nice -n 19 blender -b --factory-startup --python cities.py -- ../../public/assets/cidade "$@"
nice -n 19 blender -b --factory-startup --python horizon.py -- ../../public/assets/visao "$@"
