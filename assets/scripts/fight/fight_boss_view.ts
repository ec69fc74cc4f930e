import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { bossAttempt } from "./boss_attempt";
import { FightEventType } from "./fight_events";
import { FightManager } from "./fight_manager";
import { FightModel, ViewEvent } from "./fight_model";
import type { FightRoleModel } from "./fight_role_model";
import { RoleEvent } from "./role_events";
import { TrailingBar } from "./trailing_bar";

const { MainFieldType, DungeonTypeBossRush, DungeonTypeCoin, DungeonTypeRemains, MonsterType } = AppConst;

/** Fights whose boss has its health bar at the top. All others show their boss in their own way. */
const FIGHTS_WITH_BAR: readonly (number | undefined)[] = [
  MainFieldType,
  DungeonTypeBossRush,
  DungeonTypeCoin,
  DungeonTypeRemains,
];

const PANEL_Y_BELOW_COUNT = -46;

/** Speed at which lost health disappears from the bar, in bar lengths per second. */
const FALL_SPEED = 0.8;

/** Announces a boss, shows its health, and lets the player challenge it again after a defeat. */
@component("FightBossView")
export class FightBossView extends BaseComponent {
  @ncg("panel") panel: Node;
  @ncg("panel.frame.window.head:spr") head: Sprite;
  @ncg("panel.hp:pro") bar: ProgressBar;
  @ncg("panel.hp:pro.behind") trailNode: Node;
  @ncg("panel.left:lab") healthLabel: Label;
  @ncg("warning") warning: Node;
  @ncg("call:but") callButton: Button;
  private health: TrailingBar;
  private model: FightModel | undefined = undefined;
  private boss: FightRoleModel | undefined = undefined;
  private type: number | undefined = undefined;

  init() {
    this.health = new TrailingBar(this.bar, this.trailNode);
    for (const node of [this.panel, this.warning, this.callButton.node]) node.active = false;
    Notifier.listen(FightEventType.BEGIN, this.onBegin, this);
    registerGuideTargets(this, { boss_call: () => this.callButton.node });
  }

  override update(seconds: number) {
    if (this.boss) this.health.shrinkTrail(FALL_SPEED * seconds);
  }

  override onDestroy() {
    super.onDestroy();
    this.leaveBoss();
    this.model?.notifier.ignoreScope(this);
  }

  /** Challenges the boss. Until then, the server repeats the stages before it. */
  @ccg("call:but")
  onCall() {
    this.callButton.interactable = false;
    Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["boss_fight"]);
  }

  private onBegin(stage: FieldStateConfig) {
    this.type = stage.Type;
    this.followModel();
    const isMainLine = stage.Type === MainFieldType;
    const repeats = GameDataPlayer.getGamePlayer().CurProgressLoop === 1;
    this.callButton.interactable = true;
    this.callButton.node.active = isMainLine && repeats && stage.BossFieldID > 0;
    if (isMainLine && isBossStage(stage)) this.announce();
  }

  /**
   * Listens to the current hall's model. Each hall has its own, which exists by the time of the first fight.
   */
  private followModel() {
    const model = FightManager._fightModel;
    if (model === this.model || !(model instanceof FightModel)) return;
    this.model?.notifier.ignoreScope(this);
    this.model = model;
    model.notifier.listen(ViewEvent.RoleIn, this.onRoleIn, this);
    model.notifier.listen(ViewEvent.RoleOut, (role) => role === this.boss && this.leaveBoss(), this);
    model.notifier.listen(ViewEvent.Clear, this.leaveBoss, this);
  }

  private onRoleIn(role: FightRoleModel) {
    if (!FIGHTS_WITH_BAR.includes(this.type) || role.getMonsterType() !== MonsterType.Boss) return;
    this.leaveBoss();
    this.boss = role;
    role.notifier.listen(RoleEvent.RoleHp, this.showHealth, this);
    this.head.frame = `images/fight/head/${role.sid}`;
    // In a dungeon, move the panel below the stage counter.
    this.panel.y = this.type === MainFieldType ? 0 : PANEL_Y_BELOW_COUNT;
    this.panel.active = true;
    this.health.set(1, 0);
    this.showHealth();
  }

  private leaveBoss() {
    this.boss?.notifier.ignoreScope(this);
    this.boss = undefined;
    if (this.panel?.isValid) this.panel.active = false;
  }

  private showHealth() {
    const [hp, maxHp] = this.boss?.getHpProgress() ?? [0, 0];
    const fraction = maxHp > 0 ? Math.max(0, hp / maxHp) : 0;
    this.health.set(fraction);
    bossAttempt.remainingHealth = fraction;
    this.healthLabel.text = `${Math.ceil(fraction * 100)}%`;
  }

  private announce() {
    tweens.stopTarget(this.warning);
    Object.assign(this.warning, { active: true, opacity: 255, scale: 0 });
    tween(this.warning)
      .to(0.28, { scale: 1 }, { easing: "backOut" })
      .delay(1.1)
      .to(0.14, { scale: 0.9, opacity: 0 }, { easing: "quadIn" })
      .hide()
      .start();
  }
}
