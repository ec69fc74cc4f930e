import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { Util } from "#scripts/global/definitions/util";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";
import { showBoss } from "./guild_display";

/** Maximum size of the boss in the window's scenery. */
const MAX_BOSS_SIZE = { width: 420, height: 250 };

/** Outcome of a fight with the guild boss. */
export interface BossFightReward {
  damage: number;
  /** Number of guild coins earned. */
  rewardValue: number;
  /** Whether this fight defeated the boss. */
  lastskill: boolean;
}

/** Shows the outcome of the player's last fight with the guild boss. */
@component("guild_boss_win_window")
export class GuildBossWinWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_boss/guild_boss_win_window";

  @ncg({ path: "window.stage.boss", type: "Skeleton" }) boss: Skeleton;
  @ncg("window.stage.last") lastBlow: Node;
  @ncg("window.damage:lab") damage: Label;
  @ncg("window.reward.count:lab") count: Label;

  override onShow({ damage, rewardValue, lastskill }: BossFightReward) {
    AudioHelper.playEffect(Const.Music.Complete);
    const bossId = GuildManager.getBattleBossData()?.id ?? GuildManager.getCurBossId();
    showBoss(this.boss, bossId, MAX_BOSS_SIZE, 0.76);
    this.lastBlow.active = lastskill;
    this.damage.text = Util.formatNumber(damage);
    this.count.text = `+${rewardValue}`;
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }
}
