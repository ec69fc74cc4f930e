import { notifyView } from "#scripts/battle/client/client_callback";
import { FINISH_POSITION, WALKING } from "#scripts/battle/definitions/fight_const";
import { FightUnit } from "#scripts/battle/unit/fight_unit";
import { reportWalk } from "#scripts/battle/unit/fight_unit_walk";

/** Speed at which the presentation moves the ground. */
const RUN_SPEED = 10;

/** A gloop in a race of the Rampage Championship. */
export class ChampionFightUnit extends FightUnit {
  /** Runs to the finish once all enemies are defeated. */
  override runMove(position: number) {
    if (this._cur_pos >= FINISH_POSITION) return;
    // Usually, the gloop already walks when the last enemy falls, and will pass the finish.
    if (!this._is_move) {
      this._pos_to_end = false;
      this._end_pos = position;
      this._last_move_time = this._fight_field.getFiedTime();
      this._is_move = WALKING;
      reportWalk(this, this._move_dir);
    }
    this._fight_field.recordRoleRun(this, RUN_SPEED);
    notifyView("RoleRun", RUN_SPEED);
  }
}
