#!/usr/bin/env bash
# Installs the Debian packages that building, testing and running need and that are missing here.
set -euo pipefail

packages=(
    g++ clang lld libclang-rt-dev cmake ninja-build pkg-config
    libgtk-3-dev libcairo2-dev libpango1.0-dev libharfbuzz-dev libfontconfig-dev libgdk-pixbuf-2.0-dev libcups2-dev zlib1g-dev libicu-dev
    liblua5.4-dev libsqlite3-dev libgtest-dev libgmock-dev libbenchmark-dev
    libhunspell-dev hunspell-en-us
    fonts-dejavu-core fonts-liberation fonts-lohit-deva fonts-noto-color-emoji poppler-utils locales python3 file
)

missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "Installing ${missing[*]}"
as_root=()
[ "$(id -u)" -eq 0 ] || as_root=(sudo)
"${as_root[@]}" apt-get update -qq
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}"
