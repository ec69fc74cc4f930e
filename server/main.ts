import { join } from "node:path";
import type { Plugin } from "vite";
import { serveAccounts } from "./account_service";
import { Accounts } from "./accounts";
import { serveChat } from "./chat/chat_service";
import { getAddresses, getOwnHostNames } from "./client_address";
import { serveConfig } from "./config";
import { copyOncePerDay } from "./daily_copy";
import { isBuilt, serveFolder } from "./files";
import { lockFolder } from "./folder_lock";
import { serveGame } from "./game/game_service";
import { createCreditPurchase } from "./game/shop/purchases";
import { serveBattle } from "./gvg/battle_service";
import { type RequestHandler, WebServer } from "./http";
import { migrateLegacyFiles } from "./older_versions/legacy_files";
import { runEvery, runSafely } from "./run_safely";
import { saveBeforeExit } from "./save_before_exit";
import { Store } from "./store";

const HOUR_MS = 3_600_000;
const projectFolder = join(import.meta.dirname, "..");
/** Folder in which accounts and players are stored. */
const dataFolder = process.env.DATA ?? join(projectFolder, ".local");
const webServer = new WebServer();

/**
 * Whether to ignore changed files. Otherwise pages reload after a change, which would interrupt a tool that
 * uses them.
 */
const ignoresChanges = Boolean(process.env.STILL);

/** Removes Vite's client from the page. It would try to connect to a socket that isn't open. */
const removeViteClient: Plugin = {
  name: "still",
  transformIndexHtml: {
    order: "post",
    handler: (page) => page.replace(/<script[^>]*"\/@vite\/client"[^>]*><\/script>/, ""),
  },
};

/**
 * Serves the client from its source files. Pages reload when these change, unless `ignoresChanges` is set.
 */
async function serveDevClient(): Promise<RequestHandler> {
  const { createServer } = await import("vite");
  const { middlewares } = await createServer({
    root: projectFolder,
    plugins: ignoresChanges ? [removeViteClient] : [],
    server: {
      middlewareMode: true,
      allowedHosts: getOwnHostNames(),
      // Never serve the database: `DATA` may point into these folders, and it holds the key of all logins.
      fs: {
        allow: ["assets", "engine", "phone_app", "node_modules", "tools/bench/page"],
        deny: ["players.db*"],
      },
      // Vite's socket needs a path of its own, because the game uses the root.
      ...(ignoresChanges
        ? { hmr: false, ws: false, watch: null }
        : // A changed table restarts the server, which reloads the page.
          {
            hmr: { server: webServer.server, path: "changes" },
            watch: { ignored: "**/ClientConfig/*.json" },
          }),
    },
  });
  return (request, response) => middlewares(request, response);
}

const OWNER_ERROR = "The players' folder and all files in it must belong to the user who runs the game.";
const DISK_ERROR = "The players' folder must be on a local disk, and no other program may lock its files.";
const ADDRESS_ERROR = "Set PORT to another port, or HOST to an address of this machine.";
/** Advice for the operator, by error code or failed system call. */
const remedies: Record<string, string> = {
  listen: ADDRESS_ERROR,
  ENOTFOUND: "Set HOST to an IP address of this machine.",
  ERR_SOCKET_BAD_PORT: "Set PORT to a number from 0 to 65535.",
  EEXIST: "Set DATA to a folder, not to a file.",
  ENOTDIR: "Set DATA to a folder, not to a file.",
  EROFS: "Make its disk writable, or set DATA to a folder on another disk.",
  EACCES: OWNER_ERROR,
  SQLITE_CANTOPEN: OWNER_ERROR,
  EBUSY: DISK_ERROR,
  SQLITE_BUSY: DISK_ERROR,
  SQLITE_IOERR_LOCK: DISK_ERROR,
  SQLITE_IOERR_SHMMAP: DISK_ERROR,
  SQLITE_IOERR_SHMSIZE: "The disk is full: free some space.",
};

function giveUp(error: Error): never {
  const { syscall, code = "" } = (error.cause ?? error) as NodeJS.ErrnoException;
  const remedy = remedies[syscall === "listen" ? syscall : code];
  console.error(`\n  ${remedy ? `${error.message.replace(/\.$/, "")}. ${remedy}` : error.message}\n`);
  process.exit(1);
}

/**
 * Runs a startup step that needs the stored data. If it fails, the server prints the error, with advice if it
 * is a known one, and exits.
 */
function startOrExit<Service>(start: () => Service) {
  try {
    return start();
  } catch (error) {
    return giveUp(error as Error);
  }
}

// Don't exit if the log can't be written, as on a full disk.
for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});

await lockFolder(dataFolder).catch(giveUp);
const store = startOrExit(() => {
  const opened = new Store(dataFolder);
  migrateLegacyFiles(dataFolder, opened);
  return opened;
});
const { isNew } = store;
if (isNew) console.log(`\n  ${dataFolder} has no players yet. A new game starts.`);
const accounts = startOrExit(() => new Accounts(store));
serveConfig(webServer);
const game = startOrExit(() => serveGame(webServer, accounts, store));
serveAccounts(webServer, accounts, createCreditPurchase(game), game.hasReceivedAll);
serveChat(webServer, game);
const battle = serveBattle(webServer, game);

process.on("exit", () => {
  runSafely("Saving the guild war", () => battle.close());
  saveBeforeExit(() => runSafely("Saving the players", () => game.close()) ?? false);
  runSafely("Closing the database", () => store.close());
});
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.once(signal, () => process.exit());

const isDevMode = process.argv.includes("--dev");
const clientFolder = join(projectFolder, "dist");
webServer.route("/", isDevMode ? await serveDevClient() : serveFolder(clientFolder));

const { HOST = "127.0.0.1", PORT } = process.env;
const usedPort = await webServer.listen(Number(PORT ?? 8080), HOST, PORT === undefined).catch(giveUp);
const hosts = getAddresses(HOST);
const createAddress = (host: string) => `http://${host}:${usedPort}/`;
// Browsers keep other players for each address.
const localHint = `\n  If you have played at ${createAddress("127.0.0.1")} before, your player is still there.\n`;
console.log(
  `\n  The game is at ${hosts.map(createAddress).join(" and ")}\n${isNew || hosts.includes(HOST) ? "" : localHint}`,
);
if (!isDevMode && !isBuilt(clientFolder))
  console.warn(
    `  ${clientFolder} has no client yet. Run "npm run build" to create it: nobody can play until then.\n`,
  );
// The tool that has started this server deletes a temporary folder afterwards. A copy would only slow down its work.
if (!isDevMode && !process.env.TEMPORARY_FOLDER) {
  if (!isNew) void copyOncePerDay(dataFolder);
  runEvery(HOUR_MS, "Copying the players", () => void copyOncePerDay(dataFolder));
}
