#!/usr/bin/env bash
# The finished game enters the world by itself, drawing without a display: first the world of another game on this
# machine, then, right after that one was killed, the same world on a server of its own.
# Usage: entrar.sh <program>
set -euo pipefail

if [ ! -e "${ORV_PACOTE:-}/mapa/indice.json" ]; then
    echo "ORV_PACOTE names no finished game package"
    exit 77
fi

casa=$(mktemp -d)
trap 'kill -9 $(jobs -p) 2>/dev/null || true; wait; rm -rf "$casa"' EXIT
export XDG_DATA_HOME=$casa SDL_VIDEODRIVER=offscreen ALSOFT_DRIVERS=null
export ASAN_OPTIONS=detect_leaks=0  # the software renderer keeps a little when it ends

entrar() {
    "$1" --autoteste --entrar || {
        cat "$casa"/orvanth/servidor/registro.txt
        exit 1
    }
}
"$1" &
until [ -e "$casa/orvanth/servidor/trava" ]; do sleep 0.05; done
entrar "$1"
kill -9 $!
entrar "$1"
