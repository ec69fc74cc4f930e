import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { findCenter, LOCAL_HOST_NAME, type RunningGame, startGame } from "./running_game";

const OUTAGE_MS = 1500;

/** A proxy between the game and its server. It can cut all connections. */
class ConnectionProxy {
  private isCut = false;
  private readonly sockets = new Set<Socket>();
  /** Open WebSockets between the page and the server, such as the game's. */
  readonly gameConnections = new Set<Socket>();
  readonly server = createServer((client) => {
    if (this.isCut) return client.destroy();
    const service = connect(this.port, "127.0.0.1");
    client.once("data", (request) => {
      if (/upgrade: websocket/i.test(request.toString("latin1"))) this.gameConnections.add(client);
    });
    for (const [end, other] of [
      [client, service],
      [service, client],
    ]) {
      this.sockets.add(end);
      end.on("error", () => {}).pipe(other);
      end.on("close", () => {
        this.sockets.delete(end);
        this.gameConnections.delete(end);
        other.destroy();
      });
    }
  });

  constructor(private readonly port: number) {}

  cut() {
    this.isCut = true;
    for (const end of this.sockets) end.destroy();
  }

  restore() {
    this.isCut = false;
  }
}

let game: RunningGame;
let proxy: ConnectionProxy;
let address: string;
let player: string | null;

beforeAll(async () => {
  game = await startGame();
  proxy = new ConnectionProxy(Number(new URL(game.page.url()).port));
  await new Promise<void>((resolve) => proxy.server.listen(0, "127.0.0.1", resolve));
  address = `http://${LOCAL_HOST_NAME}:${(proxy.server.address() as AddressInfo).port}/`;
  await game.page.goto(address);
  await game.tap("agree:but");
  await game.waitForNode("hall_main_view");
  player = await readPlayerId();
  // Disable the browser's cache, because it would hide that files can't be loaded.
  const session = await game.page.context().newCDPSession(game.page);
  await session.send("Network.enable");
  await session.send("Network.setCacheDisabled", { cacheDisabled: true });
});

// Let the page restart immediately in the next test, although it has just restarted for a lost script.
afterEach(() => game.page.evaluate(() => sessionStorage.removeItem("lost_scripts")));

afterAll(async () => {
  await game?.end();
  proxy?.server.close();
});

/** Whether a node is visible. False while the page reloads. */
const isShown = (name: string) => game.page.evaluate(findCenter, name).then(Boolean, () => false);

const readPlayerId = () => game.page.evaluate(() => localStorage.getItem("KEY_USER_ID"));

/**
 * Waits until the player is back in the game, and returns the player's ID. Confirms message boxes, and taps
 * nothing else.
 */
async function waitUntilBack() {
  for (let tries = 0; tries < 150; tries++) {
    if (await isShown("msg_box_window")) await game.tap("right:but");
    else if (proxy.gameConnections.size > 0 && (await isShown("hall_main_view"))) return readPlayerId();
    await game.page.waitForTimeout(250);
  }
  return undefined;
}

it("a player gets into the game even if the hall's script fails to load at first", async () => {
  const isHall = /assets\/hall-[^/]*\.js$/;
  let losses = 0;
  await game.page.route(isHall, (route) => (losses++ === 0 ? route.abort() : route.continue()));
  await game.page.goto(address);
  expect(await waitUntilBack()).toBe(player);
  expect(losses).toBeGreaterThan(1);
  await game.page.unroute(isHall);
});

it.each<[moment: string, scene: string | undefined, milliseconds: number]>([
  ["before the game has loaded", undefined, 0],
  ["as soon as the first scene is shown", "nativeLoading", 0],
  ["before the login", "nativeLoading", 900],
  ["during the login", "login_scene", 100],
  ["in the hall", "hall_main_view", 500],
])("a player whose connection is lost %s gets back into the game", async (_moment, scene, milliseconds) => {
  await game.page.goto(address, { waitUntil: "commit" });
  if (scene) await game.waitForNode(scene);
  await game.page.waitForTimeout(milliseconds);
  proxy.cut();
  await game.page.waitForTimeout(OUTAGE_MS);
  proxy.restore();
  expect(await waitUntilBack()).toBe(player);
});
