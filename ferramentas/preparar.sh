#!/usr/bin/env bash
# Installs what a fresh machine lacks to build Orvanth. Quick when nothing is missing.
set -euo pipefail

pacotes=(
    # build
    g++ cmake ninja-build ccache lld pkg-config libgtest-dev libgmock-dev libbenchmark-dev
    # machine: pictures, database, sockets, digests
    zlib1g-dev libpng-dev libjpeg-dev libsqlite3-dev libasio-dev libssl-dev libjemalloc-dev
    # client: window, drawing, text, sound, and the software renderer that draws without a display
    libsdl2-dev libepoxy-dev libegl-dev libegl1 libgl1-mesa-dri libgles2
    libfreetype-dev libharfbuzz-dev libopenal-dev libsndfile1-dev librsvg2-dev
    # fonts
    woff2 fonts-noto-color-emoji fonts-symbola libharfbuzz-bin
    # the browser in which the administration page is tested
    chromium
)
# … and what fetches its driver. Node from elsewhere brings it along, and wants no other one.
command -v npm >/dev/null || pacotes+=(npm)

faltam=()
for pacote in "${pacotes[@]}"; do
    dpkg-query -W -f='${Status}' "$pacote" 2>/dev/null | grep -q 'ok installed' || faltam+=("$pacote")
done
if ((${#faltam[@]})); then
    echo "Installing: ${faltam[*]}"
    como_root=()
    [ "$(id -u)" = 0 ] || como_root=(sudo)
    "${como_root[@]}" apt-get update -qq
    DEBIAN_FRONTEND=noninteractive "${como_root[@]}" apt-get install -y -qq --no-install-recommends "${faltam[@]}" >/dev/null
fi
