#!/bin/sh
# Draws flags, the game's mark and icons, and the podium blocks.
#   build.sh [flags] [icons] [podium]     without a name all three
set -e
cd "$(dirname "$0")"
public=$(cd ../../public && pwd)
for part in ${@:-flags icons podium}; do
  case $part in
    flags) /usr/bin/python3 flags.py "$public/assets/ui" ;;
    icons) /usr/bin/python3 icons.py "$public" ;;
    podium) nice -n 19 blender -b --factory-startup --python podium.py -- "$public/assets/ui" ;;
    *) echo "unknown part: $part" >&2; exit 2 ;;
  esac
done
