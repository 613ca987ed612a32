#!/usr/bin/env bash
# Both halves are one program. Two classes of one name in it take each other's functions and tables, and no compiler says
# so: the game falls over somewhere else.
dobrados=$(awk 'FNR == 1 { oculto = 0; de = "" }
    /^namespace \{/ { oculto = 1 } /^namespace [a-z]/ { de = $2 "::" } /^}  \/\/ namespace/ { oculto = 0; de = "" }
    !oculto && /^(class|struct) [A-Za-z0-9]+( final)?( : .*)? \{/ { print de $2 }' \
    $(find motor comum servidor cliente -name '*.h' -o -name '*.cpp') | sort | uniq -d)
[ -z "$dobrados" ] || { echo "Two classes are called: $dobrados"; exit 1; }
