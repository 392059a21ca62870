#!/usr/bin/env bash
# Installs the Debian packages that building, testing and running need and that are missing here.
set -euo pipefail

packages=(
    g++ clang clang-format lld llvm libclang-rt-dev cmake ninja-build pkg-config
    libgtk-3-dev libcairo2-dev libpango1.0-dev libharfbuzz-dev libfontconfig-dev libgdk-pixbuf-2.0-dev
    librsvg2-common heif-gdk-pixbuf webp-pixbuf-loader # pictures that GdkPixbuf doesn't read by itself
    libcups2-dev zlib1g-dev libicu-dev
    liblua5.4-dev libsqlite3-dev libgtest-dev libgmock-dev libbenchmark-dev
    libhunspell-dev hunspell-en-us
    fonts-dejavu-core fonts-liberation fonts-lohit-deva fonts-noto-color-emoji poppler-utils locales file
    catdoc hunspell tidy python3 python3-olefile # other programs that tests ask
    xvfb xauth xdotool                           # real windows, and a user for them
)

missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

as_root=()
if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then
        echo "Packages are missing. As root, run: apt-get install --no-install-recommends ${missing[*]}" >&2
        exit 1
    fi
    as_root=(sudo)
fi
echo "Installing ${missing[*]}"
"${as_root[@]}" apt-get update -qq
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
