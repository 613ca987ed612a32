#!/usr/bin/env bash
# Plays scripts of the robot one after the other, as one player on one device, in a new world. Scripts named
# *_toque.txt are played on a phone, *_outro_aparelho.txt on a computer that does not know the player yet. Joined by
# commas, scripts are played side by side, by as many players, who meet on a server that runs by itself.
# One player's time is counted in frames (--casa), thirty a second: it makes no difference to him how busy the machine
# is. TESTE_CONFIG: makes it a test server. DE_NOVO: a file that names those who had to try twice.
# Whoever plays like this is honest: a server that wrote down any of them as a cheat has a rule that is wrong.
# Usage: jogar.sh <program> <robot> <script>[,<script>...]...
set -euo pipefail

if [ ! -e "${ORV_PACOTE:-}/mapa/indice.json" ]; then
    echo "ORV_PACOTE names no finished game package"
    exit 77
fi
# Players who meet go by the clock, and the map is read beside the frames: who came to grief on a busy machine tries once
# more, in a new world.
if [ -z "${OUTRA_VEZ:-}" ]; then
    export OUTRA_VEZ=1
    "$0" "$@" && exit
    echo "--- once more ---"
    echo "${*:3}" >>"${DE_NOVO:-/dev/null}"
fi
programa=$1 robo=$2
shift 2

casa=$(mktemp -d)
export XDG_DATA_HOME=$casa SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=null
export ASAN_OPTIONS=detect_leaks=0  # the software renderer keeps a little when it ends
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$casa"' EXIT
mundo=(--banco="$casa/mundo.db" ${TESTE_CONFIG:+--teste-config="$TESTE_CONFIG"})

jogar() {  # <script> <where to play>...
    local roteiro=$1 tela=(--tela=1280x720)
    shift
    if [[ $roteiro == *_toque.txt ]]; then
        export ORV_TOQUE=1 ORV_DPR=1.5 ORV_DENSIDADE=1.5
        tela=(--tela=618x1372)
    fi
    [[ $roteiro != *_outro_aparelho.txt ]] || export XDG_DATA_HOME=$casa/outro
    exec "$robo" "$roteiro" --cena=jogo "${tela[@]}" --fotos="${FOTOS:-$casa}" "$@"
}

lado_a_lado() {  # <script>...
    local porta jogadores=()
    "$programa" --servidor --porta=0 --porta-painel=0 "${mundo[@]}" >"$casa/servidor.txt" 2>&1 &
    local servidor=$!
    until porta=$(grep -oP 'na porta \K\d+' "$casa/servidor.txt" 2>/dev/null); do
        kill -0 $servidor || return
        sleep 0.1
    done
    for roteiro in "$@"; do
        export XDG_DATA_HOME=$casa/jogador${#jogadores[@]}
        mkdir -p "$XDG_DATA_HOME"
        (jogar "$roteiro" --servidor-url="ws://127.0.0.1:$porta") &
        jogadores+=($!)
    done
    for jogador in "${jogadores[@]}"; do wait "$jogador" || return; done
}

for juntos in "$@"; do
    if [[ $juntos == *,* ]]; then
        lado_a_lado ${juntos//,/ } || { cat "$casa/servidor.txt"; exit 1; }
    else
        (jogar "$juntos" --casa="$casa/mundo.db" --quadros="${QUADROS:-30}" "${mundo[@]:1}")
    fi
done

if suspeitas=$(grep -aohE 'seguranca:[a-z-]+[^[:cntrl:]]*' "$casa"/mundo.db*); then
    echo "The server suspects an honest player:"
    sort <<<"$suspeitas" | uniq -c
    exit 1
fi
