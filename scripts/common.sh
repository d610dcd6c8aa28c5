# Shared by ./play, ./check and their like. Whatever these functions say goes to standard error.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

install_missing_packages() {
    if ! command -v dpkg-query >/dev/null; then
        echo "This is not Debian: make sure that what scripts/packages.txt lists is installed." >&2
        return
    fi
    local wanted missing as_root=()
    wanted=$(grep -v '^#' "$root/scripts/packages.txt" | sort)
    missing=$(comm -23 <(echo "$wanted") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -n "$missing" ] || return 0
    echo "Installing:" $missing >&2
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq >&2
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >&2
}

# build game|checked [TARGET...]: "game" is what players get, "checked" has the sanitizers and the tests.
build() {
    local folder=$root/build/$1 checked=OFF
    [ "$1" = game ] || checked=ON
    shift
    mkdir -p "$root/build"
    alone "$root/build/packages" install_missing_packages
    alone "$folder" configure_and_build "$folder" $checked "${@:-all}"
}

configure_and_build() {
    local folder=$1 checked=$2
    shift 2
    # Nothing there yet, or the project has been moved or copied here since.
    if ! [ -f "$folder/build.ninja" ] ||
        ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        rm -f "$folder/build.ninja"  # or after a failure the next try would take the old one
        cmake --fresh -S "$root" -B "$folder" -G Ninja -DHEARTS_CHECKED=$checked --log-level=WARNING >&2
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
