import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";

/** Number of items used per step. It grows while the button is held: [items used so far, items per step]. */
const itemsPerStep = [
  [50, 15],
  [30, 10],
  [15, 5],
  [5, 2],
];

/** Up to this level, a single step doesn't go past a level that unlocks something. */
const MAX_LEVEL_WITH_STOPS = 100;

const TAG = "GloopUpgradeDebug";

/** The level that a press has brought a gloop to, and the number of items left in the bag. */
interface Press extends Pick<GameGloop, "Level" | "Exp"> {
  gloop: GameGloop;
  left: number;
}

/**
 * Feeds items to a gloop while the button is held. They take effect immediately; the server is notified when
 * the press ends.
 */
export class GloopFeeding {
  /** Number of items since the press began. */
  curLevelUp = 0;
  private press?: Press;
  /** Presses that the server hasn't responded to yet, including the current one. */
  private readonly pendingPresses = new Set<Press>();

  /** Feeds a gloop for one step of a press. Without items, shows the player where to get them. */
  feed(id: number) {
    const gloop = GameDataRole.getRoleOwnDataById(id);
    const item = GameDataRole.getCostItem(id);
    const ownedCount = GameDataPlayer.getItemCount(item);
    if (!gloop) return;
    if (ownedCount <= 0) return GF.showObtainWay(item);

    const itemCount = itemsPerStep.find(([above]) => this.curLevelUp > above)?.[1] ?? 1;
    const stopLevel = getNextUnlockLevel(id, gloop.Level);
    const maxStep = Math.min(itemCount, ownedCount);
    let spentCount = 0;
    while (spentCount < maxStep && gloop.Level < stopLevel) {
      // The gloop may not be able to use the last item, which then stays in the bag.
      if (GameDataRole.localUpgradeRole(id) === false) break;
      spentCount++;
    }
    this.curLevelUp += spentCount;
    GameDataPlayer.addItemCount(item, -spentCount);
    if (spentCount > 0) this.rememberPress(gloop, ownedCount - spentCount);
    this.debug("curLevelUp", id, this.curLevelUp, ownedCount - spentCount);
    this.debug("roleLevel", id, gloop.Level, gloop.Exp);
  }

  /**
   * Ends a press, and reports it to the server. `steps` is the number of steps that the button has counted,
   * of which each can use several items. Returns the number of items reported.
   */
  end(id: number, steps: number) {
    const { press, curLevelUp: fedLevels } = this;
    this.curLevelUp = 0;
    this.press = undefined;
    let count = steps > 1 ? Math.min(steps, fedLevels) : steps;
    if (SystemInfo.gloopUpgradeCheckSmallerCount) count = Math.max(count, fedLevels);
    if (count <= 0) return 0;
    this.debug("send", id, count);
    void this.reportPress(id, count, press);
    if (SystemInfo.gloopUpgradeGA)
      GALog.ga("c_tech", { name: "gloop_upgrade", gloop_id: id, stage: `${steps}_${fedLevels}` });
    return count;
  }

  private rememberPress(gloop: GameGloop, left: number) {
    const { Level, Exp } = gloop;
    this.press = Object.assign(this.press ?? {}, { gloop, Level, Exp, left });
    this.pendingPresses.add(this.press);
  }

  private async reportPress(id: number, count: number, press?: Press) {
    const { Code } = await GameDataRole.upgradeRole(id, count);
    if (press) this.pendingPresses.delete(press);
    // Change nothing, because the next login shows whether the items were used.
    if (Code === CONNECTION_LOST) return;
    // The record in the response doesn't include later presses, so apply them again. On a slow connection
    // they would seem lost.
    for (const { gloop, Level, Exp, left } of this.pendingPresses) {
      Object.assign(gloop, { Level, Exp });
      GameDataPlayer.setItemCount(GameDataRole.getCostItem(gloop.ID), left);
      GameDataRole.notifyLevel(gloop);
    }
  }

  private debug(...args: unknown[]) {
    if (SystemInfo.roleUpgradeDebug) Log.d(TAG, ...args);
  }
}

/** Next level that unlocks a bonus, or infinity. */
function getNextUnlockLevel(id: number, level: number) {
  const nextBonus = GameDataRole.getSkillData(id).find(({ unlock }) => unlock > level);
  return (level <= MAX_LEVEL_WITH_STOPS && nextBonus?.unlock) || Number.POSITIVE_INFINITY;
}
