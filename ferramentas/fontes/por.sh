#!/usr/bin/env bash
# Lays the game's type faces into <package>/assets/fontes.
# Usage: por.sh <package folder>
set -euo pipefail

aqui=$(cd "$(dirname "$0")" && pwd)
destino=$1/assets/fontes
mkdir -p "$destino"

# Here they lie as small as can be.
cp "$aqui"/*.woff2 "$destino/"
for face in "$destino"/*.woff2; do woff2_decompress "$face"; done
rm "$destino"/*.woff2
cp "$aqui"/LEIAME.txt "$aqui"/OFL.txt "$destino/"

# Signs (arrows, stars, lozenges, swords …) take the colour of the text. Signs that people know as coloured
# pictures are left out of this face, so that the colour face after it shows them.
hb-subset /usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf --output-file="$destino/Simbolos.ttf" \
    --unicodes="2010-2319,231C-23E8,23ED-23EF,23F1-23F2,23F4-25FC,25FF-2613,2616-2647,2654-267E,2680-2692,2694-26A0,26A2-26A9,26AC-26BC,26BF-26C3,26C6-26CD,26CF-26D3,26D5-26E9,26EB-26F1,26F4,26F6-26F9,26FB-26FC,26FE-2704,2706-2709,270C-2727,2729-274B,274D,274F-2752,2756,2758-2763,2765-2794,2798-27AF,27B1-27BE,27C0-2B1A,2B1D-2B4F,2B51-2B54,2B56-2BFF"
cp /usr/share/fonts/truetype/noto/NotoColorEmoji.ttf "$destino/"
