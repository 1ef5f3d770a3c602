#!/bin/sh
# Renders cars and writes their pictures and tables to public/assets/cars, one car after the other.
#   build.sh [car …]     without a name all; a run that was stopped goes on where it was
set -e
cd "$(dirname "$0")"
for car in ${@:-${DRIVERS:?npm run art sets it}}; do
  model=$(cat car.py cabin.py fittings.py letters.py wheels.py aero.py materials.py studio.py grain.py clean.cpp measure.py regions.py solids.py "models/$car.py" | cksum | cut -d' ' -f1)
  work="${TMPDIR:-/tmp}/cars-art/$car-$model"
  nice -n 19 blender -b --python render.py -- "$car" --out "$work"
  /usr/bin/python3 pack.py "$work" "$car"
  /usr/bin/python3 turning.py "$work" "$car"
  /usr/bin/python3 ../sheets.py cars "$car"
done
