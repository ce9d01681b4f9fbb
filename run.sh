#!/usr/bin/env bash
# Builds the program and starts it, with the picture given.
source "$(dirname "$0")/scripts/build.sh"
install_packages "$root/scripts/packages.txt"
leave_root "$@"
build suite
exec "$root/build/bin/ortv5" "$@"
