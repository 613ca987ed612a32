#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/receitas.h"

namespace arte {

void receitas_dos_marcos(Receitas& r) {
    for (const char* m :
         {"AER_10", "AER_11", "AER_12", "AER_13", "AER_14", "AER_15", "AER_16", "AER_17", "AER_18",
          "AER_19", "AER_20", "KAR_28", "KAR_29", "KAR_30", "KAR_31", "KAR_32", "KAR_33", "KAR_34",
          "KAR_35", "KAR_36", "KAR_37", "KAR_38", "VYR_45", "VYR_46", "VYR_47", "VYR_48", "VYR_49",
          "VYR_50", "VYR_51", "VYR_52", "TRU_60", "TRU_61", "EMP_62", "SOM_70", "SOM_71"})
        r.push_back({.familia = std::string("MARCO_") + m,
                     .categoria = "construcao",
                     .pegada_l = 4,
                     .pegada_a = 2,
                     .desenhar = cada([](int) { return arco_quebrado(); })});
}

}  // namespace arte
