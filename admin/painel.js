"use strict";
// The frame around the sections: signing in, the menu, and which section is open. The address names it, so that the
// browser's back button works: "#jogadores/12".
//
// To add a section, write a file in secoes/, name it in index.html, and call there:
//
//   secao({id: "passe", nome: "Passe", montar(lugar) { …; return {abrir(resto) {…}, fechar() {…}}; }});
//
// `montar` fills the place once, when the section is opened for the first time; `abrir` runs at every opening with
// what stands behind the slash. Nothing is asked of the server before: all requests share one allowance. A section in
// which work may wait that the server does not have also gives `pendente() {…}`: the browser asks before it is lost.
const secoes = [];
const secao = (s) => secoes.push(s);

const MARCAS_A_CADA_MS = 15000;
const painel = {lugares: new Map(), aberta: null};

const ir = (endereco) => (location.hash = "#" + endereco);

function abrirPainel() {
  const entrada = telaDeEntrada();
  painel.menu = h("nav", {"aria-label": "Seções"});
  painel.meio = h("main");
  painel.quem = h("span", {className: "quem"});
  const moldura = h(
    "div",
    {className: "moldura", hidden: true},
    h("header", {}, h("strong", {className: "marca"}, "Orvanth"), painel.menu, h("footer", {}, painel.quem,
      botao("Sair", () => linha.sair(), "fino"))),
    painel.meio,
  );
  const caiu = h("div", {className: "caiu", hidden: true}, "Sem conexão com o servidor. Tentando de novo…");
  por(document.body, [caiu, entrada, moldura]);
  por(painel.menu, secoes.map((s) => h("a", {href: "#" + s.id}, s.nome, h("b", {hidden: true}))));

  setInterval(() => document.hidden || marcarMenu().catch(() => {}), MARCAS_A_CADA_MS);

  linha.aoMudar = (pronto) => {
    const ligado = linha.ws.readyState === WebSocket.OPEN;
    caiu.hidden = ligado;
    // A line that breaks for a moment leaves what is on the screen.
    if (!pronto && !ligado && !moldura.hidden) return;
    entrada.hidden = pronto;
    moldura.hidden = !pronto;
    if (pronto) {
      painel.quem.textContent = linha.conta.email;
      painel.quem.title = linha.conta.email;
      mostrarSecao();
      tentar(marcarMenu);
    }
  };
  addEventListener("hashchange", () => {
    entrada.rotular();
    mostrarSecao();
  });
  addEventListener("beforeunload", (ev) => {
    if (document.querySelector(".mexida") || [...painel.lugares.values()].some((l) => l.pendente?.())) ev.preventDefault();
  });
  // A number that somebody has just typed does not follow the wheel.
  addEventListener("wheel", ({target: e}) => e.type === "number" && e === document.activeElement && e.blur(),
    {capture: true, passive: true});
  linha.abrir();
}

function mostrarSecao() {
  if (!linha.conta) return;
  const [id, ...resto] = location.hash.slice(1).split("/");
  const s = secoes.find((x) => x.id === id) || secoes[0];
  let lugar = painel.lugares.get(s);
  if (!lugar) {
    const e = h("section", {id: "secao-" + s.id});
    lugar = {e, ...s.montar(e)};
    painel.lugares.set(s, lugar);
    painel.meio.append(e);
  }
  if (painel.aberta && painel.aberta !== lugar) painel.aberta.fechar?.();
  painel.aberta = lugar;
  for (const outro of painel.lugares.values()) outro.e.hidden = outro !== lugar;
  secoes.forEach((x, i) => {
    const a = painel.menu.children[i];
    if (x === s) a.setAttribute("aria-current", "page");
    else a.removeAttribute("aria-current");
    if (x === s) a.scrollIntoView({block: "nearest", inline: "center"});
  });
  document.title = s.nome + " · Orvanth";
  tentar(() => lugar.abrir?.(decodeURIComponent(resto.join("/"))));
}

// Whatever is open, the menu tells where work waits.
async function marcarMenu() {
  if (!linha.conta) return;
  const r = await linha.pedir("admin:marcas");
  contarNoMenu("denuncias", r.denunciasAbertas);
  contarNoMenu("reportes", r.reportesAbertos);
  contarNoMenu("backups", r.semBackup ? "!" : 0);
}

// A small number beside a section's name: work that waits there.
function contarNoMenu(id, n) {
  const b = painel.menu.children[secoes.findIndex((s) => s.id === id)].querySelector("b");
  b.hidden = !n;
  b.textContent = n;
}

// Who is to be an administrator opens a link that the server's log tells: "#cadastro/CODE" makes his account,
// "#entrar/CODE" raises the one that he has.
function telaDeEntrada() {
  const convite = () => location.hash.match(/^#(cadastro|entrar)\/(.+)/) || [];
  const nova = () => convite()[1] === "cadastro";
  const email = h("input", {type: "email", name: "email", autocomplete: "username", required: true});
  const senha = h("input", {type: "password", name: "senha", required: true});
  const titulo = h("p", {className: "suave"});
  const erro = h("p", {className: "erro", role: "alert"});
  const entrar = h("button", {type: "submit", className: "botao ouro"});
  const forma = h(
    "form",
    {className: "entrada", hidden: true},
    h("h1", {}, "Orvanth"),
    titulo,
    campo("E-mail", email),
    campo("Senha", senha),
    erro,
    entrar,
  );
  forma.addEventListener("submit", async (ev) => {
    ev.preventDefault();
    entrar.disabled = true;
    erro.textContent = "";
    try {
      const codigo = convite()[2];
      await (nova() ? linha.cadastrar(email.value, senha.value, codigo) : linha.entrar(email.value, senha.value, codigo));
      if (codigo) ir(secoes[0].id);
      senha.value = "";
    } catch (e) {
      erro.textContent = e.message;
    }
    entrar.disabled = false;
  });
  forma.rotular = () => {
    senha.autocomplete = nova() ? "new-password" : "current-password";
    titulo.textContent = nova() ? "Nova conta de administração" : "Administração";
    entrar.textContent = nova() ? "Criar conta" : "Entrar";
  };
  forma.rotular();
  return forma;
}

// --- what several sections need ---

const lerTabela = async (arquivo) => (await linha.pedir("admin:dados:ler", {arquivo})).conteudo;

// What will be published: [{onde, antes, depois, deOutro}]. `deOutro` tells what somebody else did there since it was
// read here.
const listaDeMudancas = (linhas) => h("ul", {className: "mudancas"}, linhas.map((m) =>
  h("li", {}, h("b", {}, m.onde), h("span", {}, h("del", {}, m.antes), " → ", h("ins", {}, m.depois)),
    m.deOutro && h("span", {className: "erro"}, `Outro administrador mudou isto enquanto você editava: ${m.deOutro}`))));

const mudouPara = (era, agora) => era !== agora && `${era || "nada"} → ${agora || "nada"}`;

// Goes on at once, unless that would undo what somebody else did: then he sees it, and decides.
async function porCima(linhas) {
  const deOutros = linhas.filter((m) => m.deOutro && m.antes !== m.depois);
  if (deOutros.length) await certeza("Outro administrador mudou o mesmo", listaDeMudancas(deOutros), "Publicar o meu");
}

// Names of things and classes, each fetched when somebody first needs it.
const catalogo = {
  feitos: {},
  buscar(chave, fazer) {
    return (this.feitos[chave] ||= fazer().catch((erro) => {
      delete this.feitos[chave];
      throw erro;
    }));
  },
  tabela(arquivo) {
    return this.buscar("tabela " + arquivo, () => lerTabela(arquivo));
  },
  async itens() { return (await this.tabela("items")).items; },
  missoes() {
    return this.buscar("missoes", async () => {
      const {linhas} = await linha.pedir("admin:bal:ler", {alvo: "quests"});
      return Object.fromEntries(linhas.map((l) => [l.id, l.nome]));
    });
  },
  classes() {
    return this.buscar("classes", async () => {
      const {linhas} = await linha.pedir("admin:bal:ler", {alvo: "classes"});
      return Object.fromEntries(linhas.map((l) => [l.id, l.nome]));
    });
  },
  esquecer() { this.feitos = {}; },
};

const linhaDeItem = ({id, nome: texto, preco, icone}, sinal, fazer) =>
  h("li", {title: id}, imagem(icone), nome(texto || id), h("span", {className: "suave"}, numero(preco)),
    h("button", {type: "button", "aria-label": sinal === "×" ? "Tirar" : "Pôr", onclick: fazer}, sinal));

// A search among all items, with what it finds below. `escolheu` gets the id of the one that is taken. Only those
// for which `serve` is true are offered.
function procurarItem(dica, escolheu, serve = () => true) {
  const achados = h("ul", {className: "loja achados"});
  const procurar = busca(dica, (v) => tentar(async () => {
    const t = simples(v.trim()), itens = t ? Object.entries(await catalogo.itens()) : [];
    if (simples(procurar.value.trim()) !== t) return;  // somebody went on typing meanwhile
    por(achados, itens.filter(([id, item]) => serve(item) && simples(item.name + " " + id).includes(t)).slice(0, 30).map(([id, item]) =>
      linhaDeItem({id, nome: item.name, preco: item.price, icone: item.icon}, "+", () => tentar(() => escolheu(id)))));
  }), 80);
  const partes = [procurar, achados];
  partes.limpar = () => ((procurar.value = ""), por(achados, []));
  return partes;
}

// Questions about a player, asked from his page and from complaints. `depois` runs when it is done.
const moderar = {
  // A ban that is over stays written down until the player comes back.
  banido: ({bloqueado, banAte}) => !!bloqueado && !(banAte && banAte < Date.now()),

  silenciar(contaId, quem, depois) {
    const minutos = h("input", {type: "number", min: 0, value: 60, required: true});
    const motivo = h("input", {maxLength: 200});
    perguntar(`Silenciar ${quem}`, [
      campo("Minutos sem falar no chat (0 libera)", minutos),
      atalhos(minutos, [["10 min", 10], ["1 h", 60], ["1 dia", 1440], ["7 dias", 10080], ["Liberar", 0]]),
      campo("Motivo, que ele vai ler", motivo),
    ], "Silenciar", async () => {
      const r = await linha.pedir("admin:silenciar", {contaId, minutos: +minutos.value, motivo: motivo.value});
      avisar(r.ate ? `Silenciado até ${data(r.ate)}.` : "Pode falar no chat de novo.");
      depois?.();
    });
  },

  async deixarFalar(contaId) {
    await linha.pedir("admin:silenciar", {contaId, minutos: 0});
    avisar("Pode falar no chat de novo.");
  },

  banir(contaId, quem, depois) {
    const horas = h("input", {type: "number", min: 0, step: "any", value: 24, required: true});
    const motivo = h("input", {maxLength: 200});
    perguntar(`Banir a conta de ${quem}`, [
      h("p", {}, "A conta inteira fica de fora, com todos os personagens."),
      campo("Horas (0 é para sempre)", horas),
      atalhos(horas, [["1 dia", 24], ["7 dias", 168], ["30 dias", 720], ["Para sempre", 0]]),
      campo("Motivo, que ele vai ler", motivo),
    ], "Banir", async () => {
      await linha.pedir("admin:banir", {contaId, horas: +horas.value, motivo: motivo.value});
      avisar("Conta banida.");
      depois?.();
    }, "perigo");
  },

  expulsar(id, quem, depois) {
    const motivo = h("input", {maxLength: 200});
    perguntar(`Desconectar ${quem}`, [
      h("p", {}, "Ele sai do jogo agora, e pode entrar de novo quando quiser."),
      campo("Motivo, que ele vai ler", motivo),
    ], "Desconectar", async () => {
      await linha.pedir("admin:expulsar", {id, motivo: motivo.value});
      avisar("Desconectado.");
      depois?.();
    }, "perigo");
  },
};
