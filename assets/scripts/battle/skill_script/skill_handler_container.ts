import type * as battle from "#scripts/battle/definitions/battle_types";
import { EContextType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { initSkillTarget } from "#scripts/battle/unit/skill_checks";
import { UnitSkill } from "#scripts/battle/unit/unit_skill";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { createEventHandler, type EventHandler, type GameEvent } from "./game_event_manager";
import { SkillActionContext } from "./skill_context";

const NOT_CAST = -1;
const NO_SKILL = -2;
const CAST = 1;

type Reader = (data: DataView) => number[];

const readShield: Reader = (data) => [data.getFloat64(0), data.getFloat64(8)];

/** Reads an event's numbers, in the order in which scripts expect them. */
const eventReaders: Readonly<Partial<Record<EEventType, Reader>>> = {
  [EEventType.EEventType_UnitHP]: (data) => [data.getFloat64(0)],
  [EEventType.EEventType_FieldDead]: (data) => [
    data.getInt32(0),
    data.getInt32(4),
    data.getFloat64(8),
    data.getFloat64(16),
  ],
  [EEventType.EEventType_UnitDead]: (data) => [data.getInt32(0), data.getFloat64(4)],
  [EEventType.EEventType_DamagedEnd]: (data) => [data.getInt32(0), data.getFloat64(4)],
  [EEventType.EEventType_RemoveDmgHandler]: readShield,
  [EEventType.EEventType_RemoveDmgHandler2]: readShield,
  [EEventType.EEventType_RemoveDmgHandler3]: (data) => [...readShield(data), data.getInt32(16)],
  [EEventType.EEventType_AddState3]: (data) => [0, 4, 8, 12].map((at) => data.getInt32(at)),
  [EEventType.EEventType_SubstituteGotoBattle]: (data) => [data.getInt32(0), data.getInt32(4)],
};

/** A skill that waits for an event of the field. */
interface SkillHandlerEntry {
  _unit_id: number;
  _trigger_state: number;
  _skill_sid: number;
  _skill_level: number;
  _handler: EventHandler;
  _params: number[];
  _next: SkillHandlerEntry | null;
}

/** The skills of a unit that are cast when something happens on the field. */
export class SkillHandlerContainer {
  private field: battle.FightField | null = null;
  /** Entries by skill ID, as linked lists with the newest one first. */
  private readonly chains = new Map<number, SkillHandlerEntry>();
  private readonly entries = new Map<number, SkillHandlerEntry>();
  private lastHandleId = 0;

  initSkillHandlerContainer(field: battle.FightField) {
    this.field = field;
  }

  regSkillHandler(event: GameEvent, skillId: number, level = 1, unitId = 0): SkillHandlerEntry | undefined {
    if (!this.field) return undefined;
    const handler = createEventHandler(
      this.field._event_manager,
      event,
      this,
      (container, called) => container.onSkillHandlerEvent(called),
      (container, closed) => container.removeSkillHandler(closed),
    );
    if (!handler) return undefined;
    handler._handle_id = ++this.lastHandleId;
    const entry: SkillHandlerEntry = {
      _unit_id: unitId,
      _trigger_state: 0,
      _skill_sid: skillId,
      _skill_level: level,
      _handler: handler,
      _params: [],
      _next: this.chains.get(skillId) ?? null,
    };
    this.chains.set(skillId, entry);
    this.entries.set(handler._handle_id, entry);
    return entry;
  }

  unregSkillHandler(event: GameEvent, skillId: number, unitId: number, triggerState = 0) {
    const key = event.getEventKey();
    for (let entry = this.chains.get(skillId) ?? null; entry; entry = entry._next) {
      if (entry._unit_id !== unitId || entry._handler._event.getEventKey() !== key) continue;
      if (triggerState !== 0 && entry._trigger_state !== triggerState) continue;
      this.removeSkillHandler(entry._handler);
      return;
    }
  }

  /** Closes all handlers, because the unit leaves the field. */
  close() {
    for (const { _handler } of [...this.entries.values()]) _handler.close();
  }

  private onSkillHandlerEvent(handler: EventHandler): number {
    const field = this.field;
    const entry = this.entries.get(handler._handle_id);
    const unit = entry && field?.getFightUnit(entry._unit_id);
    if (!field || !entry || !unit) return NOT_CAST;
    const skill = ConfigLoad.SkillData.getDataById(entry._skill_sid);
    if (!skill) return NO_SKILL;

    const event = handler._event;
    const values = (event._context && eventReaders[event._event_type]?.(event._context)) ?? [];
    const context = new SkillActionContext(field);
    context.reset(field, unit._unit_id, EContextType.EContextType_Skill, entry._skill_sid);
    if (event._event_type === EEventType.EEventType_UnitHP) {
      context._damage_context._damage_sum = values[0] ?? 0;
      context._skill_damage = values[0] ?? 0;
    }
    if (entry._trigger_state && !unit.getSkillState(entry._trigger_state)) return NOT_CAST;

    const cast = new UnitSkill(entry._skill_sid, entry._skill_level, skill.GroupID);
    cast.initSkillVariables(unit, context);
    if (skill.Aggression > 0) {
      const enemy = unit._unit_controller?._ai_enemies.find((other) => !other.isDead());
      if (enemy) context._dest_unit_id = enemy._unit_id;
    }
    if (!initSkillTarget(skill, unit, context)) return NOT_CAST;

    const attack = field.createUnitAttack(context);
    if (entry._trigger_state) attack._skill_context._trigger_state = entry._trigger_state;
    attack._parent_id = 0;
    attack.prepareAttack(cast, values);
    return CAST;
  }

  /**
   * Removes a skill from its list. If it was the head of a longer list, it stays stored there, still linked
   * to the next entry. Which skills are removed later depends on this, so don't correct it.
   */
  private removeSkillHandler(handler: EventHandler) {
    const entry = this.entries.get(handler._handle_id);
    if (!entry) return;
    const head = this.chains.get(entry._skill_sid);
    if (head === entry) {
      if (!entry._next) this.chains.delete(entry._skill_sid);
    } else {
      let before = head;
      while (before && before._next !== entry) before = before._next ?? undefined;
      if (before) before._next = entry._next;
    }
    this.entries.delete(handler._handle_id);
    handler.close();
  }
}
