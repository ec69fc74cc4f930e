import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { FieldStateConfig } from "#scripts/battle/facts/battle_rows";
import { isBossStage } from "#scripts/battle/facts/fight_const";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import "#scripts/client_core/screens/ui_events";
import { isCovered, isOnMainView } from "#scripts/commons/guide/guide_focus";
import { bossAttempt } from "#scripts/fight/boss_attempt";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuideFlagType } from "#scripts/game_data/guide_flags";
import { GameEventType } from "#scripts/global/facts/game_event";
import { mustWait } from "#scripts/global/windows/turns";
import { AppConst } from "#scripts/protocol/app_const";
import { GuideTargetHandler } from "./guide_target_handler";

const { MainFieldType, EndReason } = AppConst;

/** Steps of the guide that belong to no chain. */
const step = { attack: -1, health: -2, speech: -3, call: -4, chest: -5, blessing: -6 };
/** A boss that hardly lost any health is not waited for until the player is many times as strong. */
const LEAST_DEALT = 0.5;
/** Nobody wants to be sent into a second defeat. */
const MARGIN = 1.1;
/** Seconds in which the chest of coins gathers enough for several upgrades. */
const FULL_CHEST = 300;
/** Up to this step, back from the mine, the hand is all that a newcomer goes by. Later once for each defeat is enough. */
const LAST_LED_STEP = 10745;

/** After a lost boss fight the player always sees what to do next: grow stronger first, then call the boss again. */
class BossAdvice {
  /** Since the last defeat, at the blessings, at an upgrade, and at the chest of coins. */
  private hasPointed = { blessing: false, upgrade: false, chest: false };
  private heroFell = false;

  init() {
    Notifier.listen(GameEventType.GAME_FIGHT_END, this.onFightEnd, this);
    // The button that calls the boss comes with the fight.
    const soon = () => scheduler.once(this, this.advise);
    Notifier.listen(FightEventType.BEGIN, soon, this);
    Notifier.listen(FightEventType.BEGIN, this.leaveRoad, this);
    Notifier.listen(GameEventType.GAME_DATA_PROP, soon, this);
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, soon, this);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.giveWay, this);
    Notifier.listen(FightEventType.ROLE_DEAD, (_gloop, team) => (this.heroFell ||= !team), this);
  }

  private onFightEnd(reason: number, stage: FieldStateConfig) {
    const lostToBoss = reason === EndReason.Lose && stage.Type === MainFieldType && isBossStage(stage);
    const byFall = this.heroFell;
    this.heroFell = false;
    if (!lostToBoss) return;
    const growth = MARGIN / Math.max(LEAST_DEALT, 1 - bossAttempt.left);
    this.hasPointed = { blessing: false, upgrade: false, chest: false };
    GameDataGuide.lastDefeat = {
      power: GameDataPlayer.getFP() * growth,
      strength: strengthFor(byFall) * growth,
      byFall,
    };
  }

  private get isFirst() {
    return !GameDataGuide.getGuideFlag(GuideFlagType.Defeat);
  }

  private advise() {
    // While he may be called, a boss has won. Under a window, his button waits until that is closed.
    const call = GuideTargetHandler.getTarget({ type: "boss_call" });
    if (!(call instanceof Node) || isCovered(call) || mustWait(this.isFirst ? "lesson" : "hint")) return;
    const guide = neighbour("GuideManager");
    if (!guide.isOpen() || guide.isForceGuiding()) return;
    if (this.isFirst) guide.insist(step.speech);
    else if (this.isStronger) guide.insist(step.call);
    else if (!this.pointAtBlessings()) this.pointAtGrowth();
  }

  private get isLed() {
    const next = GameDataGuide.getNextGuideId();
    return next > 0 && next <= LAST_LED_STEP;
  }

  private get isStronger() {
    const { power, strength, byFall } = GameDataGuide.lastDefeat;
    return GameDataPlayer.getFP() > power || strengthFor(byFall) > strength;
  }

  /** The speech is about the fight: it must not lie over a window that opens meanwhile. */
  private giveWay() {
    const guide = neighbour("GuideManager");
    if (guide.current?.id === step.speech && !isOnMainView()) guide.interruptGuide();
  }

  /** Nothing about the road lies over a fight of another kind, and no hand points at what a boss fight hides. */
  private leaveRoad(stage: FieldStateConfig) {
    const guide = neighbour("GuideManager");
    const shown = guide.current?.id;
    const isHidden = isBossStage(stage) && (shown === step.blessing || shown === step.chest);
    const isOwn = Object.values(step).some((id) => id === shown);
    if (isHidden || (stage.Type !== MainFieldType && isOwn)) guide.interruptGuide();
  }

  /** Nothing else makes him so much stronger at once. */
  private pointAtBlessings() {
    if (this.hasPointed.blessing || !neighbour("GameDataBlessing").isMissed()) return false;
    const guide = neighbour("GuideManager");
    guide.insist(step.blessing);
    this.hasPointed.blessing = guide.current?.id === step.blessing;
    return this.hasPointed.blessing;
  }

  /** At an upgrade that the player can pay, or else at the coins that his gloops have gathered. */
  private pointAtGrowth() {
    const guide = neighbour("GuideManager");
    // A quest's own hint may wait for coins as well.
    const prop = guide.current ? guide.current.target?.prop : wantedProp();
    if (!prop) return;
    if (coinsLeft(prop) < 0) {
      if (this.hasPointed.chest || neighbour("gamedata_idle_reward").idleTime < FULL_CHEST) return;
      guide.insist(step.chest);
      this.hasPointed.chest = guide.current?.id === step.chest;
    } else if (!guide.current && canPayHint(prop) && (this.isLed || !this.hasPointed.upgrade)) {
      this.hasPointed.upgrade = true;
      guide.tryGuide(prop === "HpProp" ? step.health : step.attack);
    }
  }
}

/** How much of a boss the player can beat: by each blow, and by each second that he stands, unless time ran out. */
function strengthFor(byFall: boolean) {
  const attack = GameDataPlayer.getGamePlayerPropValue("AttackProp");
  return byFall ? attack * GameDataPlayer.getGamePlayerPropValue("HpProp") : attack;
}

/** After the next level of a property. */
const coinsLeft = (prop: string) =>
  GameDataPlayer.getEnoughExpend(prop, GameDataPlayer.getGamePlayerPropLevel(prop));

/** The hand asks for two levels, and must not stay on a grey button after the first. */
const canPayHint = (prop: string) =>
  coinsLeft(prop) >= GameDataPlayer.getPropCost(prop, GameDataPlayer.getGamePlayerPropLevel(prop) + 1);

/** Who fell needs both, the cheaper one first; whose time ran out needs to strike harder. */
const wantedProp = () =>
  GameDataGuide.lastDefeat.byFall && coinsLeft("HpProp") >= coinsLeft("AttackProp") ? "HpProp" : "AttackProp";

export const bossAdvice = new BossAdvice();
