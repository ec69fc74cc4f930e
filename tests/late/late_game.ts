import { cpSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll } from "vitest";
import { WebSocket } from "ws";
import { clock as device } from "#engine/clock";
import { net } from "#engine/net";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { LoginManager } from "#scripts/launch/login_manager";
import type { Player } from "#server/game/player";
import { WebServer } from "#server/http";
import { migrateLegacyFiles } from "#server/older_versions/legacy_files";
import { Store } from "#server/store";
import { clock } from "../client_core/scripted_connections";
import { openGame, stopClockUntil } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { createTemporaryFolder } from "../support/temporary_folder";

/**
 * A real connection. It stops the game's clock, which runs as fast as the machine allows, while a message is
 * under way.
 */
class SteppedSocket extends WebSocket {
  private readonly pendingPromises: (() => void)[] = [];

  constructor(address: string, onDisconnect: () => void) {
    super(address);
    this.binaryType = "arraybuffer";
    this.on("error", () => {});
    this.on("open", () => this.resumeClock());
    this.on("pong", () => this.resumeClock());
    this.on("close", () => {
      onDisconnect();
      while (this.pendingPromises.length > 0) this.resumeClock();
    });
    this.stopClock();
  }

  private stopClock() {
    void stopClockUntil(new Promise<void>((resolve) => this.pendingPromises.push(resolve)));
  }

  private resumeClock() {
    this.pendingPromises.shift()?.();
  }

  override send(bytes: Uint8Array) {
    super.send(bytes);
    if (this.readyState !== WebSocket.OPEN) return;
    // The pong arrives after the responses to all earlier messages.
    this.ping();
    this.stopClock();
  }
}

interface StartOptions {
  /** ID of the player to continue with. By default, the player who has advanced the most. */
  id?: number;
  /** Hour of the day (UTC) at which the game continues. */
  hour?: number;
}

/** Continues a stored player's game in the real client, over a real connection with all its limits. */
export async function continueSavedGame(savedFolder: string, { id, hour }: StartOptions = {}) {
  const folder = createTemporaryFolder();
  cpSync(savedFolder, folder, { recursive: true });
  const game = await openGame();
  clock.shiftWallClock(Number(readFileSync(join(savedFolder, "now"), "utf8")) - device.now());
  if (hour !== undefined)
    clock.shiftWallClock(((hour + 24 - new Date(device.now()).getUTCHours()) % 24) * 3_600_000);

  const store = new Store(folder);
  migrateLegacyFiles(folder, store);
  store.close();
  const services = startServices(folder);
  const port = new WebServer();
  port.socket("/", services.service.connect);
  const number = await port.listen(0, "127.0.0.1");
  afterAll(() => {
    port.server.closeAllConnections();
    port.server.close();
  });
  let lostConnections = 0;
  net.openSocket = () => new SteppedSocket(`ws://127.0.0.1:${number}/`, () => lostConnections++) as never;

  const player = services.players.get(id ?? services.players.getEntries("steps", 1)[0].id) as Player;
  core.TCP.close();
  core.UserInfo.parseLoginData(services.service.accounts.login(player.id, "secret") as never);
  Object.assign(SystemInfo, { webSocketUrl: "ws://game/", guideOpen: 0 });
  LoginManager.loginSuccess({ isCreate: 0 });
  LoginManager.contentTCP();
  await game.waitUntil(() => LoginManager.completed);
  await enterHall(game);
  await game.play(3);
  closeAllWindows();

  return { game, services, player, countLostConnections: () => lostConnections };
}

export type LateGame = Awaited<ReturnType<typeof continueSavedGame>>;
