/*
 * Turns a material name into a block of parameters and lets callers overwrite them. The
 * constructor looks up the recipe and copies its defaults into a new Dados; the numeric `por`
 * overloads flatten their value to floats and replace one entry. The setters can be const because
 * they write through the shared pointer, so a change shows in every copy. Without Dados the
 * setters do nothing, and the queries answer empty, false or 0.
 */
#include "motor/palco/material.h"

#include <cmath>
#include <cstdio>
#include <set>

#include "motor/palco/gpu.h"
#include "motor/palco/material_interno.h"

Material::Material(std::string_view nome) {
    const auto* receita = receita_de_material(nome);
    if (!receita) {
        static std::set<std::string, std::less<>> avisados;
        if (avisados.emplace(nome).second)
            std::fprintf(stderr, "[palco] unknown material %.*s\n", static_cast<int>(nome.size()),
                         nome.data());
        return;
    }
    dados_ = std::make_shared<Dados>();
    dados_->receita = receita;
    for (const auto& [chave, valores] : receita->padroes) dados_->numeros.emplace(chave, valores);
    // A plain substring search: one of these words anywhere in the source, even inside a longer
    // name, sets the flag.
    for (const std::string_view palavra : {"lugar", "ponto", "u_regiao"})
        if (receita->fonte.find(palavra) != std::string_view::npos) dados_->usa_lugar = true;
}

Material Material::cinza(double forca) {
    static std::map<int, Material> feitos;
    // Strengths are rounded to hundredths for the key: 0.854 gives 85, and the parameter becomes
    // 0.85. The result shares its Dados with this cache, so calling `por` on it changes all equal
    // greys; use `clonar` first.
    const int centesimos = static_cast<int>(std::lround(forca * 100));
    Material& m = feitos[centesimos];
    if (!m) m = Material("cinza").por("forca", centesimos / 100.0);
    return m;
}

Material Material::clonar() const {
    Material m;
    if (dados_) m.dados_ = std::make_shared<Dados>(*dados_);
    return m;
}

const Material& Material::por_numeros(std::string_view nome, std::initializer_list<double> valores) const {
    if (!dados_) return *this;
    // Finds the entry or makes an empty one; the old value is replaced whole, even when its length
    // differs.
    auto& v = dados_->numeros.try_emplace(std::string(nome)).first->second;
    v.clear();
    for (const double n : valores) v.push_back(static_cast<float>(n));
    return *this;
}
const Material& Material::por(std::string_view nome, double v) const { return por_numeros(nome, {v}); }
const Material& Material::por(std::string_view nome, Vec2 v) const { return por_numeros(nome, {v.x, v.y}); }
const Material& Material::por(std::string_view nome, Cor v) const {
    return por_numeros(nome, {v.r, v.g, v.b, v.a});
}
const Material& Material::por(std::string_view nome, const Ret& v) const {
    return por_numeros(nome, {v.x, v.y, v.w, v.h});
}
const Material& Material::por(std::string_view nome, std::span<const Cor> valores) const {
    if (!dados_) return *this;
    auto& v = dados_->numeros.try_emplace(std::string(nome)).first->second;
    v.clear();
    for (const Cor& c : valores) v.insert(v.end(), {c.r, c.g, c.b, c.a});
    return *this;
}
const Material& Material::por(std::string_view nome, const Textura& t) const {
    if (dados_) dados_->texturas.insert_or_assign(std::string(nome), Gpu::com_pagina_propria(t));
    return *this;
}

std::string_view Material::nome() const { return dados_ ? dados_->receita->nome : ""; }
bool Material::usa_lugar() const { return dados_ && dados_->usa_lugar; }

double Material::margem() const {
    if (!dados_ || dados_->receita->nome != "contorno") return 0;
    // A `dist` of 2.5 gives 3 whole pixels. `at` throws without that entry, so this recipe's
    // defaults must supply it.
    return std::ceil(dados_->numeros.at("dist")[0]);
}
