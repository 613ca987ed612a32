#!/usr/bin/env bash
# Plays scripts of the robot one after the other, as one player on one device, against a new server. Scripts named
# *_toque.txt are played on a phone, *_outro_aparelho.txt on a computer that does not know the player yet. Joined by
# commas, scripts are played side by side, by as many players.
# SERVIDOR_ARGS: more for the server.
# Usage: jogar.sh <program> <robot> <script>[,<script>...]...
set -euo pipefail

if [ ! -e "${ORV_PACOTE:-}/mapa/indice.json" ]; then
    echo "ORV_PACOTE names no finished game package"
    exit 77
fi
# A play goes by the clock and by luck: who came to grief on a busy machine tries once more, in a new world.
if [ -z "${OUTRA_VEZ:-}" ]; then
    export OUTRA_VEZ=1
    "$0" "$@" && exit
    echo "--- once more ---"
fi
programa=$1 robo=$2
shift 2

casa=$(mktemp -d)
export XDG_DATA_HOME=$casa SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=null
export ASAN_OPTIONS=detect_leaks=0  # the software renderer keeps a little when it ends

"$programa" --servidor --porta=0 --porta-painel=0 --banco="$casa/mundo.db" ${SERVIDOR_ARGS:-} >"$casa/servidor.txt" 2>&1 &
servidor=$!
trap 'kill $(jobs -p) 2>/dev/null; wait; rm -rf "$casa"' EXIT
until porta=$(grep -oP 'na porta \K\d+' "$casa/servidor.txt"); do
    kill -0 $servidor || { cat "$casa/servidor.txt"; exit 1; }
    sleep 0.1
done

jogar() {
    local roteiro=$1 tela=(--tela=1280x720)
    if [[ $roteiro == *_toque.txt ]]; then
        export ORV_TOQUE=1 ORV_DPR=1.5 ORV_DENSIDADE=1.5
        tela=(--tela=618x1372)
    fi
    [[ $roteiro != *_outro_aparelho.txt ]] || export XDG_DATA_HOME=$casa/outro
    exec "$robo" "$roteiro" --cena=jogo --servidor-url="ws://127.0.0.1:$porta" "${tela[@]}" --fotos="${FOTOS:-$casa}"
}

for juntos in "$@"; do
    jogadores=()
    for roteiro in ${juntos//,/ }; do
        if [[ $juntos == *,* ]]; then
            export XDG_DATA_HOME=$casa/jogador${#jogadores[@]}
            mkdir -p "$XDG_DATA_HOME"
        fi
        (jogar "$roteiro") &
        jogadores+=($!)
    done
    for jogador in "${jogadores[@]}"; do
        wait "$jogador" || {
            cat "$casa/servidor.txt"
            exit 1
        }
    done
    export XDG_DATA_HOME=$casa
done
