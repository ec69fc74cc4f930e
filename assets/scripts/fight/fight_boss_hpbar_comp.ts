import { component } from "#engine/component";
import { FightHpbarComp } from "./fight_hpbar_comp";

/** Distance between a boss and its health bar. */
const ABOVE = 26;
/** Assumed height of a boss whose figure is still loading. */
const USUAL_HEIGHT = 220;
/** Highest position, because the fight's title is above it. */
const HIGHEST = 312;

/** A boss's health bar, above its head. */
@component("fight_boss_hpbar_comp")
export class FightBossHpbarComp extends FightHpbarComp {
  protected override get rise() {
    return Math.min(HIGHEST, (this.owner?.height || USUAL_HEIGHT) + ABOVE);
  }

  protected override get hidesWhenFull() {
    return false;
  }
}
