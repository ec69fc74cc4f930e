import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { refreshValues } from "../properties";
import { temporaryBonuses as blessings } from "../shop/blessings";
import { fightStage, MAX_FIGHT_MS } from "./arranged_fights";
import { temporaryBonuses as chests } from "./fly_boxes";

/**
 * Factor for the player's strength in the server's own simulation, because every fight depends on luck. In
 * ten attempts, players beat bosses for which the simulation requires up to twice their strength.
 */
const STRENGTH_FACTOR = 4;

interface Claim {
  /** The dungeon's ID, if the fight was in one. */
  fightId?: number;
  /** The level that was fought. */
  level?: number;
  /**
   * Milliseconds that the client had for the fight, which limit the simulation. Leave this out if the client
   * may report the fight late.
   */
  availableMs?: number;
}

/**
 * Whether a client's claim to have won against a stage's monsters is plausible. The server simulates the
 * fight with a much stronger player.
 */
export function canHaveWon(
  record: GamePlayer,
  { ID, Type }: { ID: number; Type: number },
  { fightId = Type, level, availableMs = MAX_FIGHT_MS }: Claim = {},
) {
  const maxDurationMs = Math.min(availableMs, MAX_FIGHT_MS);
  return fightStage(fightId, ID, record, { level, prepare: strengthen, maxDurationMs }).isWon;
}

function strengthen(player: GamePlayer) {
  for (const prop of [player.AttackProp, player.HpProp]) prop.BaseVal *= STRENGTH_FACTOR;
  renewBlessings(player);
}

/**
 * Restores expired blessings, which multiply a player's attack and shorten the cooldowns. They may have ended
 * since the fight, because its report can be hours late.
 */
export function renewBlessings(player: GamePlayer) {
  addBlessings(player, -1);
  for (const blessing of [...player.BlessMgr.CurrBless.values(), player.FlyBoxMgr])
    if (blessing.ExpireTime > 0) blessing.ExpireTime = Number.POSITIVE_INFINITY;
  addBlessings(player, 1);
  refreshValues(player);
}

function addBlessings(player: GamePlayer, factor: number) {
  for (const { prop, area, value } of [...blessings(player), ...chests(player)]) {
    const areas = getPlayerProp(player, prop)?.MultiArea;
    areas?.add(area, Number(areas.get(area) ?? 0) + factor * value);
  }
}
