import { component } from "#engine/component";
import { FightHpbarComp } from "./fight_hpbar_comp";

/** Distance between a boss and its health bar. */
const BAR_DISTANCE = 26;
/** Assumed height of a boss whose figure is still loading. */
const DEFAULT_HEIGHT = 220;
/** Maximum height of the bar above the boss's feet, so that it stays below the fight's title. */
const MAX_Y = 312;

/** A boss's health bar, above its head. */
@component("fight_boss_hpbar_comp")
export class FightBossHpbarComp extends FightHpbarComp {
  protected override get offsetY() {
    return Math.min(MAX_Y, (this.owner?.height || DEFAULT_HEIGHT) + BAR_DISTANCE);
  }

  protected override get hidesWhenFull() {
    return false;
  }
}
