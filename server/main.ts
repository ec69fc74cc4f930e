import { networkInterfaces } from "node:os";
import { join } from "node:path";
import type { Plugin } from "vite";
import { serveAccounts } from "./account_service";
import { Accounts } from "./accounts";
import { ownNames } from "./callers";
import { serveChat } from "./chat/chat_service";
import { serveConfig } from "./config";
import { isBuilt, serveFolder } from "./files";
import { serveGame } from "./game/game_service";
import { creditPurchases } from "./game/shop/purchases";
import { guarded } from "./guarded";
import { serveBattle } from "./gvg/battle_service";
import { Port, type Route } from "./http";
import { moveOldFiles } from "./old_files";
import { ownFolder } from "./one_owner";
import { Store } from "./store";

const project = join(import.meta.dirname, "..");
/** Folder in which accounts and players are stored. */
const kept = process.env.DATA ?? join(project, ".local");
const port = new Port();

/** Whether to ignore changed files, so that nobody who watches the game is interrupted by a restart. */
const isStill = Boolean(process.env.STILL);

/** Removes Vite's client from the page, which would try to connect for such changes. */
const still: Plugin = {
  name: "still",
  transformIndexHtml: {
    order: "post",
    handler: (page) => page.replace(/<script[^>]*"\/@vite\/client"[^>]*><\/script>/, ""),
  },
};

/** Serves the client from its source files; the page reloads when they change. */
async function clientInWork(): Promise<Route> {
  const { createServer } = await import("vite");
  const { middlewares } = await createServer({
    root: project,
    plugins: isStill ? [still] : [],
    server: {
      middlewareMode: true,
      allowedHosts: ownNames(),
      // `DATA` may point into these folders, and the database holds the key of all logins.
      fs: { allow: ["assets", "engine", "node_modules", "tools/bench/page"], deny: ["players.db*"] },
      // The game uses the socket at the root.
      ...(isStill
        ? { hmr: false, ws: false, watch: null }
        : // The server restarts with a changed table, and the page with it.
          { hmr: { server: port.server, path: "changes" }, watch: { ignored: "**/ClientConfig/*.json" } }),
    },
  });
  return (request, response) => middlewares(request, response);
}

/** Networks of containers and virtual machines, which phones can't reach. */
const WITHIN = /^(docker|podman|br-|veth|virbr|vmnet|vEthernet \((WSL|Default))/;

/** Addresses at which players find the game. For a host like 0.0.0.0, these are all of this machine. */
function addressesOf(host: string) {
  if (!["", "0.0.0.0", "::"].includes(host)) return [host];
  const open = Object.entries(networkInterfaces()).flatMap(([name, addresses = []]) =>
    addresses.filter(({ family, internal }) => family === "IPv4" && !internal && !WITHIN.test(name)),
  );
  return open.length > 0 ? open.map(({ address }) => address) : ["127.0.0.1"];
}

const OWNER = "The players' folder and all files in it must belong to the user who runs the game.";
const DISK = "The players' folder must be on a local disk, and no other program may lock its files.";
const ADDRESS = "Set PORT to another port, or HOST to an address of this machine.";
/** Advice for the host, by error code or failed system call. */
const remedies: Record<string, string> = {
  listen: ADDRESS,
  ERR_SOCKET_BAD_PORT: "Set PORT to a number from 0 to 65535.",
  EEXIST: "Set DATA to a folder, not to a file.",
  ENOTDIR: "Set DATA to a folder, not to a file.",
  EACCES: OWNER,
  SQLITE_CANTOPEN: OWNER,
  EBUSY: DISK,
  SQLITE_BUSY: DISK,
  SQLITE_IOERR_LOCK: DISK,
  SQLITE_IOERR_SHMMAP: DISK,
};

function giveUp(error: Error): never {
  const { syscall, code = "" } = (error.cause ?? error) as NodeJS.ErrnoException;
  const remedy = remedies[syscall === "listen" ? syscall : code];
  console.error(`\n  ${remedy ? `${error.message.replace(/\.$/, "")}. ${remedy}` : error.message}\n`);
  process.exit(1);
}

/** Starts something that needs the stored data. If that fails, the server exits with advice for the host. */
function begun<Service>(begin: () => Service) {
  try {
    return begin();
  } catch (error) {
    return giveUp(error as Error);
  }
}

// Don't exit if the log can't be written, as on a full disk.
for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});

await ownFolder(kept).catch(giveUp);
const store = begun(() => {
  const opened = new Store(kept);
  moveOldFiles(kept, opened);
  return opened;
});
const accounts = begun(() => new Accounts(store));
serveConfig(port);
const game = begun(() => serveGame(port, accounts, store));
serveAccounts(port, accounts, creditPurchases(game), game.hasHeard);
serveChat(port, game);
const battle = serveBattle(port, game);

process.on("exit", () => {
  guarded("Saving the guild war", () => battle.close());
  guarded("Saving the players", () => game.close());
  guarded("Closing the database", () => store.close());
});
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.once(signal, () => process.exit());

const isInWork = process.argv.includes("--dev");
const client = join(project, "dist");
port.route("/", isInWork ? await clientInWork() : serveFolder(client));

const { HOST = "127.0.0.1", PORT } = process.env;
const number = await port.open(Number(PORT ?? 8080), HOST, PORT === undefined).catch(giveUp);
const addresses = addressesOf(HOST).map((host) => `http://${host}:${number}/`);
console.log(`\n  The game is at ${addresses.join(" and ")}\n`);
if (!isInWork && !isBuilt(client))
  console.warn(
    `  ${client} has no client yet. Run "npm run build" to create it: nobody can play until then.\n`,
  );
