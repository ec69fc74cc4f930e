import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import { AppConst } from "#scripts/protocol/app_const";

type Unit = battle.FightUnit;

const getStage = (unit: Unit) => unit._fight_field._fight_controller?.getFieldStateData();
export const getFieldSize = (unit: Unit) => getStage(unit)?.FightSize ?? 0;

/** Returns the position up to which `handleBeatBack` can push the unit. */
export function getPushLimit(unit: Unit, mode: number) {
  const isSide1 = unit._corp_id === AppConst.CorpType.Self;
  if (mode === 2) return isSide1 ? Number.NEGATIVE_INFINITY : Number.POSITIVE_INFINITY;
  const half = getFieldSize(unit) / 2;
  if (mode !== 0) return isSide1 ? 0 : half;
  const born = getStage(unit)?.BornPos ?? 0;
  return isSide1 ? born : half - born;
}

/** Reports the movement of the unit and its pets. */
export function reportWalk(unit: Unit, direction: number) {
  const field = unit._fight_field;
  const now = field.getFiedTime();
  const time = field._start_time && now >= field._start_time ? now - field._start_time : 0;
  const partners = unit.isPlayer() && !unit.isPartner() ? (unit._unit_controller?._partner_list ?? []) : [];
  for (const walker of [unit, ...partners]) {
    if (!walker) continue;
    const movement = [walker._cur_pos, unit._end_pos, walker._props.MoveSpeed] as const;
    field.recordFightUnitMove(walker, direction, unit._end_pos);
    notifyView("fightUnitMove", field._fight_id, walker._unit_id, direction, time, ...movement, field);
  }
}
