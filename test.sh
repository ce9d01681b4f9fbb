#!/usr/bin/env bash
# Builds everything and runs all tests. They need no display.
source "$(dirname "$0")/scripts/build.sh"
install_packages "$root"/scripts/packages*.txt
leave_root "$@"
build all
exec ctest --test-dir "$root/build" --output-on-failure --parallel 2
