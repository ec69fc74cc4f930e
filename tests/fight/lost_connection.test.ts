import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { net } from "#engine/net";
import { CheckRecord } from "#scripts/battle/field/check_record";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { WebServer } from "#server/http";
import { openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const TUTORIAL_DONE = 99999;

/** Starts the main line's fights, without a tutorial. */
async function startMainLine() {
  const game = await openGame();
  const services = startServices();
  const player = services.signIn();
  await game.play(0.5);
  if (player) player.record.GuideMgr.ID = TUTORIAL_DONE;
  services.disconnect();
  services.signIn();
  await enterHall(game);
  return { game, services };
}

afterEach(() => vi.restoreAllMocks());

it("counts a victory that the server didn't receive, and doesn't disturb the next fight", async () => {
  const { game, services } = await startMainLine();
  const stage = GameDataPlayer.getGamePlayer().CurProgress;

  const sendMsg = vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  await game.waitUntil(() => ClientMessageHandle._sendCache.length > 0);
  sendMsg.mockRestore();
  services.disconnect();
  await game.play(1.5);
  services.reconnect();
  await game.waitUntil(() => GameDataPlayer.getGamePlayer().CurProgress > stage);

  const reports = vi.spyOn(GALog, "ga");
  await game.play(4);
  expect(reports).not.toHaveBeenCalledWith("c_fight_time_out_enter");
}, 60_000);

it.each([
  { port: "gives a reason for closing", code: 1009, connections: 2 },
  { port: "closes without a reason", code: 1006, connections: 4 },
])(
  "tells the player and continues to fight if a report is too long for the server, which $port",
  async (row) => {
    const { game, services } = await startMainLine();
    const webServer = new WebServer();
    webServer.socket("/", services.service.connect);
    const address = `ws://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/`;
    let opened = 0;
    net.openSocket = () => {
      opened++;
      const wire = new WebSocket(address);
      wire.binaryType = "arraybuffer";
      const connection = {
        send: (bytes: Uint8Array) => wire.send(bytes),
        close: () => wire.close(),
      } as WebSocket;
      wire.onopen = (event) => connection.onopen?.(event);
      wire.onmessage = (event) => connection.onmessage?.(event);
      wire.onclose = () => connection.onclose?.({ code: row.code } as never);
      return connection as never;
    };
    const tips = vi.spyOn(GF, "showTip");
    const packRecord = vi.spyOn(CheckRecord.prototype, "pack");
    packRecord.mockImplementationOnce(() => {
      // Count from the connection that the report is sent over. The game opens another if the first is slow.
      opened = 1;
      return new Uint8Array(1 << 21);
    });
    services.disconnect();
    await game.waitUntil(() => tips.mock.calls.some(([text]) => text === "i18n_31050003"));
    const stage = GameDataPlayer.getGamePlayer().CurProgress;
    await game.waitUntil(() => GameDataPlayer.getGamePlayer().CurProgress !== stage);
    expect(packRecord).toHaveBeenCalledTimes(2);
    expect(opened).toEqual(row.connections);
    webServer.server.close();
  },
  60_000,
);
