#!/bin/sh
# Renders the cockpits, steering wheels, levers and drivers' hands and boots into public/assets/cars, with their tables.
#   build.sh [car …] [cabin] [lever] [wheel] [driver]     without a car all, without a part all; `cabin` renders the lever, too
set -e
cd "$(dirname "$0")"
cars= parts=
for word in "$@"; do
  case $word in
    cabin | lever | wheel | driver) parts="$parts $word" ;;
    *) cars="$cars $word" ;;
  esac
done
run() { nice -n 19 blender -b --factory-startup --python-exit-code 1 --python "$@"; }
/usr/bin/python3 tables.py
for car in ${cars:-${DRIVERS:?npm run art sets it}}; do
  for part in ${parts:-cabin wheel driver}; do
    case $part in
      cabin | lever) run cockpit.py -- "$car" "$part" ;;
      wheel) run wheel.py -- "$car" ;;
      driver) run driver/driver.py -- "$car" ;;
    esac
  done
done
