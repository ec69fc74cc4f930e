import { ClientCallBack } from "./client_callback";
import { FightUnit } from "./fight_unit";

/** Where a runner has won. */
const GOAL = 10;

/** A gloop in the race. */
export class ChampionFightUnit extends FightUnit {
  /** Its enemies are gone: it runs on to the goal. */
  override runMove(position: number) {
    if (this._is_move || this._cur_pos >= GOAL) return;
    this._pos_to_end = false;
    this._end_pos = position;
    this._last_move_time = this._fight_field.getFiedTime();
    this._is_move = 100;
    ClientCallBack.client_recall("RoleRun", 1, this._unit_id, position, this._fight_field);
  }
}
