import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/facts/battle_rows";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { DuelSideView } from "./duel_side_view";
import { type DuelReport, duelSides } from "./duel_sides";
import { FightEventType, type PvpFigure } from "./fight_events";
import { FightManager } from "./fight_manager";
import { fightPace } from "./fight_pace";
import { isOwnSkill } from "./fight_skins";
import { showHall } from "./hall_room";

export interface DuelParam {
  result: DuelReport;
  cfg: FieldStateConfig;
  /** Starts the fight. */
  callback: () => void;
  /** How many come in before the first blow. */
  total?: number;
}

const SIGNS = { ready: "i18n_31310002", go: "i18n_31310003", ko: "i18n_31310004" } as const;
/** Seconds that a sign stands. */
const SIGN = 0.8;

/** The screen around a fight between two players: both sides with their gloops, and what each of them does. */
@component("fight_pvp_view")
export class FightPvpView extends GameView {
  static readonly resPath = "fight/views/fight_pvp_view";
  /** The fight goes on above. */
  override displayType = DisplayType.FreeFloat;

  @ncg({ list: ["own", "other"], type: DuelSideView }) sides: DuelSideView[];
  @ncg("versus.line.time:lab") lblTime: Label;
  @ncg("sign") nSign: Node;
  @ncg("sign.text:lab") lblSign: Label;
  @ncg("buttons.pause:but.face.label:lab") lblPause: Label;
  /** Seconds until the fight is called off. */
  private left = 0;
  /** Who has still to come in before it begins. */
  private awaited = 0;
  /** Most that one gloop has done: the bars compare with it. */
  private most = 0;
  private readonly effects = new Map<string, number>();
  private done: (() => void) | undefined = undefined;
  private isSkipped = false;

  override onShow({ result, cfg, callback, total = 0 }: DuelParam) {
    // The next fight may begin before the last one's sign is gone.
    this.unschedule(this.finish);
    this.done = undefined;
    for (const [i, side] of duelSides(result).entries()) this.sides[i].show(side);
    this.left = Math.max(0, cfg.LastTime / 1000);
    this.awaited = total;
    this.most = 0;
    this.effects.clear();
    this.isSkipped = false;
    this.nSign.active = false;
    this.showTime();
    this.showPause(false);
    this.listen();
    showHall(false);
    callback();
    if (total === 0) this.begin();
  }

  override onClose() {
    Notifier.ignoreScope(this);
    this.unschedule(this.finish);
    tweens.stopTarget(this.nSign);
    // Without its screen the fight still has to come to its end.
    if (fightPace.paused) FightManager.resume();
    showHall(true);
    // A page of the hall may take its place while the last sign stands.
    this.finish();
  }

  override update(seconds: number) {
    if (!this.isShow || fightPace.paused || this.awaited > 0 || this.done) return;
    this.left = Math.max(0, this.left - seconds * FightManager.getTimeScale());
    this.showTime();
  }

  /** The fight is over: the last blow has its moment before the hall comes back. */
  showEnd(done: () => void) {
    this.unschedule(this.finish);
    this.done = done;
    if (this.isSkipped || !this.isShow) return this.finish();
    this.showSign("ko");
    this.scheduleOnce(this.finish, SIGN + 0.4);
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
    if (this.awaited > 0 || this.nSign.active || this.done) return;
    if (fightPace.paused) FightManager.resume();
    else FightManager.pause();
    this.showPause(fightPace.paused);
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

  /** Once everybody stands there, the fight waits for the sign. */
  private onEntered() {
    if (this.awaited > 0 && --this.awaited === 0) this.begin();
  }

  private begin() {
    FightManager.pause();
    this.showSign("ready", () =>
      this.showSign("go", () => {
        this.nSign.active = false;
        if (!this.isSkipped) FightManager.resume();
      }),
    );
  }

  private onHealth({ teamId = 1, hp, maxHp }: { teamId?: number; hp: number; maxHp: number }) {
    this.sides[teamId]?.showHealth(hp, maxHp);
  }

  private onEffect({ teamId, gloopId, value }: PvpFigure) {
    const bar = this.sides[teamId]?.barOf(gloopId);
    if (!bar) return;
    const key = `${teamId}:${gloopId}`;
    const total = (this.effects.get(key) ?? 0) + value;
    this.effects.set(key, total);
    bar.changeEffect({ value });
    if (total <= this.most) return;
    this.most = total;
    for (const side of this.sides) for (const each of side.bars) each.changeMax(total);
  }

  private onFallen(gloopId: number, team = 0) {
    this.sides[team]?.barOf(gloopId)?.dead();
  }

  private onCooldown(skillId: number, rest: number, cast: number, team: number, unitId: number) {
    this.barOfSkill(skillId, team, unitId)?.cooldown(rest, cast);
  }

  private onCooldownChanged(skillId: number, change: number, team: number, unitId: number) {
    this.barOfSkill(skillId, team, unitId)?.changeCooldown(change);
  }

  /** A gloop's bar, if the skill is its own: the others are not worth waiting for. */
  private barOfSkill(skillId: number, team: number, unitId: number) {
    const gloopId = this.sides[team]?.gloopOf(unitId);
    if (gloopId === undefined || !isOwnSkill(skillId, gloopId)) return undefined;
    return this.sides[team].barOf(gloopId);
  }

  private readonly finish = () => {
    const { done } = this;
    this.done = undefined;
    done?.();
  };

  private showSign(sign: keyof typeof SIGNS, done?: () => void) {
    tweens.stopTarget(this.nSign);
    this.lblSign.text = SIGNS[sign];
    Object.assign(this.nSign, { active: true, opacity: 255, scale: 1.6 });
    const move = tween(this.nSign)
      .to(0.16, { scale: 1 }, { easing: "backOut" })
      .delay(SIGN - 0.16);
    (done ? move.call(done) : move).start();
  }

  private showTime() {
    this.lblTime.text = TimeUtils.getFormatTime2(this.left);
  }

  private showPause(paused: boolean) {
    this.lblPause.text = paused ? "i18n_31310001" : "i18n_758";
  }
}
