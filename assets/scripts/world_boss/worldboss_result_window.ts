import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showBoss } from "./boss_looks";
import GameDataWorldBoss from "./gamedata_worldboss";

/** Outcome of the last fight: the damage, and the change in the player's rank. */
@component("worldboss_result_window")
export class WorldbossResultWindow extends PopUp {
  static readonly resPath = "prefab/hall/worldboss/worldboss_result_window";

  @ncg({ path: "window.stage.boss", type: "Skeleton" }) boss: Skeleton;
  @ncg("window.stage.record") newRecord: Node;
  @ncg("window.damage:lab") damage: Label;
  @ncg("window.best.value:lab") best: Label;
  @ncg("window.place.before:lab") formerRankLabel: Label;
  @ncg("window.place.arrow") arrow: Node;
  @ncg("window.place.now:lab") now: Label;

  override onShow() {
    const { FightDamage = 0, Rank = 0 } = GameDataWorldBoss.fightMsg ?? {};
    const { FightDamage: bestDamage = 0, rankIdx = 0 } = GameDataWorldBoss.lastInfo ?? {};
    showBoss(this.boss);
    AudioHelper.playEffect(Const.Music.Complete);
    this.newRecord.active = FightDamage > bestDamage;
    this.damage.text = Util.formatNumber(FightDamage);
    this.best.text = Util.formatNumber(Math.max(bestDamage, FightDamage));
    // Show the previous rank only if it has changed.
    const hasMoved = rankIdx > 0 && Rank !== rankIdx;
    this.formerRankLabel.node.active = hasMoved;
    this.arrow.active = hasMoved;
    this.formerRankLabel.text = rankIdx;
    this.now.text = Rank || "--";
  }

  @ccg("window.ranking:but")
  onClickRanking() {
    this.close();
    openWindow("worldboss_rank_window");
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }
}
