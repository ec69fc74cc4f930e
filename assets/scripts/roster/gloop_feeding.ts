import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/facts/global_functions";

/** The longer the button is held, the more items go with each step: above so many, so many. */
const strides = [
  [50, 15],
  [30, 10],
  [15, 5],
  [5, 2],
];

/** Up to this level a step ends at each level that brings something new. */
const LAST_NEWS = 100;

const TAG = "GloopUpgradeDebug";

/** What a player gives a gloop in one press. It counts at once; the server hears of it when the press ends. */
export class GloopFeeding {
  /** Items since the press began. */
  curLevelUp = 0;

  /** One step of a press. Without an item it tells the player where to get one. */
  feed(id: number) {
    const gloop = GameDataRole.getRoleOwnDataById(id);
    const item = GameDataRole.getCostItem(id);
    const held = GameDataPlayer.getItemCount(item);
    if (!gloop) return;
    if (held <= 0) return GF.showObtainWay(item);

    const stride = strides.find(([above]) => this.curLevelUp > above)?.[1] ?? 1;
    const stop = nextNews(id, gloop.Level);
    const most = Math.min(stride, held);
    let spent = 0;
    while (spent < most && gloop.Level < stop) {
      // The last one may have been too much; it stays in the bag.
      if (GameDataRole.localUpgradeRole(id) === false) break;
      spent++;
    }
    this.curLevelUp += spent;
    GameDataPlayer.addItemCount(item, -spent);
    this.debug("curLevelUp", id, this.curLevelUp, held - spent);
    this.debug("roleLevel", id, gloop.Level, gloop.Exp);
  }

  /** `steps` as the button counted them. Answers how many items the server was told of. */
  end(id: number, steps: number) {
    const fed = this.curLevelUp;
    this.curLevelUp = 0;
    let count = steps > 1 ? Math.min(steps, fed) : steps;
    if (SystemInfo.gloopUpgradeCheckSmallerCount) count = Math.max(count, fed);
    if (count <= 0) return 0;
    this.debug("send", id, count);
    void GameDataRole.upgradeRole(id, count);
    if (SystemInfo.gloopUpgradeGA)
      GALog.ga("c_tech", { name: "gloop_upgrade", gloop_id: id, stage: `${steps}_${fed}` });
    return count;
  }

  private debug(...words: unknown[]) {
    if (SystemInfo.roleUpgradeDebug) Log.d(TAG, ...words);
  }
}

/** The next level that brings a bonus. */
function nextNews(id: number, level: number) {
  const news = GameDataRole.getSkillData(id).find(({ unlock }) => unlock > level);
  return (level <= LAST_NEWS && news?.unlock) || Number.POSITIVE_INFINITY;
}
