import { expect } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { playerFields } from "#scripts/entity/player_props";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { handlers } from "#server/game/features";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { Code, RequestError } from "#server/game/request_error";
import { settle, settleIfDue, startDayIfDue } from "#server/game/settle";
import { createEmptyWorld } from "../../support/create_empty_world";

const FIRST_MAIN_QUEST_ID = 51010000;
const LATE_MAIN_QUEST_ID = 51010040;

/**
 * Creates a player who has logged in for the first time. There is no connection, so messages that the server
 * pushes to them stay pending.
 */
export function createNewPlayer(id = 7) {
  const player = createPlayer(createEmptyWorld(), id);
  player.isOnline = true;
  startDayIfDue(player);
  settle(player);
  return player;
}

/** Moves the player past the main quests that unlock the summons. */
export function openSummons({ record }: Player) {
  const tasks = record.GameSimpleTaskManager;
  for (const id of tasks.keys()) if (Number(id) > FIRST_MAIN_QUEST_ID) tasks.remove(id);
  tasks.add(LATE_MAIN_QUEST_ID, Object.assign(new GameEntity.GameSimpleTask(), { ID: LATE_MAIN_QUEST_ID }));
}

// biome-ignore lint/suspicious/noExplicitAny: a test knows what it asked for
type AnyResponse = Record<string, any>;

/** Fields that a request may change before it is refused, with the reason. All others must stay the same. */
const CHANGED_BEFORE_REFUSAL: Partial<Record<MessageName, Record<string, string>>> = {
  ArtifactDraw: { ArtifactManager: "creates the state of the forge" },
  FightDataCheck: { CurProgress: "sent again, as the client waits for it", usedUntil: "the fight took time" },
  GloopUpgrade: { GloopManager: "sent again, as the client has changed its own copy" },
  ShopExchange: { ShopMgr: "restocks the shop if that is due" },
};

/** Returns the player's items and server state, and how often each other field of the record has changed. */
const getState = ({ record, serverState }: Player, name: MessageName) => ({
  ...Object.fromEntries(playerFields.map(({ _prop_name, slot }) => [_prop_name, record._changes[slot]])),
  ...structuredClone(serverState),
  ...CHANGED_BEFORE_REFUSAL[name],
  BagManager: JSON.stringify(record.BagManager),
});

/** Handles a message as the server does, and returns the response. */
export function sendRequest(
  player: Player,
  name: MessageName,
  fields: object = {},
  values: unknown[] = [],
): AnyResponse {
  const handler = handlers[name] as (player: Player, fields: object, values: unknown[]) => object | undefined;
  settleIfDue(player);
  const before = getState(player, name);
  try {
    return { Code: Code.Ok, ...handler(player, fields, values) };
  } catch (error) {
    if (!(error instanceof RequestError)) throw error;
    expect(getState(player, name), `${name} changed the player before refusing the request`).toEqual(before);
    return { Code: error.code };
  } finally {
    settle(player);
  }
}
