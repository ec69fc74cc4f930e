import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType, TouchMode } from "#scripts/client_core/screens/ui_enum";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { Util } from "#scripts/global/definitions/util";

/** A fight that the server has already simulated. `callback` starts its replay. */
interface LampReport {
  callback(): void;
}

/** Overlay for the Lamp Trial. It shows the boss's health bars one after the other. */
@component("fight_lamp_view")
export class FightLampView extends BaseWindow {
  static readonly resPath = "fight/views/fight_lamp_view";

  override displayType = DisplayType.FreeFloat;
  override touchMode = TouchMode.None;

  @ncg({ path: "lamp_bar", type: "ProgressBar" }) bar: ProgressBar;
  @ncg("lamp_bar.tag") tag: Node;
  @ncg("lamp_bar.tag.level:lab") level: Label;
  @ncg("lamp_bar.health:lab") healthLabel: Label;
  @ncg("skip:but") skipButton: Button;
  private emptyBarCount = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.LAMP_BOSS_HP_CHANGE, this.onBossHp, this);
  }

  override onShow(report?: LampReport) {
    this.emptyBarCount = 0;
    this.bar.progress = 1;
    this.level.text = 0;
    this.healthLabel.text = "";
    // Only a fight whose result is known can be skipped.
    this.skipButton.node.active = report !== undefined;
    report?.callback();
  }

  @ccg("skip:but")
  onClickSkip() {
    this.skipButton.node.active = false;
    FightManager.jumpFight();
  }

  private onBossHp({ hp, maxHp, fightLv }: { hp: number; maxHp: number; fightLv: number }) {
    this.bar.progress = maxHp > 0 ? hp / maxHp : 0;
    this.healthLabel.text = Util.formatNumber(hp);
    this.level.text = fightLv;
    if (fightLv > this.emptyBarCount) this.pulseTag();
    this.emptyBarCount = fightLv;
  }

  /** Enlarges the label for a moment when another health bar is empty. */
  private pulseTag() {
    tweens.stopTarget(this.tag);
    this.tag.scale = 1.5;
    tween(this.tag).to(0.25, { scale: 1 }, { easing: "backOut" }).start();
  }
}
