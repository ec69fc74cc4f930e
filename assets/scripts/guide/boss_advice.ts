import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import "#scripts/client_core/screens/ui_events";
import { isCovered, isOnMainView } from "#scripts/commons/guide/guide_focus";
import { bossAttempt } from "#scripts/fight/boss_attempt";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuideFlagType } from "#scripts/game_data/guide_flags";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { mustPopupWait } from "#scripts/global/windows/popup_queue";
import { AppConst } from "#scripts/protocol/app_const";
import { GuideTargetHandler } from "./guide_target_handler";

const { MainFieldType, EndReason } = AppConst;

/**
 * IDs of the tutorial steps that follow a defeat. They are negative, because they aren't among the steps that
 * every player goes through in order.
 */
const stepIds = { attack: -1, health: -2, speech: -3, call: -4, chest: -5, blessing: -6 };
/**
 * An attempt counts as having dealt at least this share of the boss's health. Otherwise, after a very weak
 * attempt, the player would have to become many times as strong before the guide suggests the next one.
 */
const MIN_DAMAGE_SHARE = 0.5;
/** Margin on the required strength, so that the player isn't sent into a second defeat. */
const SAFETY_FACTOR = 1.1;
/** Seconds after which the chest with the AFK rewards holds enough coins for several upgrades. */
const FULL_CHEST_SECONDS = 300;
/**
 * ID of the step that leads the player back to the hall after their first visit to the mine. Up to this step,
 * new players are always shown the next upgrade. Later, once per defeat is enough.
 */
const LAST_GUIDED_STEP = 10745;

/** Shows the player what to do after a lost boss fight: become stronger first, then call the boss again. */
class BossAdvice {
  /** What the guide has already pointed at since the last defeat. */
  private hasPointed = { blessing: false, upgrade: false, chest: false };
  private hasHeroFallen = false;

  init() {
    Notifier.listen(GameEventType.GAME_FIGHT_END, this.onFightEnd, this);
    // Wait a frame, because the button that calls the boss appears with the fight.
    const adviseInNextFrame = () => scheduler.once(this, this.advise);
    Notifier.listen(FightEventType.BEGIN, adviseInNextFrame, this);
    Notifier.listen(FightEventType.BEGIN, this.endMainLineAdvice, this);
    Notifier.listen(GameEventType.GAME_DATA_PROP, adviseInNextFrame, this);
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, adviseInNextFrame, this);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.endHiddenSpeech, this);
    Notifier.listen(GameEventType.VIEW_OPEN, this.endHiddenSpeech, this);
    Notifier.listen(FightEventType.ROLE_DEAD, (_gloop, team) => (this.hasHeroFallen ||= !team), this);
  }

  private onFightEnd(reason: number, stage: FieldStateConfig) {
    const hasLostToBoss = reason === EndReason.Lose && stage.Type === MainFieldType && isBossStage(stage);
    const byFall = this.hasHeroFallen;
    this.hasHeroFallen = false;
    if (!hasLostToBoss) return;
    const growth = SAFETY_FACTOR / Math.max(MIN_DAMAGE_SHARE, 1 - bossAttempt.remainingHealth);
    this.hasPointed = { blessing: false, upgrade: false, chest: false };
    GameDataGuide.lastDefeat = {
      power: GameDataPlayer.getFP() * growth,
      strength: getStrength(byFall) * growth,
      byFall,
    };
  }

  private get isFirst() {
    return !GameDataGuide.getGuideFlag(GuideFlagType.Defeat);
  }

  private advise() {
    // The button that calls the boss only exists after a defeat. If a window covers the button, wait until
    // the window closes.
    const callButton = GuideTargetHandler.getTarget({ type: "boss_call" });
    if (
      !(callButton instanceof Node) ||
      isCovered(callButton) ||
      mustPopupWait(this.isFirst ? "lesson" : "hint")
    )
      return;
    const guide = getFeature("GuideManager");
    if (!guide.isOpen() || guide.isForceGuiding()) return;
    if (this.isFirst) guide.forceStep(stepIds.speech);
    else if (this.isStronger) guide.forceStep(stepIds.call);
    else if (!this.pointAtBlessings()) this.pointAtGrowth();
  }

  private get isInFirstLessons() {
    const next = GameDataGuide.getNextGuideId();
    return next > 0 && next <= LAST_GUIDED_STEP;
  }

  private get isStronger() {
    const { power, strength, byFall } = GameDataGuide.lastDefeat;
    return GameDataPlayer.getFP() > power || getStrength(byFall) > strength;
  }

  /** Ends the speech about the fight when a window or page opens over the battlefield. */
  private endHiddenSpeech() {
    const guide = getFeature("GuideManager");
    if (guide.current?.id === stepIds.speech && !isOnMainView()) guide.interruptGuide();
  }

  /**
   * Ends advice for the main line when another kind of fight begins, and pointers at things that a boss fight
   * hides.
   */
  private endMainLineAdvice(stage: FieldStateConfig) {
    const guide = getFeature("GuideManager");
    const shown = guide.current?.id;
    const isHidden = isBossStage(stage) && (shown === stepIds.blessing || shown === stepIds.chest);
    const isOwn = Object.values(stepIds).some((id) => id === shown);
    if (isHidden || (stage.Type !== MainFieldType && isOwn)) guide.interruptGuide();
  }

  /**
   * Points at the blessings, which come first because they make the player much stronger at once. Returns
   * false if none is available, or if the guide has already pointed at them since the last defeat.
   */
  private pointAtBlessings() {
    if (this.hasPointed.blessing || !getFeature("GameDataBlessing").isBlessingAvailable()) return false;
    const guide = getFeature("GuideManager");
    guide.forceStep(stepIds.blessing);
    this.hasPointed.blessing = guide.current?.id === stepIds.blessing;
    return this.hasPointed.blessing;
  }

  /**
   * Points at an upgrade that the player can pay for, or else at the chest with the coins of the AFK rewards.
   */
  private pointAtGrowth() {
    const guide = getFeature("GuideManager");
    // Use the property of the current hint, because a quest's hint may be waiting for coins, too.
    const prop = guide.current ? guide.current.target?.prop : getPropToUpgrade();
    if (!prop) return;
    if (getCoinsLeft(prop) < 0) {
      if (this.hasPointed.chest || getFeature("gamedata_idle_reward").idleTime < FULL_CHEST_SECONDS) return;
      guide.forceStep(stepIds.chest);
      this.hasPointed.chest = guide.current?.id === stepIds.chest;
    } else if (!guide.current && canPayHint(prop) && (this.isInFirstLessons || !this.hasPointed.upgrade)) {
      this.hasPointed.upgrade = true;
      guide.tryGuide(prop === "HpProp" ? stepIds.health : stepIds.attack);
    }
  }
}

/** Strength against a boss. Health counts as well, unless the last fight was lost because time ran out. */
function getStrength(byFall: boolean) {
  const attack = GameDataPlayer.getGamePlayerPropValue("AttackProp");
  return byFall ? attack * GameDataPlayer.getGamePlayerPropValue("HpProp") : attack;
}

/** Coins left after the next level of a property; negative if there are too few. */
const getCoinsLeft = (prop: string) =>
  GameDataPlayer.getEnoughExpend(prop, GameDataPlayer.getGamePlayerPropLevel(prop));

/** Whether the player can pay for two levels. With one, the pointer would be left on a gray button. */
const canPayHint = (prop: string) =>
  getCoinsLeft(prop) >= GameDataPlayer.getPropCost(prop, GameDataPlayer.getGamePlayerPropLevel(prop) + 1);

/** Property to upgrade next: the cheaper one, or attack if the last fight was lost because time ran out. */
const getPropToUpgrade = () =>
  GameDataGuide.lastDefeat.byFall && getCoinsLeft("HpProp") >= getCoinsLeft("AttackProp")
    ? "HpProp"
    : "AttackProp";

export const bossAdvice = new BossAdvice();
