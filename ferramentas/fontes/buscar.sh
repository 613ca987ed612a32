#!/usr/bin/env bash
# Lays the game's type faces into <package>/assets/fontes. Skipped when they are there and this folder is unchanged.
# Usage: buscar.sh <package folder> <folder to work in>
set -euo pipefail

aqui=$(cd "$(dirname "$0")" && pwd)
destino=$1/assets/fontes
trabalho=$2
marca=$(cat "$aqui"/package-lock.json "$aqui"/buscar.sh | sha256sum | cut -c1-16)
[ "$(cat "$destino/.marca" 2>/dev/null || true)" = "$marca" ] && exit 0

mkdir -p "$destino" "$trabalho"
cp "$aqui"/package.json "$aqui"/package-lock.json "$trabalho"/
(cd "$trabalho" && npm ci --ignore-scripts --no-audit --no-fund --silent)

# The packages cut every face into subsets. "latin" holds all of Portuguese and becomes the face itself;
# "latin-ext" (names from other languages) is laid beside it as <face>Ext.ttf.
face() {  # <file in the packages, without subset> <ending> <name in the game>
    local parte nome
    for parte in latin latin-ext; do
        nome=$3$([ "$parte" = latin ] || echo Ext)
        cp "$trabalho/node_modules/$1-$parte-$2.woff2" "$trabalho/$nome.woff2"
        woff2_decompress "$trabalho/$nome.woff2"
        mv "$trabalho/$nome.ttf" "$destino/"
    done
}
face @fontsource-variable/nunito/files/nunito wght-normal Nunito
face @fontsource-variable/pixelify-sans/files/pixelify-sans wght-normal PixelifySans
face @fontsource-variable/cinzel/files/cinzel wght-normal Cinzel
face @fontsource/silkscreen/files/silkscreen 400-normal Silkscreen-Regular

# Signs (arrows, stars, lozenges, swords …) take the colour of the text. Signs that people know as coloured
# pictures are left out of this face, so that the colour face after it shows them.
hb-subset /usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf --output-file="$destino/Simbolos.ttf" \
    --unicodes="2010-2319,231C-23E8,23ED-23EF,23F1-23F2,23F4-25FC,25FF-2613,2616-2647,2654-267E,2680-2692,2694-26A0,26A2-26A9,26AC-26BC,26BF-26C3,26C6-26CD,26CF-26D3,26D5-26E9,26EB-26F1,26F4,26F6-26F9,26FB-26FC,26FE-2704,2706-2709,270C-2727,2729-274B,274D,274F-2752,2756,2758-2763,2765-2794,2798-27AF,27B1-27BE,27C0-2B1A,2B1D-2B4F,2B51-2B54,2B56-2BFF"
cp /usr/share/fonts/truetype/noto/NotoColorEmoji.ttf "$destino/"
cp "$aqui/LEIAME.txt" "$destino/"
echo "$marca" >"$destino/.marca"
