// What an operator does in a day, in a real browser. Called by the test beside this file:
//   node historia.mjs <address of the panel port> <folder with node_modules> <code for the first registration>
// FOTOS=<folder> keeps a picture of every step.
import {createRequire} from "node:module";
import {existsSync, readFileSync} from "node:fs";
import assert from "node:assert/strict";

const [endereco, modulos, codigo] = process.argv.slice(2);
const {chromium} = createRequire(modulos + "/")("playwright-core");

// As in painel_teste.cpp.
const HOSTIS = ["<img src=x onerror=invadir()>", "</script><script>invadir()</script>", '" onmouseover="invadir()',
  "'; DROP TABLE personagens; --", "\u202Eossevaod oa emoN", "${invadir()}"];

const navegador = await chromium.launch({
  executablePath: process.env.PATH.split(":").map((p) => p + "/chromium").find(existsSync),
  args: ["--disable-quic", "--disable-background-networking", "--disable-component-update", "--disable-sync"],
});
const contexto = await navegador.newContext({viewport: {width: 1366, height: 768}, locale: "pt-BR", acceptDownloads: true});
const pagina = await contexto.newPage();
pagina.setDefaultTimeout(120000);
const queixas = [];
pagina.on("pageerror", (e) => queixas.push(e.message));
pagina.on("console", (m) => m.type() === "error" && queixas.push(m.text()));
await pagina.exposeFunction("invadir", () => queixas.push("a name ran as code"));

const secao = async (nome) => {
  const ligacao = pagina.getByRole("link", {name: nome});
  await ligacao.click();
  await ligacao.and(pagina.locator("[aria-current]")).waitFor();
};
const linha = (texto) => pagina.locator(".linha:visible", {hasText: texto}).first();
const botao = (nome) => pagina.getByRole("button", {name: nome, exact: true}).and(pagina.locator(":visible"));
const pergunta = pagina.locator("dialog[open]");
const aviso = (texto) => pagina.locator(".aviso", {hasText: texto}).click();

// Another administrator, who works at the same time.
const outra = await contexto.newPage();
const elaPede = (tipo, dados) => outra.evaluate(([t, d]) => linha.pedir(t, d), [tipo, dados]);

// What the browser asks when somebody reloads the page; he stays.
async function aoRecarregar() {
  const tipo = pagina.waitForEvent("dialog", {timeout: 5000}).then(async (d) => (await d.dismiss(), d.type()));
  await pagina.evaluate(() => void setTimeout(() => location.reload()));
  return tipo;
}

let n = 0;
async function passo(nome, fazer) {
  try {
    await fazer();
    assert.deepEqual(queixas, []);
  } catch (erro) {
    await pagina.screenshot({path: modulos + "/falhou.png"});
    console.error(`\n${nome}: ${erro.message}\n(the page: ${modulos}/falhou.png)`);
    process.exit(1);
  }
  if (process.env.FOTOS) await pagina.screenshot({path: `${process.env.FOTOS}/${++n}.png`});
}

await passo("makes her account with the code from the log", async () => {
  await pagina.goto(endereco + "/admin#cadastro/" + codigo);
  await pagina.getByLabel("E-mail").fill("dona@orvanth.test");
  await pagina.getByLabel("Senha").fill("segredo123");
  await botao("Criar conta").click();
  await linha("Tagarela").waitFor();
  await botao("Sair").click();
});

await passo("signs in", async () => {
  await pagina.goto(endereco + "/admin");
  await pagina.getByLabel("E-mail").fill("dona@orvanth.test");
  await pagina.getByLabel("Senha").fill("errada errada");
  await botao("Entrar").click();
  await pagina.getByText("E-mail ou senha errados.").waitFor();
  await pagina.getByLabel("Senha").fill("segredo123");
  await botao("Entrar").click();
  await linha("Tagarela").waitFor();
  await outra.goto(endereco + "/admin");
  await outra.getByLabel("E-mail").fill("dona@orvanth.test");
  await outra.getByLabel("Senha").fill("segredo123");
  await outra.getByRole("button", {name: "Entrar"}).click();
  await outra.getByText("Tagarela").waitFor();
});

await passo("names stay names", async () => {
  await secao("Jogadores");
  for (const nome of HOSTIS) {
    await pagina.getByPlaceholder("Nome do personagem ou e-mail").fill(nome);
    await linha(nome).click();
    await pagina.locator(".ficha h2").getByText(nome, {exact: true}).waitFor();
  }
  await secao("Denúncias");
  await linha(HOSTIS[1]).click();
  await pagina.locator(".falas").getByText(HOSTIS[1]).waitFor();
  assert.equal(await pagina.locator("main img, main script").count(), 0);
});

await passo("comes back to a note that she was writing", async () => {
  await pagina.getByLabel("Nota").fill("Falar com ele");
  await secao("Jogadores");
  await secao("Denúncias");
  await linha(HOSTIS[1]).click();
  await pagina.locator(".falas").waitFor();
  assert.equal(await pagina.getByLabel("Nota").inputValue(), "Falar com ele");
  await botao("Resolver").click();
  await aviso("Denúncia resolvida");
});

await passo("finds a player and mutes him", async () => {
  await secao("Jogadores");
  await pagina.getByPlaceholder("Nome do personagem ou e-mail").fill("tagar");
  await linha("Tagarela").click();
  await botao("Silenciar").click();
  await pergunta.getByLabel("Minutos").fill("30");
  await pergunta.getByLabel("Motivo").fill("Fala demais");
  await pergunta.getByRole("button", {name: "Silenciar"}).click();
  await aviso("Silenciado até");
});

await passo("sees a deleted hero, and changes nothing", async () => {
  await pagina.getByPlaceholder("Nome do personagem ou e-mail").fill("apagado");
  await linha("Apagado").click();
  await pagina.getByText("Este personagem foi apagado.").waitFor();
  await pagina.locator(".coisas li", {hasText: "Erva"}).waitFor();
  assert.equal(await pagina.locator(".ficha").getByRole("button", {name: /Dar item|Ouro|Tirar/}).count(), 0);
});

await passo("tells a fine sword from a plain one", async () => {
  await pagina.getByPlaceholder("Nome do personagem ou e-mail").fill("outro");
  await linha("Outro").click();
  await pagina.locator(".coisas li", {hasText: "Espada +12"}).getByText("Raro").waitFor();
});

await passo("gives, builds and takes things", async () => {
  await botao("Dar item").click();
  await pagina.getByPlaceholder("Nome do item").fill("erva");
  await pergunta.getByRole("button", {name: "Pôr"}).click();
  await pergunta.getByLabel("Quantos").fill("12");
  await pergunta.getByRole("button", {name: "Dar", exact: true}).click();
  await aviso("Está na mochila dele");
  const coisa = (texto) => pagina.locator(".coisas li", {hasText: texto});
  await coisa("Erva").getByText("× 12").waitFor();

  await botao("Montar equipamento").click();
  await pagina.getByPlaceholder("Nome da arma").fill("elmo");
  await pergunta.getByRole("button", {name: "Pôr"}).click();
  await pergunta.getByLabel("Raridade").selectOption("Raro");
  await pergunta.getByRole("button", {name: "Mais uma linha"}).click();
  await pergunta.getByLabel("Por cento").fill("7.5");
  await pergunta.getByLabel("Melhoria").fill("3");
  await pergunta.getByLabel("Runa 1").selectOption("Runa de Vida");
  await pergunta.getByRole("button", {name: "Dar", exact: true}).click();
  await coisa("Elmo +3").getByText("Raro").waitFor();

  await coisa("Espada +12").getByRole("button", {name: "Tirar"}).click();
  await pergunta.getByRole("button", {name: "Tirar"}).click();
  await aviso("Tirado");
  await coisa("Espada +12").waitFor({state: "detached"});

  await botao("Ouro").click();
  await pergunta.getByLabel("Ouro na mochila").fill("700");
  await pergunta.getByRole("button", {name: "Mudar"}).click();
  await pagina.getByText("Ouro: 700").waitFor();
});

await passo("gives diamonds and levels of the pass, and asks who is there", async () => {
  await botao("Diamantes").click();
  await pergunta.getByLabel("Diamantes, a partir de agora").fill("45");
  await pergunta.getByRole("button", {name: "Mudar"}).click();
  await aviso("A conta tem 45 diamantes.");
  await botao("Passe").click();
  await pergunta.getByLabel("Nível nesta temporada").fill("2");
  await pergunta.getByLabel("Trilha").selectOption("com Premium");
  await pergunta.getByRole("button", {name: "Mudar"}).click();
  await aviso("Os prêmios esperam por ele.");
  await botao("É gente?").click();
  await aviso("Ele responde à verificação");
});

await passo("draws land for farms", async () => {
  await secao("Mapa");
  await botao("Desenhar área de fazenda").click();
  const mundo = await pagina.locator(".mundo svg").boundingBox();
  await pagina.mouse.move(mundo.x + mundo.width / 4, mundo.y + mundo.height / 4);
  await pagina.mouse.down();
  await pagina.mouse.move(mundo.x + mundo.width / 2, mundo.y + mundo.height / 2, {steps: 3});
  await pagina.mouse.up();
  await pergunta.getByLabel("Nome").fill("Roça da Dona");
  await pergunta.getByRole("button", {name: "Pôr no rascunho"}).click();
  await pagina.getByText("Rascunho: 1 mudança").waitFor();
  const {ops} = await elaPede("admin:mapa:ler");
  ops.geral.push({t: "fazenda+", id: "OUTRA", name: "Roça da Outra", x: 1, y: 1, w: 20, h: 20});
  await elaPede("admin:mapa:gravar", {ops});
  await botao("Publicar…").click();
  await pergunta.getByText("Área de fazenda: Roça da Outra").waitFor();
  await pergunta.getByRole("button", {name: "Publicar"}).click();
  await aviso("O mapa mudou para todos");
});

await passo("sets prices, prepares a season and starts it", async () => {
  await secao("Loja de diamantes");
  await pagina.getByLabel("Gosma").fill("0");
  await elaPede("admin:shopping:preco", {id: "MEL", preco: 8});
  assert.equal(await aoRecarregar(), "beforeunload");
  await secao("Passe");
  await secao("Loja de diamantes");
  await botao("Mudar preços").click();
  await pergunta.getByText("Outro administrador mudou isto enquanto você editava: 5 → 8").waitFor();
  await pergunta.getByRole("button", {name: "Publicar o meu"}).click();
  await aviso("1 preço mudou para todos.");
  await secao("Passe");
  await pagina.getByLabel("Nome da próxima").fill("Sol");
  await botao("Guardar a próxima").click();
  await aviso("Data de início inválida.");
  await pagina.getByLabel("Começa em").fill("2027-01-01");
  await pagina.getByText("Prêmios, nível a nível").click();
  await botao("Prêmio 2 grátis").click();
  await pergunta.getByPlaceholder("Ou procure um item").fill("coisa 78");
  await pergunta.getByRole("button", {name: "Pôr"}).first().click();
  await pergunta.getByText("Coisa 78").waitFor();
  await pergunta.getByRole("button", {name: "Trocar"}).click();
  await botao("Prêmio 2 grátis").filter({hasText: "Coisa 78"}).waitFor();
  await botao("Guardar a próxima").click();
  await aviso("Guardada.");
  await botao("Começar a próxima").click();
  await pergunta.getByRole("button", {name: "Começar"}).click();
  await aviso("A nova temporada vale para todos.");
});

await passo("calls an arena's game and the merchant", async () => {
  await secao("Eventos");
  await botao("Abrir agora").click();
  await pergunta.getByLabel("Segundos para se inscrever").fill("600");
  await pergunta.getByRole("button", {name: "Abrir", exact: true}).click();
  await aviso("As inscrições estão abertas.");
  await pagina.getByText("0 inscritos").waitFor();
  await botao("Aparecer agora").click();
  await aviso("Apareceu.");
  await pagina.getByText("ninguém achou ainda").waitFor();
});

await passo("a table of thousands shows only what is in sight", async () => {
  await secao("Balanceamento");
  await pagina.getByRole("tab", {name: "Itens"}).click();
  await linha("Coisa 0").waitFor();
  assert.ok((await pagina.locator(".linha").count()) < 100);
});

const vida = () => linha("Goblin 7_2").locator(".valor").nth(1);
await passo("changes a monster's life", async () => {
  await pagina.getByRole("tab", {name: "Monstros"}).click();
  await pagina.getByPlaceholder("Nome", {exact: true}).fill("goblin 7_2");
  await vida().getByText("107").click();
  // A glance elsewhere, or a turn of the wheel, is no change.
  await pagina.getByLabel("HP").hover();
  await pagina.mouse.wheel(0, -100);
  await vida().getByText("107").click();
  await pagina.getByLabel("HP").fill("9");
  await pagina.getByPlaceholder("Nome", {exact: true}).click();
  await vida().getByText("107").click();
  await pagina.getByLabel("HP").fill("4321");
  await elaPede("admin:bal:um", {alvo: "monstros", id: "MOB_7_2", campo: "hp", valor: 108});
  await pagina.keyboard.press("Enter");
  await pergunta.getByText("107 → 108").waitFor();
  await pergunta.getByRole("button", {name: "Publicar o meu"}).click();
  await aviso("mudou para todos");
  await vida().getByText("4.321").waitFor();
});

async function vidaNaTabela(esperada) {
  await secao("Tabelas");
  await botao("tabelas").click();
  await linha("regions").click();
  await pagina.getByPlaceholder("Achar um nome").fill("MOB_7_2");
  await linha("Região 7 › Goblin 7_2").click();
  const json = JSON.parse(await pagina.getByLabel("JSON").inputValue());
  assert.equal(json.hp, esperada);
}
await passo("sees it in the game's tables", () => vidaNaTabela(4321));

await passo("undoes it", async () => {
  await secao("Balanceamento");
  await botao("Histórico").click();
  await pergunta.getByText("monstros: Goblin 7_2 · HP = 4321").waitFor();
  await pergunta.getByRole("button", {name: "Desfazer"}).first().click();
  const certeza = pagina.getByRole("dialog", {name: "Desfazer esta mudança?"});
  await certeza.getByText("Goblin 7_2 · hp", {exact: true}).waitFor();
  await certeza.getByRole("button", {name: "Desfazer"}).click();
  await aviso("1 valor voltou ao que era antes");
  await pergunta.getByText("volta", {exact: true}).waitFor();
  await pergunta.getByRole("button", {name: "Fechar"}).click();
  await vida().getByText("108").waitFor();
  await vidaNaTabela(108);
});

await passo("fills a shop together with somebody else", async () => {
  await secao("Balanceamento");
  await pagina.getByRole("tab", {name: "Itens"}).click();
  await botao("Lojas").click();
  await pergunta.getByPlaceholder("Item para pôr na loja").fill("coisa 3");
  const por = pergunta.locator(".achados").getByRole("button", {name: "Pôr"}).first();
  await por.click();
  await por.click();
  await aviso("A loja já vende isto.");
  await pergunta.getByRole("combobox").selectOption("Padaria");
  const troca = pagina.getByRole("dialog", {name: "Trocar de loja?"});
  await troca.getByRole("button", {name: "Cancelar"}).click();
  await elaPede("admin:bal:loja", {loja: "FERREIRO", itens: ["ITM_2"]});
  await pergunta.getByRole("button", {name: "Publicar"}).click();
  await pergunta.getByText("tirou Coisa 1; pôs Coisa 2").waitFor();
  await pergunta.getByRole("button", {name: "Publicar"}).click();
  await aviso("A loja mudou para todos");
});

await passo("edits a table by hand", async () => {
  await secao("Tabelas");
  await botao("tabelas").click();
  await linha("items").click();
  await pagina.getByPlaceholder("Achar um nome").fill("coisa 77");
  await linha("items › Coisa 77").click();
  await pagina.getByLabel("JSON").fill("{");
  await botao("Guardar edição").click();
  await aviso("Isto não é JSON");
  await botao("tabelas").click();
  await pergunta.getByText("ainda não foi guardada").waitFor();
  await pergunta.getByRole("button", {name: "Cancelar"}).click();
  assert.equal(await pagina.getByLabel("JSON").inputValue(), "{");
  await pagina.getByLabel("JSON").fill('{"name": "Coisa <b>nova</b>", "partes": [1, null, {"x": null}]}');
  await botao("Guardar edição").click();
  assert.equal(await aoRecarregar(), "beforeunload");
  for (const id of ["ITM_77", "ITM_79"]) await elaPede("admin:bal:um", {alvo: "itens", id, campo: "preco", valor: 5});
  await botao("Publicar…").click();
  const preco = pergunta.locator("li", {hasText: "items / items / ITM_77 / price"});
  await preco.getByText("Outro administrador mudou isto enquanto você editava: 77 → 5").waitFor();
  assert.equal(await pergunta.getByText("ITM_79").count(), 0);
  await pergunta.getByRole("button", {name: "Publicar"}).click();
  await aviso("Publicado");
});

await passo("takes a backup and downloads it", async () => {
  pagina.on("dialog", (d) => (queixas.push("asked about " + d.type()), d.accept()));  // nothing waits here
  await pagina.reload();  // the login lives as long as the tab
  await secao("Backups");
  await botao("Fazer backup agora").click();
  await aviso("Backup pronto");
  const [arquivo] = await Promise.all([pagina.waitForEvent("download"), botao("Baixar").first().click()]);
  assert.match(arquivo.suggestedFilename(), /^orvanth-\d{8}-\d{6}-manual\.db$/);
  assert.equal(readFileSync(await arquivo.path()).subarray(0, 15).toString(), "SQLite format 3");
});

await navegador.close();
