import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import {
  type EContextType,
  EDamageHandler,
  EDamageType,
  EEventType,
} from "#scripts/battle/definitions/skill_enum";
import { GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import type { GameMap } from "#scripts/entity/game_map";

/** The shield has absorbed all damage and can absorb more. */
const SHIELD_HOLDS = 1;
/** The shield is used up, and the next one gets the remaining damage. */
const DAMAGE_REMAINS = 0;
/** The damage was exactly what the shield could still absorb: the shield is used up, and no damage remains. */
const SHIELD_BROKEN_EXACTLY = -1;

/** Result of passing damage to a shield: the shield's status and the remaining damage. */
type ShieldResult = readonly [status: -1 | 0 | 1, damage: number];

/** Takes damage before its unit does. A unit's handlers form a chain, the oldest first. */
export class DamageHandler {
  DamageHandlerType = EDamageHandler.EDamageHandler_ToHP;
  _next: battle.DamageHandler | null = null;

  constructor(
    readonly _unit: battle.FightUnit,
    readonly _context_type: EContextType,
    /** ID of the unit's state that created the handler. */
    readonly _context_id: number,
    readonly _dmg_type = EDamageType.EDamageType_Any,
  ) {}

  HandleDamage(_context: battle.SkillActionContext, _type: EDamageType, damage: number): ShieldResult {
    return [DAMAGE_REMAINS, damage];
  }

  HandleClose() {}
  Destroy() {}
}

abstract class MeasuredHandler extends DamageHandler {
  constructor(
    unit: battle.FightUnit,
    contextType: EContextType,
    contextId: number,
    type: EDamageType,
    readonly _absorb_max: number,
    readonly _trans_rate = 1,
  ) {
    super(unit, contextType, contextId, type);
    addAmount(unit._props.DmgHandleMax, type, _absorb_max);
    addAmount(unit._props.DmgHandle, type, _absorb_max);
  }
}

function addAmount(amounts: GameMap, type: EDamageType, change: number) {
  amounts.add(type, (amounts.get(type) || 0) + change);
}

/** A shield with a capacity. When it is used up, the state that created it ends. */
export class ToHPDamageHandler extends MeasuredHandler {
  _absorb_val = 0;

  private get capacityLeft() {
    return this._absorb_max * this._trans_rate - this._absorb_val;
  }

  override HandleDamage(
    _context: battle.SkillActionContext,
    type: EDamageType,
    damage: number,
  ): ShieldResult {
    const room = this.capacityLeft;
    const absorbed = Math.min(damage, room);
    this._absorb_val += absorbed;
    addAmount(this._unit._props.DmgHandle, type, -absorbed);
    if (damage > room) return [DAMAGE_REMAINS, damage - room];
    return [damage === room ? SHIELD_BROKEN_EXACTLY : SHIELD_HOLDS, 0];
  }

  override HandleClose() {
    addAmount(this._unit._props.DmgHandleMax, this._dmg_type, -this._absorb_max);
    this.raiseEvent(EEventType.EEventType_RemoveDmgHandler);
    this.raiseEvent(EEventType.EEventType_RemoveDmgHandler3);
    this._unit.removeSkillState(this._context_id, null);
  }

  override Destroy() {
    addAmount(this._unit._props.DmgHandleMax, this._dmg_type, -this._absorb_max);
    addAmount(this._unit._props.DmgHandle, this._dmg_type, -this.capacityLeft);
    this.raiseEvent(EEventType.EEventType_RemoveDmgHandler);
    this.raiseEvent(EEventType.EEventType_RemoveDmgHandler3);
    this.raiseEvent(EEventType.EEventType_RemoveDmgHandler2);
  }

  /**
   * Raises one of several events, because skills can react to the end of one state's shield, of any shield
   * (`RemoveDmgHandler3`), or of one that wasn't used up (`RemoveDmgHandler2`).
   */
  private raiseEvent(type: EEventType) {
    const state = this._unit.getSkillState(this._context_id)?._state_sid ?? 0;
    const isGeneral = type === EEventType.EEventType_RemoveDmgHandler3;
    const event = new GameEvent(type, this._unit._unit_id, isGeneral ? -1 : state);
    const data = this._unit._fight_field._event_manager.raiseEvent(event);
    if (!data) return;
    data.setFloat64(0, this._absorb_max * this._trans_rate);
    data.setFloat64(8, this._absorb_val);
    if (isGeneral) data.setInt32(16, state);
  }
}

/**
 * Adds to the displayed shield values, but absorbs no damage. It is removed by the first damage that earlier
 * shields let through.
 */
export class ImmuneDamageHandler extends MeasuredHandler {
  override DamageHandlerType = EDamageHandler.EDamageHandler_Immune;
}

const isShield = ({ DamageHandlerType }: battle.DamageHandler) =>
  DamageHandlerType === EDamageHandler.EDamageHandler_ToHP;

function hasShield(unit: battle.FightUnit) {
  for (let handler = unit._damage_handler; handler; handler = handler._next)
    if (isShield(handler)) return true;
  return false;
}

/** Adds a handler at the end of the chain, so that older ones take damage first. */
export function addHandler(unit: battle.FightUnit, handler: battle.DamageHandler) {
  const isFirstShield = isShield(handler) && !hasShield(unit);
  let last = unit._damage_handler;
  while (last?._next) last = last._next;
  if (last) last._next = handler;
  else unit._damage_handler = handler;
  if (isFirstShield) reportShieldVisibility(unit, true);
}

export function removeHandler(unit: battle.FightUnit, endedHandler: battle.DamageHandler) {
  if (unit._damage_handler === endedHandler) unit._damage_handler = endedHandler._next;
  for (let handler = unit._damage_handler; handler; handler = handler._next)
    if (handler._next === endedHandler) handler._next = endedHandler._next;
  if (isShield(endedHandler) && !hasShield(unit)) reportShieldVisibility(unit, false);
}

function reportShieldVisibility(unit: battle.FightUnit, isShown: boolean) {
  unit._fight_field.recordShowDmgHandler(unit, isShown);
  notifyView("ShowDmgHandler", unit._unit_id, isShown, unit._fight_field);
}

/**
 * Reports how much damage of a type the unit's shields can still absorb, and by how much this has changed.
 */
export function reportShield(unit: battle.FightUnit, sourceId: number, type: EDamageType, change: number) {
  const { DmgHandle, DmgHandleMax } = unit._props;
  unit._fight_field.recordDmgHandlerChange(unit, sourceId, type, change);
  notifyView(
    "DmgHandlerChange",
    unit._unit_id,
    sourceId,
    DmgHandle.get(type) || 0,
    DmgHandleMax.get(type) || 0,
    change,
    unit._fight_field,
  );
}
