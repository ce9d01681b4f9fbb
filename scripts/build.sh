# What run.sh and test.sh share. All that is built lies in build/, as a release.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

# install_packages <list>...: installs what is missing of the packages in these files
install_packages() {
    local missing=() sudo=() package state
    while read -r package; do
        state=$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null || true)
        [ "$state" = installed ] || missing+=("$package")
    done < <(cat "$@" | grep -v '^#')
    [ ${#missing[@]} -gt 0 ] || return 0
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -q
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -q -y --no-install-recommends "${missing[@]}"
    rm -f "$root/build/build.ninja" # CMake looks again for what there is
}

# build <target>
build() {
    # CMake refuses a folder that was renamed or moved since.
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$root/build/CMakeCache.txt" ||
        rm -rf "$root/build"
    [ -f "$root/build/build.ninja" ] ||
        cmake -S "$root" -B "$root/build" -G Ninja -DCMAKE_BUILD_TYPE=Release
    cmake --build "$root/build" --target "$1"
}
