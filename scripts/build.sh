# What run.sh and test.sh share. All that is built lies in build/, as a release.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

# Only what installing has noted there may be root's.
foreign=$(find "$root/build" ! -type l ! -name 'install_*.txt' ! -writable -print -quit \
    2>/dev/null || true)
if [ -n "$foreign" ]; then
    echo "Another user has built here. Take it over, and start again:" >&2
    echo "    sudo chown -R $(id -un) '$root/build'" >&2
    exit 1
fi

# apt_install <package>...
apt_install() {
    local sudo=()
    [ "$(id -u)" = 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -q
    "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -q -y --no-install-recommends "$@"
    rm -f "$root/build/build.ninja" # CMake looks again for what there is
}

# install_packages <list>...: installs what is missing of the packages in these files
install_packages() {
    local missing=() package state
    while read -r package; do
        state=$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null || true)
        [ "$state" = installed ] || missing+=("$package")
    done < <(cat "$@" | grep -v '^#')
    [ ${#missing[@]} = 0 ] || apt_install "${missing[@]}"
    # What shows our icons belongs to Qt's library in Debian 12, and is a package of its own since.
    compgen -G "/usr/lib/*/qt6/plugins/imageformats/libqsvg.so" >/dev/null ||
        apt_install qt6-svg-plugins
}

# leave_root <argument>...: after `sudo`, the script goes on as the user who owns this folder,
# who couldn't renew what root has built, nor change pictures that root has saved.
leave_root() {
    local owner
    owner=$(stat -c %u "$root")
    if [ "$owner" = "${SUDO_UID:-}" ] && [ "$owner" != "$(id -u)" ]; then
        exec sudo --preserve-env=CXXFLAGS -u "#$owner" bash "$0" "$@"
    fi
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
