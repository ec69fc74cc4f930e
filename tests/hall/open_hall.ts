import { afterEach, beforeAll, vi } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import type { AnyEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { HallScene } from "#scripts/hall/hall_scene";
import { COIN_ID } from "#server/game/items";
import { openGame } from "../support/open_game";

const FIRST_STAGE_ID = 220101011;
const FIRST_GLOOP_ID = 19010001;

/** Returns a new player's record, as the server has it. */
function createPlayerRecord({ coins = 0, task = 0 }) {
  const record = new GameEntity.GamePlayer();
  Object.assign(record, {
    ServerId: 1,
    PlayerUid: 7,
    CurProgress: FIRST_STAGE_ID,
    MaxProgress: FIRST_STAGE_ID,
  });
  for (const [name, { show }] of Object.entries(GameDataConst.FightBaseProp)) {
    const prop = show && getPlayerProp(record, name);
    if (prop) Object.assign(prop, { Level: 1, Value: ConfigLoad.MainPlayerData.getPropValue(name, 1) });
  }
  record.BagManager.add(COIN_ID, Object.assign(new GameEntity.GameItem(), { ItemId: COIN_ID, Count: coins }));
  record.GloopManager.add(FIRST_GLOOP_ID, Object.assign(new GameEntity.GameGloop(), { ID: FIRST_GLOOP_ID }));
  if (task)
    record.GameSimpleTaskManager.add(task, Object.assign(new GameEntity.GameSimpleTask(), { ID: task }));
  return record;
}

/** Enters the hall as a new player. Fights are disabled, so tests trigger the events of fights themselves. */
export async function openHall(player: { coins?: number; task?: number } = {}) {
  const game = await openGame();
  vi.spyOn(FightManager, "init").mockReturnValue();
  // Reset the client's own quest counters, which it keeps until the game is closed.
  GameDataTask.clientTaskCnt = {};
  // The last test may have closed its hall while the tutorial's view was loading. Players can't do that.
  GuideManager.isViewLoading = false;
  const record: GamePlayer = createPlayerRecord(player);
  await game.logIn(record);
  // The server always sends an update after the login.
  await game.server.respond("SynData", { Buff: takeDelta(record) });
  SceneManager.run("hall_scene");
  const scene = await game.waitUntil(() => {
    const found = engine.scene.getComponentInChildren<HallScene>("hall_scene");
    return found?.mainView && found;
  });
  await game.waitUntil(() => scene.mainView?.node.find("bottom.upgrade.view.content")?.children.length);
  await game.play(0.2);
  game.server.takeRequests();

  const find = (path: string) => scene.node.find(path) as Node;
  return {
    ...game,
    record,
    scene,
    find,
    /** Waits after the tap, so that the next one doesn't follow too quickly. */
    tapPath: async (path: string) => {
      game.tap(find(path));
      await game.play(0.4);
    },
    /**
     * Returns the requests since the last call. With a name, returns only requests of this name, without the
     * guide's reports in between.
     */
    takeRequests: game.server.takeRequests,
    /** Sends the changes that the test has made in the record. */
    sync: () => game.server.respond("SynData", { Buff: takeDelta(record) }),
  };
}

export type OpenHall = Awaited<ReturnType<typeof openHall>>;

// The first start of the game takes a while on a busy machine.
beforeAll(async () => void (await openGame()), 60_000);

const watcher = {};

/** Returns the arguments of an event, one entry for each time it is raised during the test. */
export function recordEvents(event: AnyEvent) {
  const raised: unknown[][] = [];
  Notifier.listen(event, (...details: unknown[]) => raised.push(details), watcher);
  return raised;
}

afterEach(() => {
  Notifier.ignoreScope(watcher);
  vi.restoreAllMocks();
});
