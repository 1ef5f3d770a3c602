#!/bin/sh
# Speaks the lines that ship into public/assets/voz; README.md says how to hear the others.
set -e
cd "$(dirname "$0")"
export OMP_NUM_THREADS=1
python3 voices.py --check "$@"
