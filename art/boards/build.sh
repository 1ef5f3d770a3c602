#!/bin/sh
# Photographs the boards beside the road as drivers see them, into public/assets/placas. Names of tracks choose some of them.
set -eu
cd "$(dirname "$0")/../.."
nice -n 19 node tools/run.mjs board-photos "$@"
