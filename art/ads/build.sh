#!/bin/sh
# Draws the brands' pictures for the boards beside the road into public/assets/ads.
set -eu
cd "$(dirname "$0")/../.."
tool=node_modules/.cache/tools/ads.mjs
npx esbuild art/ads/draw.ts --bundle --platform=node --format=esm --packages=external --log-level=warning --outfile="$tool"
nice -n 19 node "$tool"
