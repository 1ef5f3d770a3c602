#!/bin/sh
# Renders the songs that are named, or all, into public/assets/tracks, and measures them.
set -e
cd "$(dirname "$0")"
export OMP_NUM_THREADS=1
python3 render.py "$@"
python3 measure.py "$@"
