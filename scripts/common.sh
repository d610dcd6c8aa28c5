# Shared by ./play, ./check and their like. Whatever these functions say goes to standard error.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_missing_packages() {
    if ! command -v dpkg-query >/dev/null; then
        echo "This is not Debian: make sure that what scripts/packages.txt lists is installed." >&2
        return
    fi
    local wanted missing
    wanted=$(grep -v '^#' "$root/scripts/packages.txt" | sort)
    missing=$(comm -23 <(echo "$wanted") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] || install_packages $missing
}

install_packages() {
    local as_root
    as_root=$([ "$(id -u)" = 0 ] || command -v sudo || echo false)
    echo "Installing:" "$@" >&2
    # An update doesn't wait for another by itself, and fails if one source of many is gone, as the disc that Debian
    # came on. What counts is whether the packages can be had.
    $as_root sh -c '
        for second in $(seq 60); do lslocks -o PATH | grep -q /apt/lists/lock || break; sleep 1; done
        apt-get update -qq
        DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 install -y --no-install-recommends "$@"
        ' sh "$@" >&2 && return
    echo "Hearts can't be built without these packages. An administrator installs them with: apt-get install" "$@" >&2
    return 1
}

# build game|checked [TARGET...]: "game" is what players get, "checked" has the sanitizers and the tests.
build() {
    local folder=$root/build/$1 checked=OFF
    [ "$1" = game ] || checked=ON
    shift
    if mkdir -p "$folder" 2>/dev/null && [ -w "$folder" ]; then
        alone "$root/build/packages" install_missing_packages
        alone "$folder" configure_and_build "$folder" $checked "${@:-all}"
    elif [ -f "$folder/${1:-}" ]; then  # another user's copy, or a write-protected one
        echo "$folder can't be written, so $1 starts as it was last built." >&2
        install_missing_packages || true
    else
        echo "$folder can't be written: copy the whole project to a folder of your own, and start it there." >&2
        return 1
    fi
}

configure_and_build() {
    local folder=$1 checked=$2
    shift 2
    # Nothing there yet, or the project has been moved or copied here since.
    if ! [ -f "$folder/build.ninja" ] ||
        ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        rm -f "$folder/build.ninja"  # or after a failure the next try would take the old one
        cmake --fresh -S "$root" -B "$folder" -G Ninja -DHEARTS_CHECKED=$checked --log-level=WARNING >&2
    elif ! [ "$folder/assets" -ef "$root/assets" ]; then
        cmake "$folder" --log-level=WARNING >&2  # build/ lies elsewhere by now, and with it the link to assets/
    fi
    cmake --build "$folder" --target "$@" >&2
}

# alone NAME COMMAND...: after whoever does the same at the moment. What is started later doesn't inherit the lock.
alone() {
    (
        flock --nonblock 9 || { echo "Waiting for another build to end." >&2 && flock 9; }
        "${@:2}"
    ) 9>"$1.lock"
}
