import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showItems } from "#scripts/commons/goods/show_items";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { type DuelSide, getDuelSides } from "./duel_sides";
import { FightEventType } from "./fight_events";
import { FightManager, type FightReport } from "./fight_manager";
import { fightPace } from "./fight_pace";
import { isOwnSkill } from "./fight_skins";
import { showHallBars } from "./hall_bars";
import type { RoundGloop } from "./round_fight";
import { TianGongFightRole } from "./tiangong_fight_role";

const REWARD_SCALE = 0.74;
const OWN_SIDE = 0;
const OPPONENT_SIDE = 1;
const RESULT_SECONDS = 1.1;

/** Report of one round. Only the first round has these additional fields. */
export interface RoundRecord extends FightReport {
  blopInfo?: readonly (RoundGloop | undefined)[];
  rewards?: readonly { itemId?: number; item?: number; count: number }[];
}

interface RoundParam {
  result: RoundRecord;
  cfg: FieldStateConfig;
  /** Starts the round. */
  callback: () => void;
}

/** Name of a level, with the IDs of its first and last stage. */
export interface LevelInfo {
  name: string;
  first: number;
  last: number;
}

/** The screen around a fight in rounds: a card per gloop, the round, remaining enemies and rewards. */
export abstract class RoundFightView<Round extends RoundRecord = RoundRecord> extends GameView {
  /** Leaves the fight behind this page visible. */
  override displayType = DisplayType.FreeFloat;

  @ncg("sign.name.level:lab") levelLabel: Label;
  @ncg({ list: "sign.line.round[1-3]" }) rounds: Node[];
  @ncg("sign.line.time:lab") timeLabel: Label;
  @ncg("sign.line.enemies:lab") enemiesLabel: Label;
  @ncg({ list: "board.main.card[1-3]", type: TianGongFightRole }) fighters: TianGongFightRole[];
  @ncg({ list: "board.aid.card[1-3]", type: TianGongFightRole }) helpers: TianGongFightRole[];
  @ncg("board.rewards.items") rewardList: Node;
  @ncg("victory") victory: Node;
  @ncg("defeat") defeat: Node;
  private readonly cards = new Map<number, TianGongFightRole>();
  private side: DuelSide | undefined = undefined;
  /** Seconds left until the time limit of the round. */
  private secondsLeft = 0;
  private enemiesLeft = 0;
  private isSkipped = false;
  /** Returns to the main line. */
  private done: (() => void) | undefined = undefined;
  /** Highest amount by one helper. The others are relative to it. */
  private highestTotal = 0;

  protected abstract getLevel(): LevelInfo;
  protected abstract isWon(): boolean;
  /** Called when the fight is over or was left. */
  protected abstract finish(): void;
  /** Called when the screen is destroyed, so that the result can't be shown any more. */
  protected abstract leave(): void;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.WEST_JOURNEY_HP_CHANGE, this.onHealth, this);
    Notifier.listen(FightEventType.ARENA_PVP_DAMAGE, this.onEffect, this);
    Notifier.listen(FightEventType.ARENA_PVP_RECOVER_HP, this.onEffect, this);
    Notifier.listen(FightEventType.ROLE_DEAD, this.onFallen, this);
    Notifier.listen(FightEventType.SKILL_COOLDOWN, this.onCooldown, this);
    Notifier.listen(FightEventType.CHANGE_SKILL_CD, this.onCooldownChanged, this);
  }

  override onShow({ result, cfg, callback }: RoundParam) {
    // Hide the last result, which may still be shown when the next fight begins.
    this.hideSign();
    const records = result.FightInfo ?? [];
    this.side = getDuelSides(result)[OWN_SIDE];
    if (result.isBegin) this.showFight(result as Round);
    this.showRound(cfg);
    this.secondsLeft = cfg.LastTime / 1000;
    this.enemiesLeft = records.filter(isMonster).length;
    this.showEnemiesAndTime();
    showHallBars(false);
    callback();
  }

  override onClose() {
    // End now, because another page of the hall may replace this one while the result is shown.
    this.end();
    this.hideSign();
    RewardItemFactory.putFromParent(this.rewardList);
    showHallBars(true);
  }

  override onDestroy() {
    super.onDestroy();
    this.leave();
  }

  override update(seconds: number) {
    if (!this.isShow || fightPace.isPaused || !FightManager.isInFighting) return;
    this.secondsLeft = Math.max(0, this.secondsLeft - seconds * FightManager.getTimeScale());
    this.timeLabel.text = TimeUtils.getFormatTime2(this.secondsLeft);
  }

  /**
   * Shows the result for a moment, then returns to the main line. If the player has skipped the fight,
   * returns immediately.
   */
  showEnd(done: () => void) {
    this.done = done;
    if (this.isSkipped || !this.isShow) return this.end();
    const resultSign = this.isWon() ? this.victory : this.defeat;
    Object.assign(resultSign, { active: true, scale: 1.6 });
    tween(resultSign).to(0.16, { scale: 1 }, { easing: "backOut" }).start();
    this.scheduleOnce(this.end, RESULT_SECONDS);
  }

  private readonly end = () => {
    const { done } = this;
    this.done = undefined;
    if (!done) return;
    this.finish();
    done();
  };

  @ccg("board.skip:but")
  onSkip() {
    if (this.isSkipped) return;
    this.isSkipped = true;
    if (this.done) this.end();
    else FightManager.leaveReport();
  }

  /** Shows what stays the same in all rounds. */
  protected showFight({ blopInfo = [], rewards = [] }: Round) {
    const helperIds = this.side?.gloops.filter(({ isSupport }) => isSupport).map(({ id }) => id) ?? [];
    const gloops = blopInfo.filter((gloop) => gloop !== undefined);
    this.cards.clear();
    this.highestTotal = 0;
    this.showCards(
      this.fighters,
      gloops.filter(({ id }) => !helperIds.includes(id)),
    );
    this.showCards(
      this.helpers,
      gloops.filter(({ id }) => helperIds.includes(id)),
    );
    showItems(this.rewardList, rewards, { scale: REWARD_SCALE });
  }

  private showCards(cards: readonly TianGongFightRole[], gloops: readonly RoundGloop[]) {
    for (const [index, card] of cards.entries()) {
      const gloop = gloops[index];
      card.node.active = gloop !== undefined;
      if (!gloop) continue;
      card.init({ ...gloop, roleName: gloop.name });
      card.changeEffect(0, 0);
      this.cards.set(gloop.id, card);
    }
  }

  /** Shows a round, which begins with full health. */
  private showRound({ ID }: FieldStateConfig) {
    const { name, first, last } = this.getLevel();
    this.levelLabel.text = name;
    for (const [index, node] of this.rounds.entries()) {
      node.active = first + index <= last;
      node.opacity = first + index <= ID ? 255 : 90;
    }
    for (const card of this.cards.values()) card.coolDown(0, 0);
    for (const card of this.fighters) {
      card.deadMark.active = false;
      card.setBloodPrecent(1);
    }
    this.showInFront();
  }

  private hideSign() {
    this.unschedule(this.end);
    this.done = undefined;
    this.isSkipped = false;
    for (const resultSign of [this.victory, this.defeat]) {
      tweens.stopTarget(resultSign);
      resultSign.active = false;
    }
  }

  private showInFront() {
    const inFront = this.fighters.find((card) => card.node.active && !card.isDead);
    for (const card of this.fighters) card.setInFront(card === inFront);
  }

  private showEnemiesAndTime() {
    this.enemiesLabel.text = this.enemiesLeft;
    this.timeLabel.text = TimeUtils.getFormatTime2(this.secondsLeft);
  }

  private onHealth({ id, hp, maxHp }: { id: number; hp: number; maxHp: number }) {
    const card = this.cards.get(id);
    if (card && this.fighters.includes(card) && maxHp > 0) card.setBloodPrecent(hp / maxHp);
  }

  private onEffect({ teamId, gloopId, value }: { teamId: number; gloopId: number; value: number }) {
    const card = this.cards.get(gloopId);
    if (teamId !== OWN_SIDE || !card || !this.helpers.includes(card)) return;
    card.changeEffect(this.highestTotal, value);
    if (card.shownTotal <= this.highestTotal) return;
    this.highestTotal = card.shownTotal;
    for (const helper of this.helpers) helper.changeEffect(this.highestTotal, 0);
  }

  private onFallen(id: number, team = OWN_SIDE) {
    if (team === OPPONENT_SIDE) this.enemiesLeft = Math.max(0, this.enemiesLeft - 1);
    else this.cards.get(id)?.setRoleDead();
    this.showInFront();
    this.showEnemiesAndTime();
  }

  private onCooldown(skillId: number, restMs: number, castMs: number, team: number, unitId: number) {
    this.findCardOfSkill(skillId, team, unitId)?.coolDown(restMs, castMs);
  }

  private onCooldownChanged(skillId: number, change: number, team: number, unitId: number) {
    this.findCardOfSkill(skillId, team, unitId)?.changeCoolDown(change);
  }

  /** Returns the card of a gloop if the skill is its own. Other cooldowns aren't shown. */
  private findCardOfSkill(skillId: number, team: number, unitId: number) {
    const id = team === OWN_SIDE ? this.side?.gloopIdByUnitId.get(unitId) : undefined;
    return id !== undefined && isOwnSkill(skillId, id) ? this.cards.get(id) : undefined;
  }
}

const isMonster = (entry: FightInfo) =>
  entry._type === EFightInfo.EFightInfo_AddUnit &&
  ConfigLoad.NpcAttributeData.getDataById(entry.UnitSid) !== undefined;
