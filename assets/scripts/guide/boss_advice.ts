import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { FieldStateConfig } from "#scripts/battle/facts/battle_rows";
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
const step = { attack: -1, health: -2, speech: -3, call: -4 };
const BOSS_STAGE = -1;
/** A boss that hardly lost any health is not waited for until the player is many times as strong. */
const LEAST_DEALT = 0.4;

/** After a lost boss fight the player always sees what to do next: grow stronger first, then call the boss again. */
class BossAdvice {
  /** Fighting power with which the boss is worth another try; anything above the power of the lost fight at first. */
  private needed = 0;
  private hasPointed = false;
  private heroFell = false;

  init() {
    Notifier.listen(GameEventType.GAME_FIGHT_END, this.onFightEnd, this);
    // The button that calls the boss comes with the fight.
    const soon = () => scheduler.once(this, this.advise);
    Notifier.listen(FightEventType.BEGIN, soon, this);
    Notifier.listen(GameEventType.GAME_DATA_PROP, soon, this);
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, soon, this);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.giveWay, this);
    Notifier.listen(FightEventType.ROLE_DEAD, (_gloop, team) => (this.heroFell ||= !team), this);
  }

  private onFightEnd(reason: number, { Type, BossFieldID }: FieldStateConfig) {
    const lostToBoss = reason === EndReason.Lose && Type === MainFieldType && BossFieldID === BOSS_STAGE;
    if (!lostToBoss) {
      this.heroFell = false;
      return;
    }
    const dealt = Math.max(LEAST_DEALT, 1 - bossAttempt.left);
    // Power counts twice: it strikes harder and stands longer.
    const growth = this.isFirst ? 1 : Math.sqrt(1 / dealt);
    this.needed = GameDataPlayer.getFP() * growth;
    this.hasPointed = false;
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
    else if (GameDataPlayer.getFP() > this.needed) guide.insist(step.call);
    else if (!this.hasPointed && !guide.current) this.pointAtUpgrade();
  }

  /** The speech is about the fight: it must not lie over a window that opens meanwhile. */
  private giveWay() {
    const guide = neighbour("GuideManager");
    if (guide.current?.id === step.speech && !isOnMainView()) guide.interruptGuide();
  }

  private pointAtUpgrade() {
    const prop = this.heroFell ? "HpProp" : "AttackProp";
    if (GameDataPlayer.getEnoughExpend(prop, GameDataPlayer.getGamePlayerPropLevel(prop)) < 0) return;
    this.hasPointed = true;
    neighbour("GuideManager").tryGuide(this.heroFell ? step.health : step.attack);
  }
}

export const bossAdvice = new BossAdvice();
