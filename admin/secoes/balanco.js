"use strict";
// The tuning desk. Every number in the table can be pressed and changed; a rule changes all that the filter leaves.
// Both are live at once, and both can be undone in the history.
secao({
  id: "balanco",
  nome: "Balanceamento",
  montar(lugar) {
    const alvos = [["monstros", "Monstros"], ["chefes", "Chefes"], ["itens", "Itens"], ["quests", "Missões"], ["classes", "Classes"]];
    // By what each target can be filtered, beside name and level.
    const filtrosDe = {
      monstros: [["cont", "Continente"], ["reg", "Região"], ["cat", "Categoria"]],
      chefes: [["cont", "Continente"]],
      itens: [["uso", "Uso"], ["slot", "Lugar"], ["tipo", "Tipo"], ["cls", "Classe"], ["raridade", "Raridade"]],
      quests: [["cadeia", "Cadeia"], ["npc", "Quem dá"]],
      classes: [["tipo", "Tipo"]],
    };
    let alvo = "monstros", dados = null, filtro = {};
    const tabela = new Tabela({chave: (l) => l.id, colunas: [], vazio: "Nada com esse filtro."});
    const filtros = h("div", {className: "barra filtros"});
    const contagem = h("span", {className: "suave"});
    const lojas = botao("Lojas", () => editarLoja());
    const regra = botao("Mudar todos os filtrados…", () => mudarMuitos(), "ouro");
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Balanceamento"),
        abas(alvos, alvo, (v) => ((alvo = v), (filtro = {}), tentar(buscar))),
        botao("Histórico", () => historico(recarregar))),
      filtros,
      h("div", {className: "barra"}, contagem, lojas, regra),
      tabela.e,
    ]);

    async function buscar() {
      const pedido = alvo;
      por(filtros, []);
      const novos = await linha.pedir("admin:bal:ler", {alvo});
      if (pedido !== alvo) return;  // somebody was faster and chose another one
      dados = novos;
      lojas.hidden = !dados.lojas;
      montarFiltros();
      mostrar();
    }

    function montarFiltros() {
      const um = (chave, rotulo) => {
        const nomes = new Map();
        for (const l of dados.linhas)
          if (l.meta[chave]) nomes.set(String(l.meta[chave]), chave === "reg" ? l.meta.regNome : l.meta[chave]);
        if (nomes.size < 2) return null;
        const opcoes = [...nomes].sort((a, b) => String(a[1]).localeCompare(b[1], "pt-BR", {numeric: true}));
        return escolha([["", rotulo], ...opcoes], filtro[chave] || "", (v) => ((filtro[chave] = v), mostrar()));
      };
      const nivel = (chave, rotulo) =>
        h("input", {type: "number", min: 0, className: "curto", placeholder: rotulo, "aria-label": rotulo,
          value: filtro[chave] ?? "", oninput: (ev) => ((filtro[chave] = ev.target.value), mostrar())});
      const porNome = busca("Nome", (v) => ((filtro.nome = v), mostrar()), 80);
      porNome.value = filtro.nome || "";
      por(filtros, [
        porNome,
        filtrosDe[alvo].map(([chave, rotulo]) => um(chave, rotulo)),
        dados.linhas.some((l) => l.meta.nivel) && [nivel("nivelMin", "Nível de"), nivel("nivelMax", "até")],
      ]);
    }

    // The same rules as the server's, so that what is seen is what a rule will change.
    function passa(l) {
      const t = simples((filtro.nome || "").trim());
      if (t && !simples(l.nome).includes(t) && !simples(l.id).includes(t)) return false;
      for (const [chave] of filtrosDe[alvo])
        if (filtro[chave] && String(filtro[chave]) !== String(l.meta[chave] ?? "")) return false;
      const [de, ate] = [filtro.nivelMin, filtro.nivelMax];
      if (de && !(l.meta.nivel >= +de)) return false;
      return !ate || (l.meta.nivel && l.meta.nivel <= +ate);
    }

    function mostrar() {
      const linhas = dados.linhas.filter(passa);
      contagem.textContent = `${numero(linhas.length)} de ${numero(dados.linhas.length)}`;
      // A column for each field that some row on the screen has.
      const ha = new Set(linhas.flatMap((l) => Object.keys(l.campos)));
      tabela.trocarColunas([
        {id: "nome", nome: "Nome", largura: telefone() ? "150px" : "minmax(360px, 3fr)", valor: (l) => l.nome,
          celula: (l) => h("span", {title: l.id}, l.nome)},
        ...Object.keys(dados.rotulos).filter((c) => ha.has(c)).map((c) => ({
          id: c, nome: curto(dados.rotulos[c]), dica: dados.rotulos[c], largura: `minmax(${Math.max(64, 30 + 8 * curto(dados.rotulos[c]).length)}px, 1fr)`, num: true, valor: (l) => l.campos[c],
          celula: (l) => (c in l.campos ? valorEditavel(l, c) : ""),
        })),
      ]);
      tabela.por(linhas);
    }

    const curto = (rotulo) => {
      const r = rotulo.replace("Atributo ", "").replace("Preço de ", "");
      return r[0].toUpperCase() + r.slice(1);
    };

    function valorEditavel(l, c) {
      const b = h("button", {type: "button", className: "valor", title: "Mudar"}, numero(l.campos[c]));
      b.addEventListener("click", () => {
        const e = h("input", {type: "number", step: "any", value: l.campos[c] ?? "", "aria-label": dados.rotulos[c],
          title: "Enter muda para todos; Esc deixa como está"});
        let fim = false;
        const fechar = async (guardar) => {
          if (fim) return;
          fim = true;
          const novo = e.value === "" ? l.campos[c] : +e.value;
          const deste = alvo, era = l.campos[c], mudou = guardar && novo !== era;
          if (mudou) l.campos[c] = novo;
          e.replaceWith(valorEditavel(l, c));
          if (!mudou) return;
          await tentar(async () => {
            const {linhas} = await linha.pedir("admin:bal:ler", {alvo: deste});
            const antes = numero(linhas.find((x) => x.id === l.id)?.campos[c]);
            await porCima([{onde: `${l.nome}: ${dados.rotulos[c]}`, antes, depois: numero(novo), deOutro: mudouPara(numero(era), antes)}]);
            await linha.pedir("admin:bal:um", {alvo: deste, id: l.id, campo: c, valor: novo});
            avisar(`${l.nome}: ${dados.rotulos[c]} mudou para todos.`);
          });
          await tentar(recarregar);
        };
        e.addEventListener("blur", () => fechar(false));  // only Enter is meant
        e.addEventListener("keydown", (ev) => {
          if (ev.key === "Enter") fechar(true);
          if (ev.key === "Escape") fechar(false);
        });
        b.replaceWith(e);
        e.focus();
        e.select();
      });
      return b;
    }

    // The server's word on what the numbers are now: it rounds, and it holds them within bounds.
    async function recarregar() {
      const alto = tabela.e.scrollTop;
      dados = await linha.pedir("admin:bal:ler", {alvo});
      catalogo.esquecer();
      mostrar();
      tabela.e.scrollTop = alto;
    }

    function mudarMuitos() {
      const campos = Object.entries(dados.rotulos);
      const qual = escolha(campos, (campos.find(([c]) => c !== "nivel") || campos[0])[0]);
      const op = escolha([["mult", "× multiplicar por"], ["soma", "+ somar"], ["definir", "= pôr em"]], "mult");
      const valor = h("input", {type: "number", step: "any", value: 1.1, required: true});
      const previa = h("div", {className: "previa"});
      const pedido = () => ({alvo, campo: qual.value, op: op.value, valor: +valor.value, filtro});
      let vista = 0;
      const ver = async () => {
        const minha = ++vista;
        certo.disabled = true;
        if (valor.value === "") return por(previa, h("p", {className: "vazio"}, "Qual valor?"));
        const r = await linha.pedir("admin:bal:massa", {...pedido(), previa: true});
        if (minha !== vista) return;
        certo.disabled = !r.qtd;
        por(previa, [
          h("p", {}, h("b", {}, numero(r.qtd)), ` de ${numero(r.de)} mudam`, r.qtd > r.exemplos.length ? ", por exemplo:" : ":"),
          h("ul", {}, r.exemplos.map((x) => h("li", {}, nome(x.nome), h("span", {}, numero(x.antes), " → ", h("b", {}, numero(x.depois)))))),
        ]);
      };
      let relogio = 0;
      const depois = () => (clearTimeout(relogio), (certo.disabled = true), (relogio = setTimeout(() => tentar(ver), 250)));
      for (const e of [qual, op, valor]) e.addEventListener("input", depois);
      const {certo} = perguntar("Mudar todos os filtrados", [
        h("div", {className: "barra"}, campo("O que", qual), campo("Como", op), campo("Valor", valor)),
        previa,
      ], "Mudar para todos", async () => {
        const r = await linha.pedir("admin:bal:massa", pedido());
        avisar(`${quantos(r.qtd, "valor mudou", "valores mudaram")} para todos.`);
        await recarregar();
      });
      tentar(ver);
    }

    async function editarLoja() {
      await recarregar();  // another administrator may have changed them
      const porId = new Map(dados.linhas.map((l) => [l.id, l]));
      let itens = [], lidos = [], aberta = "";
      const lista = h("ul", {className: "loja"}), deOutro = h("p", {className: "erro", role: "alert"});
      const qual = escolha(dados.lojas.map((l) => [l.id, l.nome]), dados.lojas[0]?.id, (outra) => tentar(() => trocar(outra)));
      const mostrarLoja = () =>
        por(lista, itens.length
          ? itens.map((id, i) => linhaDeItem({id, nome: porId.get(id)?.nome, preco: porId.get(id)?.campos.preco}, "×",
              () => (itens.splice(i, 1), mostrarLoja())))
          : h("p", {className: "vazio"}, "A loja está vazia."));
      const naLoja = () => dados.lojas.find((l) => l.id === qual.value)?.itens || [];
      const abrirLoja = () => ((aberta = qual.value), (lidos = naLoja()), (itens = [...lidos]), por(deOutro, []), mostrarLoja());
      const trocar = async (outra) => {
        qual.value = aberta;
        if (!igual(lidos, itens)) await certeza("Trocar de loja?", "O que você mudou nesta ainda não foi publicado, e se perde.", "Trocar");
        qual.value = outra;
        abrirLoja();
      };
      const procurar = procurarItem("Item para pôr na loja", (id) => {
        if (itens.includes(id)) throw new Error("A loja já vende isto.");
        itens.push(id);
        mostrarLoja();
      });
      perguntar("O que a loja vende", [campo("Loja", qual), deOutro, lista, procurar], "Publicar", async () => {
        await recarregar();
        const agora = naLoja();
        if (!igual(lidos, agora)) {
          const nomes = (l) => l.map((id) => porId.get(id)?.nome || id).join(", ") || "nada";
          const [saiu, entrou] = soODiferente(lidos, agora);
          [lidos, itens] = [agora, juntar(lidos, itens, agora)];
          por(deOutro, `Outro administrador mudou esta loja enquanto você editava: tirou ${nomes(saiu)}; pôs ${nomes(entrou)}.`);
          mostrarLoja();
          throw new Error("A loja mudou enquanto isso. Confira a lista, e publique de novo.");
        }
        const r = await linha.pedir("admin:bal:loja", {loja: qual.value, itens});
        avisar(`A loja mudou para todos (${r.arquivos.join(", ")}).`);
        await recarregar();
      }).janela.classList.add("larga");
      abrirLoja();
    }

    return {abrir: buscar};  // somebody else may have turned them, and a restart brings others
  },
});

// Nobody can take it back, and it also wipes what was changed since: so both are said first.
async function desfazer(x, depois) {
  const r = await linha.pedir("admin:bal:desfazer", {id: x.id, previa: true});
  const valor = (v) => (v === null ? "nada" : typeof v === "number" ? numero(v)
    : typeof v === "object" ? quantos(Object.keys(v).length, "item", "itens") : String(v));
  perguntar("Desfazer esta mudança?", [
    h("p", {}, h("b", {}, x.titulo)),
    h("p", {}, `${quantos(r.qtd, "valor volta", "valores voltam")} ao que era antes, para todos. Isto não pode ser desfeito.`),
    h("ul", {className: "previa"}, r.exemplos.map((e) =>
      h("li", {}, nome(e.nome), h("span", {}, valor(e.antes), " → ", h("b", {}, valor(e.depois)))))),
    r.perdidas.length > 0 && [
      h("p", {className: "erro"}, "Também se perde o que mudou nos mesmos valores depois:"),
      h("ul", {}, r.perdidas.map((t) => h("li", {}, t))),
    ],
  ], "Desfazer", async () => {
    const feito = await linha.pedir("admin:bal:desfazer", {id: x.id});
    avisar(`${quantos(feito.qtd, "valor voltou", "valores voltaram")} ao que era antes.`);
    await depois();
  }, "perigo");
}

// All that administrators changed in the tables, here or by hand. `depois` runs when something was undone.
function historico(depois) {
  const corpo = h("div", {className: "historico"});
  const ver = async () => {
    const {itens} = await linha.pedir("admin:bal:historico");
    por(corpo, itens.length ? itens.map((x) =>
      h("div", {className: "mudanca" + (x.desfeito && !x.volta ? " desfeita" : "")},
        h("div", {}, h("b", {}, x.titulo), h("span", {className: "suave"}, `${data(x.quando)} · ${x.autor} · ${quantos(x.qtd, "valor", "valores")}`)),
        x.volta ? selo("volta") : x.desfeito ? selo("desfeita") : botao("Desfazer", () => desfazer(x, () => Promise.all([ver(), depois()])))))
      : h("p", {className: "vazio"}, "Nada mudou até agora."));
  };
  perguntar("Histórico", corpo, "Fechar").janela.classList.add("larga");
  tentar(ver);
}
