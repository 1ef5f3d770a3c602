#!/bin/sh
# Renders items, rocket and explosion and puts them where the game reads them.
# WORK keeps the renders between runs, THREADS says how many cores to use.
set -eu
here=$(cd "$(dirname "$0")" && pwd)
work=${WORK:-$(mktemp -d)}
threads=${THREADS:-2}
python=${PYTHON:-python3}
export OMP_NUM_THREADS="$threads"
nice -n 19 blender -b --factory-startup --python "$here/render.py" -- "$work" --threads "$threads" > "$work.log" || { tail "$work.log"; exit 1; }
nice -n 19 "$python" "$here/explosion.py" "$work"
"$python" "$here/pack.py" "$work" "$here/../.."
"$python" "$here/../sheets.py" items "$work"
"$python" "$here/../sheets.py" effects
