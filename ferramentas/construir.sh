#!/usr/bin/env bash
# Builds one of the presets in CMakePresets.json. Quiet when all is well; else the compiler has the word.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

registro=$(mktemp)
trap 'rm -f "$registro"' EXIT
echo "Building ($1)…" >&2
if ! { cmake --preset "$1" && cmake --build --preset "$1"; } >"$registro" 2>&1; then
    grep -vE '^\[[0-9]+/[0-9]+\] (Building|Linking)' "$registro" >&2
    exit 1
fi
