import { beforeEach, vi } from "vitest";
import { scheduler } from "#engine/scheduler";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { takeDelta, takeSnapshot } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { socket } from "../protocol/scripted_socket";
import { publishTables } from "./feature_managers";

export { publishTables, setManager, tables } from "./feature_managers";

// Restore the client's real record. `feature_managers.ts` replaces it for tests of single managers.
Reflect.deleteProperty(GameDataPlayer, "getGamePlayer");
publishTables();
GameDataPlayer.init();

/** The player's record on the server. After a change, update the client with `logIn` or `sync`. */
export let serverRecord: GamePlayer;

/** Requested windows, each with its parameters. */
export const requestedWindows: [name: string, param: unknown][] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, ({ name, param }: ViewRequest) => {
  requestedWindows.push([`${name}`, param]);
});

/** Events reported to the operators. */
export const reports = vi.spyOn(GALog, "ga").mockReturnValue(undefined);

export function logIn(record = serverRecord) {
  serverRecord = record;
  socket.respond("Login", {
    Code: 0,
    GamePlayer: encodeSnapshot(takeSnapshot(serverRecord)),
    TargetTimeZone: 2,
  });
}

export function sync() {
  socket.respond("SynData", { Buff: takeDelta(serverRecord) });
}

export const runTimers = (seconds: number) => scheduler.step(seconds);

beforeEach(() => {
  logIn(new GameEntity.GamePlayer());
  GameDataPlayer.handleGameData();
  runTimers(1);
  runTimers(1);
  socket.takeRequests();
  requestedWindows.length = 0;
  reports.mockClear();
});
