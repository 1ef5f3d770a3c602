#!/bin/sh
# Renders the driver portraits into public/assets/drivers.
#   build.sh [driver …] [quick]     without a name all six
set -e
cd "$(dirname "$0")"
nice -n 19 blender -b --factory-startup --python portraits.py -- ../../public/assets/drivers "$@"
/usr/bin/python3 ../sheets.py portraits
