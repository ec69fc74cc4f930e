import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { GuardAttr, GuardHole } from "#scripts/entity/guard_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  GUARD_RULE_ID,
  getTrainingCost,
  isHoleLocked,
  isLastFreeHole,
  sumBookLevels,
} from "#scripts/game_data/rules/guard_rules";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { formatPropertyValue } from "#scripts/global/definitions/format_property_value";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

export type Guard = TableRow<"GuardConfigData">;

/**
 * The guards that the collection book unlocks. Each has random stat bonuses ("gifts"), which strengthen the
 * player while the guard is assigned to the captain (the gloop that leads the line-up).
 */
export const guards = {
  getAll: () => ConfigLoad.GuardConfigData.getArray(),

  /** Returns the player's guard, or undefined if they don't have it yet. */
  getOwnedGuard: (id: number) => GameDataPlayer.getGamePlayer().GuardMgr.Guards.get(id),

  getHoles: (id: number) => guards.getOwnedGuard(id)?.Rules.get(GUARD_RULE_ID)?.Holes.values() ?? [],

  getBookLevel: () => sumBookLevels(GameDataPlayer.getGamePlayer().CollectionMgr),

  /** Text of a guard's stat bonus, such as "ATK +12%". */
  getGiftText({ AttrId, AttrValue }: GuardAttr) {
    const { name, simpleName = name } = GameDataConst.FightBaseProp[AttrId] ?? { name: AttrId };
    return formatPropertyValue(simpleName, `+${Util.formatNumber(100 * AttrValue)}%`);
  },

  isWornByCaptain(id: number) {
    const captain = GameDataRole.getBattleRole();
    return captain !== undefined && guards.getOwnedGuard(id)?.GloopId === captain.ID;
  },

  /** Assigns the guard to the captain, or takes it off if the captain already has it. */
  wear(id: number) {
    const GloopId = guards.isWornByCaptain(id) ? 0 : GameDataRole.getBattleRole()?.ID;
    if (GloopId !== undefined) sendRequestOnce("GuardWear", { GuardId: id, GloopId });
  },

  getCost({ ID, Cost }: Guard) {
    return getTrainingCost(Cost, guards.getHoles(ID).filter(isHoleLocked).length)[0];
  },

  train(guard: Guard) {
    const { itemId, count } = guards.getCost(guard);
    if (GameDataPlayer.getItemCount(itemId) < count) return GF.showObtainWay(itemId);
    const lockedHoles = guards.getHoles(guard.ID).filter(isHoleLocked);
    const LockHoles = lockedHoles.map(({ HoleId }) => HoleId).join(",");
    sendRequestOnce("GuardComprehend", { GuardId: guard.ID, RuleId: GUARD_RULE_ID, LockHoles });
  },

  takeNewGifts: (id: number) => sendRequestOnce("GuardReplace", { GuardId: id, RuleId: GUARD_RULE_ID }),

  switchLock(id: number, hole: GuardHole) {
    if (isLastFreeHole(hole, guards.getHoles(id))) return GF.showTip("i18n_31110013");
    sendRequestOnce("GuardSetHoleLock", { GuardId: id, RuleId: GUARD_RULE_ID, HoleId: hole.HoleId });
  },
};
