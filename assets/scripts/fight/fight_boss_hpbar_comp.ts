import { component } from "#engine/component";
import { FightHpbarComp } from "./fight_hpbar_comp";

/** Between a boss and its bar; a boss whose drawing still loads is taken for this high. */
const ABOVE = 26;
const USUAL_HEIGHT = 220;
/** Further up is the fight's title. */
const HIGHEST = 312;

/** A boss's health, over its head. */
@component("fight_boss_hpbar_comp")
export class FightBossHpbarComp extends FightHpbarComp {
  protected override get rise() {
    return Math.min(HIGHEST, (this.owner?.height || USUAL_HEIGHT) + ABOVE);
  }

  protected override get hidesWhenFull() {
    return false;
  }
}
