import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import { refreshValues } from "../properties";
import { passingBonuses as blessings } from "../shop/blessings";
import { fightStage, LONGEST_FIGHT } from "./arranged_fights";
import { passingBonuses as chests } from "./fly_boxes";

/**
 * So many times as strong he is here. Every fight has its own luck: at the tenth try players beat a boss for whom they
 * would need up to twice their strength in this one.
 */
const GENEROUS = 4;

interface Claim {
  /** The dungeon's id where there is one, and the level that was fought. */
  fightId?: number;
  level?: number;
  /** Milliseconds. */
  time?: number;
}

/**
 * Whether a client may have won against a stage's monsters, as it says. Where it tells at once, `time` is how many
 * milliseconds it has had: nobody wins faster, nor makes the services fight for longer than he did himself.
 */
export function couldWin(
  record: GamePlayer,
  { ID, Type }: { ID: number; Type: number },
  { fightId = Type, level, time = LONGEST_FIGHT }: Claim = {},
) {
  const longest = Math.min(time, LONGEST_FIGHT);
  return fightStage(fightId, ID, record, { level, prepare: strengthen, longest }).isWon;
}

function strengthen(player: GamePlayer) {
  for (const prop of [player.AttackProp, player.HpProp]) prop.BaseVal *= GENEROUS;
  renewBlessings(player);
}

/** They make somebody a hundred times as strong, and may have ended since the fight: its report can be hours late. */
export function renewBlessings(player: GamePlayer) {
  countBlessings(player, -1);
  for (const blessing of [...player.BlessMgr.CurrBless.values(), player.FlyBoxMgr])
    if (blessing.ExpireTime > 0) blessing.ExpireTime = Number.POSITIVE_INFINITY;
  countBlessings(player, 1);
  refreshValues(player);
}

function countBlessings(player: GamePlayer, times: number) {
  for (const { prop, area, value } of [...blessings(player), ...chests(player)]) {
    const areas = playerProp(player, prop)?.MultiArea;
    areas?.add(area, Number(areas.get(area) ?? 0) + times * value);
  }
}
