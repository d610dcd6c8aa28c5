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
    install_missing_packages
    [ -f "$folder/build.ninja" ] ||
        cmake -S "$root" -B "$folder" -G Ninja -DHEARTS_CHECKED=$checked --log-level=WARNING >&2
    cmake --build "$folder" --target "${@:-all}" >&2
}
