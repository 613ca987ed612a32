"use strict";
// Finds a player by the name of a character or by the account's address, and shows one character with all that it
// has. Other files add to a character's page: partesDaFicha.push((dados, refazer) => element).
const partesDaFicha = [];

secao({
  id: "jogadores",
  nome: "Jogadores",
  montar(lugar) {
    const estado = (l) =>
      l.online ? selo("jogando", "bom") : l.apagado ? selo("apagado") : moderar.banido(l) ? selo("banido", "ruim") : haQuanto(l.atualizado);
    const tabela = new Tabela({
      chave: (l) => l.id,
      abrir: (l) => ir("jogadores/" + l.id),
      vazio: "Ninguém com esse nome ou e-mail.",
      colunas: [
        {id: "nome", nome: "Personagem", largura: "minmax(130px, 2fr)", valor: (l) => l.nome},
        {id: "nivel", nome: "Nível", largura: "64px", num: true, valor: (l) => l.nivel},
        {id: "classe", nome: "Classe", valor: (l) => classes[l.classe] || l.classe, larga: true},
        {id: "email", nome: "Conta", largura: "minmax(150px, 2fr)", valor: (l) => l.email || "convidado", larga: true},
        {id: "atualizado", nome: "Visto", largura: "minmax(90px, 1fr)", valor: (l) => (l.online ? Infinity : l.atualizado),
          celula: estado},
      ],
    });
    const procurar = busca("Nome do personagem ou e-mail da conta", () => tentar(buscar));
    const lado = h("aside", {className: "ficha", hidden: true});
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Jogadores"), procurar),
      h("div", {className: "duas"}, tabela.e, lado),
    ]);

    let pedida = 0, classes = {};
    async function buscar() {
      const minha = ++pedida;
      classes = await catalogo.classes();
      const r = await linha.pedir("admin:buscar", {texto: procurar.value});
      if (minha === pedida) tabela.por(r.personagens);  // an older answer never replaces a newer one
    }

    async function abrirFicha(id) {
      lado.hidden = !id;
      lugar.classList.toggle("com-ficha", !!id);
      if (!id) return;
      const r = await linha.pedir("admin:personagem", {id: +id});
      const refazer = () => tentar(() => Promise.all([abrirFicha(id), buscar()]));
      classes = await catalogo.classes();
      const muda = r.character && !r.personagem.apagado;
      por(lado, [cabecalho(r, classes, refazer), muda && edicoes.botoes(r, refazer), partesDaFicha.map((parte) => parte(r, refazer))]);
      lado.scrollTop = 0;
    }

    return {
      async abrir(id) {
        await Promise.all([abrirFicha(id), buscar()]);
        if (!id) procurar.focus({preventScroll: true});
      },
    };
  },
});

function cabecalho({personagem: p}, classes, refazer) {
  const onde = p.pos && (p.pos.mapa || (p.pos.world ? "mundo" : ""));
  const linhas = [
    ["Conta", nome(p.email || "convidado")],
    ["Classe", `${classes[p.classe] || p.classe}, nível ${p.nivel}`],
    ["Diamantes", numero(p.diamantes)],
    ["Lugar", p.pos ? `${onde || "?"} · ${Math.round(p.pos.x / 32)}, ${Math.round(p.pos.y / 32)}` : "—"],
    ["Número", `${p.id} (conta ${p.contaId})`],
  ];
  const mudo = p.mudoAte > Date.now(), banido = moderar.banido(p);
  if (mudo) linhas.push(["Sem falar", `até ${data(p.mudoAte)}${p.mudoMotivo ? ": " + p.mudoMotivo : ""}`]);
  if (banido) linhas.push(["Banido", `${p.banAte ? "até " + data(p.banAte) : "para sempre"}: ${p.banMotivo || "—"}`]);
  return h(
    "div",
    {className: "cabecalho"},
    h("div", {className: "titulo"}, h("h2", {}, nome(p.nome)), p.online && selo("jogando", "bom"),
      p.apagado && selo("apagado", "ruim"),
      mudo && selo("silenciado", "ruim"), banido && selo("banido", "ruim"),
      h("button", {type: "button", className: "fechar", "aria-label": "Fechar", onclick: () => ir("jogadores")}, "×")),
    p.apagado && h("p", {className: "erro"}, "Este personagem foi apagado. Está como era, e nada muda nele."),
    h("dl", {}, linhas.map(([k, v]) => [h("dt", {}, k), h("dd", {}, v)])),
    h("div", {className: "acoes"},
      botao("Registro dele", () => ir(`registro/de/${p.contaId}/${encodeURIComponent(p.nome)}`)),
      mudo
        ? botao("Deixar falar", async () => {
            await moderar.deixarFalar(p.contaId);
            refazer();
          })
        : botao("Silenciar", () => moderar.silenciar(p.contaId, p.nome, refazer)),
      p.online && botao("Desconectar", () => moderar.expulsar(p.id, p.nome, refazer)),
      banido
        ? botao("Desbanir", async () => {
            await linha.pedir("admin:desbanir", {contaId: p.contaId});
            avisar("A conta pode entrar de novo.");
            refazer();
          })
        : botao("Banir", () => moderar.banir(p.contaId, p.nome, refazer), "perigo")),
  );
}

// What a character carries, wears and owns, place by place.
partesDaFicha.push(({personagem: p, character: ch}, refazer) => {
  if (!ch) return h("p", {className: "vazio"}, "Este personagem ainda não entrou no jogo.");
  const vestido = Object.entries(ch.equipment || {}).map(([lugar, c]) =>
    c && {...(typeof c === "string" ? {id: c} : c), meta: ch.equipMeta?.[lugar]});
  const lugares = [
    ["Mochila", ch.inventory, "inventory"],
    ["Equipado", vestido],
    ["Banco", ch.bankItems, "bankItems"],
    ["Baú de casa", ch.houseChest, "houseChest"],
    ["Porão do navio", ch.shipHold, "shipHold"],
    ["Peixes no barco", ch.boatFish, "boatFish"],
    ["Carga", ch.vehicleCargo, "vehicleCargo"],
  ].map(([titulo, coisas, lugar]) => [titulo, (coisas || []).map((c, slot) => c && {...c, lugar, slot}).filter((c) => c?.id)])
    .filter(([, coisas]) => coisas.length);
  const e = h("div", {className: "coisas"},
    h("p", {}, "Ouro: ", h("b", {}, numero(ch.currency?.bronze || 0)), " · no banco: ", h("b", {}, numero(ch.bank || 0))));
  const mostrar = (itens) =>
    lugares.forEach(([titulo, coisas], i) =>
      e.append(h("details", {open: i < 2}, h("summary", {}, titulo, h("b", {}, coisas.length)),
        h("ul", {}, coisas.map((c) => {
          const item = itens[c.id], meta = c.meta || {};
          const raridade = meta.rarity || item?.rarity;
          const texto = `${item?.name || c.id}${meta.mel > 0 ? " +" + meta.mel : ""}`;
          return h("li", {title: c.id}, imagem(item?.icon), nome(texto),
            raridade && h("span", {className: "suave"}, raridade), c.qty > 1 && h("b", {}, "× " + numero(c.qty)),
            c.lugar && !p.apagado && botao("Tirar", () => edicoes.tirar(p, c, texto, refazer), "fino"));
        })))));
  if (lugares.length) catalogo.itens().catch(() => ({})).then(mostrar);
  return e;
});

// What it has done and learnt.
partesDaFicha.push(({character: ch, profsLista, titulosAdmin}) => {
  if (!ch) return null;
  const srv = ch.missoesSrv || {};
  const ids = (feitas) => Object.keys(feitas || {}).filter((id) => feitas[id]);
  const aceitas = srv.aceitas ? ids(srv.aceitas) : (ch.quests || []).map((q) => q.id || q);
  const pagas = srv.pagas ? ids(srv.pagas) : ch.questsDone || [];
  const profs = profsLista.map((p) => [p.name, ch.professions?.[p.id]?.level || 1]).filter(([, nivel]) => nivel > 1);
  const titulos = titulosAdmin.filter((t) => t.tem);
  const parte = (titulo, linhas, quantos = linhas.length) =>
    quantos > 0 && h("details", {}, h("summary", {}, titulo, h("b", {}, numero(quantos))), h("ul", {}, linhas));
  const e = h("div", {className: "coisas"});
  const mostrar = (nomes) => por(e, [
    parte("Missões aceitas", aceitas.map((id) => h("li", {title: id}, nome(nomes[id] || id)))),
    parte("Missões concluídas", pagas.map((id) => h("li", {title: id}, nome(nomes[id] || id)))),
    parte("Profissões", profs.map(([texto, nivel]) => h("li", {}, texto, h("b", {}, "nível " + numero(nivel))))),
    parte("Títulos", titulos.map((t) => h("li", {title: t.desc}, nome(t.titulo), t.usando && selo("usa agora", "bom")))),
  ]);
  catalogo.missoes().catch(() => ({})).then(mostrar);
  return e;
});
