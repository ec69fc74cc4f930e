import { AppConst } from "#scripts/protocol/app_const";
import { currentFight } from "./current_fight";
import { DUELS } from "./fight_kinds";
import { rightEdge } from "./fight_layer";
import type { FightRoleModel } from "./fight_role_model";

const { DungeonTypeCoin, MonsterType } = AppConst;

/** A gloop's width. */
const GLOOP = 136;
/** So wide a figure fills all that is left beside a gloop. */
const WIDEST = 460;
/** In a duel everybody of the other side stands as much further away: helpers stay with whom they help. */
const DUEL_DISTANCE = 140;

/** An opponent of whom the field has this share in the picture is wholly there. */
const ENOUGH = 0.25;
/** Pixels a second at which others come in as soon as they may be struck. */
const HURRY = 700;

/**
 * Where a role stands across the picture. Weapons reach further than that, and most opponents fall where it ends: they come
 * in sooner than the field says.
 */
export class Standpoint {
  /** Where the field has it. */
  x: number;
  private width = 0;
  /** How much further from the hero it stands than the field says, so that both can be seen. */
  private distance = 0;
  /** So much of its width may be outside the picture. */
  private mostHidden: number;
  private readonly isOpponent: boolean;
  private readonly isActor: boolean;

  constructor(role: FightRoleModel) {
    this.x = role.x;
    this.isOpponent = role.isEnmy();
    this.isActor = role.isActor;
    const isTarget = currentFight.type === DungeonTypeCoin || role.getMonsterType() === MonsterType.Boss;
    // These stay in the picture, wherever their fight begins and however far they are beaten back.
    this.mostHidden = isTarget ? 0 : Number.POSITIVE_INFINITY;
  }

  /**
   * In the field both sides stand belly to belly. The larger one needs room for half of its width between them, as long
   * as the picture has it: a giant would end up outside.
   */
  measure(width: number) {
    this.width = width;
    if (!this.isOpponent || this.isActor) return;
    const room = Math.max(0, Math.min(width - GLOOP, WIDEST - width));
    this.distance = DUELS.includes(currentFight.type) ? DUEL_DISTANCE : (width + room) / 2;
  }

  /** Whoever is struck, or may be, comes in, so that the player sees him. */
  comeIn() {
    this.mostHidden = Math.min(this.mostHidden, this.width);
  }

  update(seconds: number) {
    this.mostHidden = Math.max(0, this.mostHidden - HURRY * seconds);
  }

  /** At the picture's edge, until the field has brought it as far. */
  get isWaiting() {
    const { seenX } = this;
    return seenX < this.x + this.distance && seenX <= rightEdge() - this.width / 2;
  }

  /** Where the player sees it. */
  get seenX() {
    if (!this.isOpponent) return this.x;
    const x = this.x + this.distance;
    const innermost = rightEdge() - this.width / 2;
    const outside = x - innermost;
    if (outside <= 0) return x;
    const entered = (this.width - outside) / ENOUGH;
    return innermost + Math.min(outside, this.mostHidden, Math.max(0, this.width - entered));
  }
}
