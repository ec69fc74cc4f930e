import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { DuelSideView } from "./duel_side_view";
import { type DuelReport, getDuelSides } from "./duel_sides";
import { FightEventType, type GloopAmount } from "./fight_events";
import { FightManager } from "./fight_manager";
import { fightPace } from "./fight_pace";
import { isOwnSkill } from "./fight_skins";
import { showHallBars } from "./hall_bars";

export interface DuelParam {
  result: DuelReport;
  cfg: FieldStateConfig;
  /** Starts the fight. */
  callback: () => void;
  /** Number of units that enter before the first attack. */
  total?: number;
}

const SIGN_TEXTS = { ready: "i18n_31310002", go: "i18n_31310003", ko: "i18n_31310004" } as const;
const SIGN_SECONDS = 0.8;

/** The screen around a fight between two players: both sides, and statistics of their gloops. */
@component("fight_pvp_view")
export class FightPvpView extends GameView {
  static readonly resPath = "fight/views/fight_pvp_view";
  /** Leaves the fight behind this page visible. */
  override displayType = DisplayType.FreeFloat;

  @ncg({ list: ["own", "other"], type: DuelSideView }) sides: DuelSideView[];
  @ncg("versus.line.time:lab") timeLabel: Label;
  @ncg("sign") signNode: Node;
  @ncg("sign.text:lab") signLabel: Label;
  @ncg("buttons.pause:but.face.label:lab") pauseLabel: Label;
  /** Seconds left until the time limit of the fight. */
  private secondsLeft = 0;
  /** Number of units that still have to enter before the fight begins. */
  private awaitedUnits = 0;
  /** Highest sum of damage dealt, damage taken and healing of one gloop. All bars are relative to it. */
  private highestTotal = 0;
  private readonly totalsByGloop = new Map<string, number>();
  private done: (() => void) | undefined = undefined;
  private isSkipped = false;

  override onShow({ result, cfg, callback, total = 0 }: DuelParam) {
    // Cancel the end of the last fight, whose result may still be shown when the next one begins.
    this.unschedule(this.finish);
    this.done = undefined;
    for (const [i, side] of getDuelSides(result).entries()) this.sides[i].show(side);
    this.secondsLeft = Math.max(0, cfg.LastTime / 1000);
    this.awaitedUnits = total;
    this.highestTotal = 0;
    this.totalsByGloop.clear();
    this.isSkipped = false;
    this.signNode.active = false;
    this.showTime();
    this.showPause(false);
    this.listen();
    showHallBars(false);
    callback();
    if (total === 0) this.begin();
  }

  override onClose() {
    Notifier.ignoreScope(this);
    this.unschedule(this.finish);
    tweens.stopTarget(this.signNode);
    // Resume a paused fight, because it has to end even without its screen.
    if (fightPace.isPaused) FightManager.resume();
    showHallBars(true);
    // Finish now, because another page of the hall may replace this one while the result is shown.
    this.finish();
  }

  override update(seconds: number) {
    if (!this.isShow || fightPace.isPaused || this.awaitedUnits > 0 || this.done) return;
    this.secondsLeft = Math.max(0, this.secondsLeft - seconds * FightManager.getTimeScale());
    this.showTime();
  }

  /**
   * Shows "KO" for a moment, then calls `done`. If the player has skipped the fight, calls it immediately.
   */
  showEnd(done: () => void) {
    this.unschedule(this.finish);
    this.done = done;
    if (this.isSkipped || !this.isShow) return this.finish();
    this.showSign("ko");
    this.scheduleOnce(this.finish, SIGN_SECONDS + 0.4);
  }

  @ccg("buttons.skip:but")
  onSkip() {
    if (this.isSkipped) return;
    this.isSkipped = true;
    FightManager.resume();
    FightManager.jumpFight();
  }

  @ccg("buttons.pause:but")
  onPause() {
    if (this.awaitedUnits > 0 || this.signNode.active || this.done) return;
    if (fightPace.isPaused) FightManager.resume();
    else FightManager.pause();
    this.showPause(fightPace.isPaused);
  }

  private listen() {
    const { ARENA_PVP_DAMAGE, ARENA_PVP_BEAR_DMG, ARENA_PVP_RECOVER_HP } = FightEventType;
    for (const event of [ARENA_PVP_DAMAGE, ARENA_PVP_BEAR_DMG, ARENA_PVP_RECOVER_HP])
      Notifier.listen(event, this.onEffect, this);
    Notifier.listen(FightEventType.ADD_ROLE, this.onEntered, this);
    Notifier.listen(FightEventType.ARENA_PVP_HP_CHANGE, this.onHealth, this);
    Notifier.listen(FightEventType.ROLE_DEAD, this.onFallen, this);
    Notifier.listen(FightEventType.SKILL_COOLDOWN, this.onCooldown, this);
    Notifier.listen(FightEventType.CHANGE_SKILL_CD, this.onCooldownChanged, this);
  }

  /** Once all units have entered, pauses the fight to show "Ready" and "Go". */
  private onEntered() {
    if (this.awaitedUnits > 0 && --this.awaitedUnits === 0) this.begin();
  }

  private begin() {
    FightManager.pause();
    this.showSign("ready", () =>
      this.showSign("go", () => {
        this.signNode.active = false;
        if (!this.isSkipped) FightManager.resume();
      }),
    );
  }

  private onHealth({ teamId = 1, hp, maxHp }: { teamId?: number; hp: number; maxHp: number }) {
    this.sides[teamId]?.showHealth(hp, maxHp);
  }

  private onEffect({ teamId, gloopId, value }: GloopAmount) {
    const bar = this.sides[teamId]?.findBar(gloopId);
    if (!bar) return;
    const key = `${teamId}:${gloopId}`;
    const total = (this.totalsByGloop.get(key) ?? 0) + value;
    this.totalsByGloop.set(key, total);
    bar.changeEffect({ value });
    if (total <= this.highestTotal) return;
    this.highestTotal = total;
    for (const side of this.sides) for (const gloopBar of side.bars) gloopBar.changeMax(total);
  }

  private onFallen(gloopId: number, team = 0) {
    this.sides[team]?.findBar(gloopId)?.dead();
  }

  private onCooldown(skillId: number, restMs: number, castMs: number, team: number, unitId: number) {
    this.findBarOfSkill(skillId, team, unitId)?.cooldown(restMs, castMs);
  }

  private onCooldownChanged(skillId: number, change: number, team: number, unitId: number) {
    this.findBarOfSkill(skillId, team, unitId)?.changeCooldown(change);
  }

  /** Returns the bar of a gloop if the skill is its own. Other cooldowns aren't shown. */
  private findBarOfSkill(skillId: number, team: number, unitId: number) {
    const gloopId = this.sides[team]?.getGloopId(unitId);
    if (gloopId === undefined || !isOwnSkill(skillId, gloopId)) return undefined;
    return this.sides[team].findBar(gloopId);
  }

  private readonly finish = () => {
    const { done } = this;
    this.done = undefined;
    done?.();
  };

  private showSign(name: keyof typeof SIGN_TEXTS, done?: () => void) {
    tweens.stopTarget(this.signNode);
    this.signLabel.text = SIGN_TEXTS[name];
    Object.assign(this.signNode, { active: true, opacity: 255, scale: 1.6 });
    const move = tween(this.signNode)
      .to(0.16, { scale: 1 }, { easing: "backOut" })
      .delay(SIGN_SECONDS - 0.16);
    (done ? move.call(done) : move).start();
  }

  private showTime() {
    this.timeLabel.text = TimeUtils.getFormatTime2(this.secondsLeft);
  }

  private showPause(paused: boolean) {
    this.pauseLabel.text = paused ? "i18n_31310001" : "i18n_758";
  }
}
