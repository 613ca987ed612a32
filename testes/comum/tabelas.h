// Small tables of a test's own, written as JSON.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "comum/dados.h"
#include "motor/valores/json.h"

inline Valor j(const std::string& json) {
    const auto v = ler_json(json);
    EXPECT_TRUE(v) << json;
    return v.value_or(Valor());
}
inline void tabela(const char* nome, const char* json) { dados().trocar(nome, j(json)); }
