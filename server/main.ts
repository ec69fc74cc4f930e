import { join, resolve } from "node:path";
import type { Plugin } from "vite";
import { serveAccounts } from "./account_service";
import { Accounts } from "./accounts";
import { serveChat } from "./chat/chat_service";
import { serveConfig } from "./config";
import { serveFolder } from "./files";
import { serveGame } from "./game/game_service";
import { creditPurchases } from "./game/shop/purchases";
import { guarded } from "./guarded";
import { serveBattle } from "./gvg/battle_service";
import { Port, type Route } from "./http";
import { ownFolder } from "./one_owner";

const project = join(import.meta.dirname, "..");
/** Where accounts and players are kept. */
const kept = process.env.DATA ?? join(project, ".local");
const port = new Port();

/** Whoever watches the game does not want it to begin anew in the middle. */
const isStill = Boolean(process.env.STILL);

/** Nor does his page look for somebody who would tell it of changes. */
const still: Plugin = {
  name: "still",
  transformIndexHtml: {
    order: "post",
    handler: (page) => page.replace(/<script[^>]*"\/@vite\/client"[^>]*><\/script>/, ""),
  },
};

/** The client as its files are now; the page reloads when they change. */
async function clientInWork(): Promise<Route> {
  const { createServer } = await import("vite");
  const { middlewares } = await createServer({
    root: project,
    plugins: isStill ? [still] : [],
    server: {
      middlewareMode: true,
      // The key of all logins lies among the project's files.
      fs: { deny: [".env", ".env.*", "**/.git/**", "**/.cache/lives/**", `${resolve(kept)}/**`] },
      // The game has the socket at the root.
      ...(isStill
        ? { hmr: false, ws: false, watch: null }
        : { hmr: { server: port.server, path: "changes" } }),
    },
  });
  return (request, response) => middlewares(request, response);
}

await ownFolder(kept).catch((error: Error) => {
  console.error(`\n  ${error.message}\n`);
  process.exit(1);
});
const accounts = new Accounts(join(kept, "accounts.json"));
serveConfig(port);
const game = serveGame(port, accounts, join(kept, "players.msgpack"));
serveAccounts(port, accounts, creditPurchases(game));
const chat = serveChat(port, game, join(kept, "chat.msgpack"));
const battle = serveBattle(port, game);

process.on("exit", () => {
  guarded("Keeping the guild war", () => battle.close());
  guarded("Keeping the players", () => game.close());
  guarded("Keeping the chat", () => chat.close());
});
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.once(signal, () => process.exit());

port.route("/", process.argv.includes("--dev") ? await clientInWork() : serveFolder(join(project, "dist")));

const host = process.env.HOST ?? "127.0.0.1";
const number = await port.open(Number(process.env.PORT ?? 8080), host);
console.log(`\n  The game is at http://${host}:${number}/\n`);
