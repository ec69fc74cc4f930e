import { AppConst } from "#scripts/protocol/app_const";
import { currentFight } from "./current_fight";
import { DUELS } from "./fight_kinds";
import { getRightEdge } from "./fight_layer";
import type { FightRoleModel } from "./fight_role_model";

const { DungeonTypeCoin, MonsterType } = AppConst;

const GLOOP_WIDTH = 136;
/** Width of a figure that takes up all the space next to a gloop. */
const MAX_FIGURE_WIDTH = 460;
/** Additional distance of all opponents in a duel. Equal for all, so that helpers stay with their gloop. */
const DUEL_OFFSET = 140;

/** Once this share of an opponent's width is inside the screen, all of the opponent is shown. */
const VISIBLE_SHARE = 0.25;
/** Speed in pixels per second at which opponents come in once they can be hit. */
const ENTER_SPEED = 700;

/**
 * Horizontal position of a role on the screen. Opponents enter the screen sooner than their position on the
 * field demands. Otherwise most would fall at its edge, because weapons reach beyond it.
 */
export class ScreenPosition {
  /** Position on the field. */
  x: number;
  private width = 0;
  /** Additional distance from the hero, so that both are visible. */
  private extraDistance = 0;
  /** Maximum part of the role's width that is outside the screen. */
  private maxHiddenWidth: number;
  private readonly isOpponent: boolean;
  private readonly isActor: boolean;

  constructor(role: FightRoleModel) {
    this.x = role.x;
    this.isOpponent = role.isEnmy();
    this.isActor = role.isActor;
    const isTarget = currentFight.type === DungeonTypeCoin || role.getMonsterType() === MonsterType.Boss;
    // Keep targets on the screen, wherever their fight begins and however far they are pushed back.
    this.maxHiddenWidth = isTarget ? 0 : Number.POSITIVE_INFINITY;
  }

  /**
   * Moves opponents away from the hero, because on the field both sides touch each other. Except in duels,
   * larger figures get more distance, but only as much as fits on the screen.
   */
  setFigureWidth(width: number) {
    this.width = width;
    if (!this.isOpponent || this.isActor) return;
    const room = Math.max(0, Math.min(width - GLOOP_WIDTH, MAX_FIGURE_WIDTH - width));
    this.extraDistance = DUELS.includes(currentFight.type) ? DUEL_OFFSET : (width + room) / 2;
  }

  /** Brings in an opponent that is or can be hit, so that it is visible. */
  enterScreen() {
    this.maxHiddenWidth = Math.min(this.maxHiddenWidth, this.width);
  }

  update(seconds: number) {
    this.maxHiddenWidth = Math.max(0, this.maxHiddenWidth - ENTER_SPEED * seconds);
  }

  /** Whether the role waits at the edge of the screen until the field has caught up. */
  get isWaiting() {
    const { screenX } = this;
    return screenX < this.x + this.extraDistance && screenX <= getRightEdge() - this.width / 2;
  }

  /** Position on the screen. */
  get screenX() {
    if (!this.isOpponent) return this.x;
    const x = this.x + this.extraDistance;
    const innermost = getRightEdge() - this.width / 2;
    const outside = x - innermost;
    if (outside <= 0) return x;
    const entered = (this.width - outside) / VISIBLE_SHARE;
    return innermost + Math.min(outside, this.maxHiddenWidth, Math.max(0, this.width - entered));
  }
}
