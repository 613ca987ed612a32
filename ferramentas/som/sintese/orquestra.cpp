/*
 * Reads the instruments from lines of text and plays single notes and drum hits on them. The
 * constructor sorts lines by their first word: a tuned instrument is complete in one line, whereas
 * a drum hit is a heading followed by lines of layers. Playing changes nothing in the orchestra;
 * an unknown instrument, drum or letter throws std::out_of_range, so ask tem or tem_batida first.
 */
#include "ferramentas/som/sintese/orquestra.h"

namespace {

Corda ler_corda(Campos& c) {
    Corda corda;
    // The presence of r decides the kind: with it, as many levels are asked for as there are
    // ratios; without it, the tones follow from the plucking place, dullness and stiffness.
    if (c.tem("r")) {
        corda.razoes = c.exigida("r", 1);
        corda.niveis = c.exigida("amp", corda.razoes.size());
    } else {
        corda.toque = c.exigida("pos", 1).front();
        corda.escuro = c.exigida("queda", 1).front();
        corda.rigidez = c.real("B", 0);
    }
    corda.soa = c.exigida("T", 1).front();
    corda.agudos_morrem = c.real("c", 0);
    // Without cursos there is one string, exactly in tune.
    corda.cursos = c.lista("cursos", {0});
    const auto estalo = c.exigida("estalo", 2);
    corda.estalo = estalo[0], corda.estalo_hz = estalo[1];
    corda.solta = c.exigida("solta", 1).front();
    return corda;
}

Espectro ler_espectro(Campos& c, const std::string& chave) {
    const std::string texto = c.texto(chave);
    Espectro e;
    auto partes = separar(texto, ',');
    if (partes.front() == "serra") e.forma = Espectro::Forma::Serra;
    if (partes.front() == "curva") e.forma = Espectro::Forma::Curva;
    // The name of a form is taken off so that numbers remain; a plain list has no name and keeps
    // its first entry. A form without numbers is an error.
    if (e.forma != Espectro::Forma::Lista) partes.erase(partes.begin());
    for (const auto& p : partes) e.valores.push_back(numero(p, c.lugar()));
    if (e.valores.empty()) throw ErroDeTexto(c.lugar(), chave + "= needs a number");
    return e;
}

Sopro ler_sopro(Campos& c) {
    Sopro s;
    s.suave = ler_espectro(c, "mole");
    s.claro = ler_espectro(c, "claro");
    if (c.tem("corpo"))
        for (const auto& parte : separar(c.texto("corpo"), ',')) {
            const auto r = separar(parte, '/');
            if (r.size() != 3) throw ErroDeTexto(c.lugar(), "corpo= needs centre/gain/width");
            s.corpo.push_back({numero(r[0], c.lugar()), numero(r[1], c.lugar()), numero(r[2], c.lugar())});
        }
    s.corte = c.real("corte", 0);
    s.ataque = c.exigida("a", 1).front();
    s.solta = c.exigida("solta", 1).front();
    const auto vibrato = c.exigida("vib", 3), entra = c.exigida("entra", 2), ar = c.exigida("sopro", 2);
    s.vibrato_hz = vibrato[0], s.vibrato = vibrato[1], s.vibrato_espera = vibrato[2];
    s.entra = entra[0], s.entra_em = entra[1];
    s.ar = ar[0], s.ar_altura = ar[1];
    s.musicos = c.lista("partes", {0});
    return s;
}

}  // namespace

Orquestra::Orquestra(const std::string& arquivo) {
    std::vector<Camada>* batida = nullptr;
    for (const Linha& linha : ler_linhas(arquivo)) {
        auto p = palavras(linha.texto);
        const std::string tipo = p.front();
        if (tipo == "batida") {
            if (p.size() != 3 || p[2].size() != 1)
                throw ErroDeTexto(linha.lugar, "batida needs a drum and a letter");
            // Later lines add their layers through this pointer. Elements of a std::map do not
            // move when others are added, so it stays valid while the maps grow. A hit named twice
            // gathers the layers of both.
            batida = &tambores_[p[1]][p[2][0]];
        } else if (tipo == "corda" || tipo == "sopro") {
            if (p.size() < 2) throw ErroDeTexto(linha.lugar, tipo + " needs a name");
            Campos campos({p.begin() + 2, p.end()}, linha.lugar);
            Afinado& novo = afinados_[p[1]];
            novo.ganho = campos.real("ganho", 1);
            if (tipo == "corda")
                novo.timbre = ler_corda(campos);
            else
                novo.timbre = ler_sopro(campos);
            campos.acabar();
        } else if (batida) {
            batida->push_back(ler_camada(linha));
        } else {
            // Reached only before the first batida; after it, a line of another kind is read as a
            // layer.
            throw ErroDeTexto(linha.lugar, "unknown kind " + tipo);
        }
    }
}

bool Orquestra::tem_batida(const std::string& tambor, char letra) const {
    const auto achado = tambores_.find(tambor);
    return achado != tambores_.end() && achado->second.contains(letra);
}

Estereo Orquestra::nota(const std::string& instrumento, double tecla, double segundos, double forca) const {
    const Afinado& quem = afinados_.at(instrumento);
    Estereo som = std::visit([&](const auto& t) { return t.tocar(frequencia_de(tecla), segundos, forca); },
                             quem.timbre);
    // Strength shapes the tone in tocar and the level here. At 1 the factor is 1; at 0.25 it is
    // 0.4375 * 0.5, about 0.22, before the gain of the instrument.
    const auto ganho = static_cast<float>(quem.ganho * (0.25 + 0.75 * forca) * std::sqrt(forca));
    for (Mono* ouvido : {&som.e, &som.d})
        for (float& x : *ouvido) x *= ganho;
    return som;
}

Mono Orquestra::batida(const std::string& tambor, char letra, int tomada) const {
    // The number of the take is part of the name, so each take gets a seed of its own. It is
    // written as one digit, which holds for 0 to 9.
    const std::string nome = tambor + letra + static_cast<char>('0' + tomada);
    // The last factor runs from 0.98 for take 0 to 1.02 for take 4, with take 2 at 1.
    return tocar_camadas(tambores_.at(tambor).at(letra), *this, semente_de(nome), 1 + 0.01 * (tomada - 2));
}
