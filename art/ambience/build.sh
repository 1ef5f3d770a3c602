#!/bin/sh
# Renders the cats, vehicles and birds beside the road and puts them where the game reads them.
# WORK keeps the renders between runs, THREADS says how many cores to use.
set -eu
here=$(cd "$(dirname "$0")" && pwd)
work=${WORK:-$(mktemp -d)}
threads=${THREADS:-2}
nice -n 19 blender -b --factory-startup --python "$here/render.py" -- "$work" --threads "$threads" > "$work.log" || { tail "$work.log"; exit 1; }
nice -n 19 "${PYTHON:-python3}" "$here/pack.py" "$work" "$here/../../public/assets/ambiente"
