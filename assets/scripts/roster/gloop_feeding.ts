import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/facts/global_functions";
import { CONNECTION_LOST } from "#scripts/protocol/ask";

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

/** How far a press has brought a gloop, and what it has left in the bag. */
interface Press extends Pick<GameGloop, "Level" | "Exp"> {
  gloop: GameGloop;
  left: number;
}

/** What a player gives a gloop in one press. It counts at once; the server hears of it when the press ends. */
export class GloopFeeding {
  /** Items since the press began. */
  curLevelUp = 0;
  private press?: Press;
  /** Those that the server has yet to answer, with the one under way. */
  private readonly unanswered = new Set<Press>();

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
    if (spent > 0) this.remember(gloop, held - spent);
    this.debug("curLevelUp", id, this.curLevelUp, held - spent);
    this.debug("roleLevel", id, gloop.Level, gloop.Exp);
  }

  /** `steps` as the button counted them. Answers how many items the server was told of. */
  end(id: number, steps: number) {
    const { press, curLevelUp: fed } = this;
    this.curLevelUp = 0;
    this.press = undefined;
    let count = steps > 1 ? Math.min(steps, fed) : steps;
    if (SystemInfo.gloopUpgradeCheckSmallerCount) count = Math.max(count, fed);
    if (count <= 0) return 0;
    this.debug("send", id, count);
    void this.tell(id, count, press);
    if (SystemInfo.gloopUpgradeGA)
      GALog.ga("c_tech", { name: "gloop_upgrade", gloop_id: id, stage: `${steps}_${fed}` });
    return count;
  }

  private remember(gloop: GameGloop, left: number) {
    const { Level, Exp } = gloop;
    this.press = Object.assign(this.press ?? {}, { gloop, Level, Exp, left });
    this.unanswered.add(this.press);
  }

  private async tell(id: number, count: number, press?: Press) {
    const { Code } = await GameDataRole.upgradeRole(id, count);
    if (press) this.unanswered.delete(press);
    // The next login tells what became of them.
    if (Code === CONNECTION_LOST) return;
    // What the answer brings knows nothing of later presses: on a slow line they would seem to be lost.
    for (const { gloop, Level, Exp, left } of this.unanswered) {
      Object.assign(gloop, { Level, Exp });
      GameDataPlayer.setItemCount(GameDataRole.getCostItem(gloop.ID), left);
      GameDataRole.tellOfLevel(gloop);
    }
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
