import type { EEventType } from "#scripts/battle/definitions/skill_enum";
import type { GameEvent, GameEventManager } from "#scripts/battle/skill_script/game_event_manager";

/** A skill that runs immediately when something happens to its unit. */
export interface SkillEventMark {
  _event: GameEvent;
  _skill_sid: number;
  _state_id: number;
  _params: readonly number[];
}

export type MarkEvents = Partial<Record<EEventType, SkillEventMark[]>>;

const NO_PARAMS: readonly number[] = [];

/**
 * Skills that react immediately to events of a unit. Lists of marks are replaced, never changed, because a
 * hit iterates over one while the skills that it triggers add and remove marks.
 */
export class SkillEventMarker {
  _mark_events: MarkEvents = {};
  private manager: GameEventManager | null = null;

  initEventMarker(manager: GameEventManager) {
    this.manager = manager;
  }

  /** Adds a mark without a skill, for a handler on the field that waits for the event. */
  regEvent(event: GameEvent) {
    this.regSkillEvent(event, 0, 0, NO_PARAMS);
  }

  regSkillEvent(event: GameEvent, skillId: number, stateId: number, params: readonly number[]) {
    const mark = { _event: event.copy(), _skill_sid: skillId, _state_id: stateId, _params: params };
    this._mark_events[event._event_type] = [...this.getMarks(event), mark];
  }

  /** Removes a mark for the event. Without `skillId`, this is the first one, whatever its skill. */
  unregEvent(event: GameEvent, skillId?: number) {
    const marks = this.getMarks(event);
    const key = event.getEventKey();
    const index = marks.findIndex(
      (mark) => mark._event.getEventKey() === key && (skillId === undefined || mark._skill_sid === skillId),
    );
    if (index >= 0) this._mark_events[event._event_type] = marks.toSpliced(index, 1);
  }

  /**
   * Passes the event on to the field's event manager. Returns the buffer for the event's numbers, or null if
   * nothing waits for the event.
   */
  raiseEvent(event: GameEvent): DataView | null {
    return this.manager?.raiseEvent(event) ?? null;
  }

  cloneEvents(marks: MarkEvents) {
    for (const marksOfType of Object.values(marks)) {
      for (const mark of marksOfType)
        this.regSkillEvent(mark._event, mark._skill_sid, mark._state_id, mark._params);
    }
  }

  private getMarks(event: GameEvent) {
    return this._mark_events[event._event_type] ?? [];
  }
}
