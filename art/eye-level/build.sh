#!/bin/sh
# Renders everything into public/assets. WORK keeps the renders between runs, WORKERS says how many threads to use.
set -eu
cd "$(dirname "$0")"
work=${WORK:-$(mktemp -d)}
out=../../public/assets
export WORKERS="${WORKERS:-2}" OMP_NUM_THREADS="${WORKERS:-2}"
blend() { nice blender -b --factory-startup --python "$@" > "$work/log" 2>&1 || { tail "$work/log"; exit 1; }; }
mkdir -p "$work/hoods" "$work/fronts" "$work/rocket" "$work/props" "$out"/visao/props "$out"/cars "$out"/fx
python3 skies.py "$out"/visao
python3 ground.py "$out"/visao
for key in ${DRIVERS:?npm run art sets it}; do blend hood.py -- $key "$work/hoods/$key.png"; done
python3 pack.py "$work"/hoods/*.png "$out"/cars --prefix capo- --quality 90
blend facade.py -- "$work/fronts"
python3 pack.py "$work"/fronts/*.png "$out"/visao --scale 0.5
blend missile.py -- "$work/rocket"
python3 pack.py "$work"/rocket/*.png "$out"/fx --scale 0.5 --crop centre
mkdir -p "$work/launcher"
blend launcher.py -- "$work/launcher"
python3 pack.py "$work"/launcher/muzzo*.png "$out"/cars --scale 0.5 --prefix lancador-
python3 pack.py "$work"/launcher/baia*.png "$out"/cars --scale 0.5
cp baia-capo.json "$out"/cars
blend roadside.py -- "$work/props"
python3 pack.py "$work"/props/*.png "$out"/visao/props --scale 0.5 --crop tight --centred poste grua --table "$out"/visao/props.json
python3 proof.py "$out" "$work/proof.webp"
