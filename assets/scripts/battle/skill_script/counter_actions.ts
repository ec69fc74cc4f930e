import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import { FightLog } from "#scripts/battle/field/fight_log";
import { NumberParam } from "./param_action";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

/** ID that stands for no counter. Actions without a unit return it, too. */
const NO_COUNTER = -1;

function trace(label: string, unit: FightUnit, ...numbers: number[]) {
  FightLog.d(label, ...numbers, unit._unit_id, unit._unit_sid, unit._corp_id);
}

/**
 * Base class for actions on a unit's counters. A new stage clears them, unless the gloops keep their health
 * and cooldowns.
 */
abstract class CounterAction extends SkillAction {
  protected readonly _counters: "CountIndex" | "CountIndex2" = "CountIndex";
  protected readonly _id = new NumberParam();

  override initAction(parser: StringParser) {
    const complete = this._id.parseParam(parser);
    this.parseUnitContext(parser);
    return complete;
  }
}

class GetSkillCountIndex extends CounterAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this._id.getValue(unit, context, params);
    const owner = this.getContextUnit(unit, context);
    if (!owner || id === NO_COUNTER) return NO_COUNTER;
    const count = owner._props[this._counters].get(id) ?? 0;
    if (this._counters === "CountIndex") trace("GetSkillCount_id:", owner, id, count);
    return count;
  }
}

/** Adds to a counter. Returns NaN, or -1 if there is no unit or no counter. */
class AddSkillCountIndex extends CounterAction {
  private readonly _count = new NumberParam();

  override initAction(parser: StringParser) {
    this._id.parseParam(parser);
    const complete = this._count.parseParam(parser);
    this.parseUnitContext(parser);
    return complete;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this._id.getValue(unit, context, params);
    const increment = this._count.getValue(unit, context, params);
    const owner = this.getContextUnit(unit, context);
    if (!owner || id === NO_COUNTER) return NO_COUNTER;
    const counters = owner._props[this._counters];
    const old = counters.get(id) ?? 0;
    counters.add(id, old + increment);
    if (this._counters === "CountIndex")
      trace("AddSkillCount_id:", owner, id, old, increment, old + increment);
    return Number.NaN;
  }
}

class ClearSkillCountIndex extends CounterAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this._id.getValue(unit, context, params);
    const owner = this.getContextUnit(unit, context);
    if (!owner || id === NO_COUNTER) return NO_COUNTER;
    owner._props[this._counters].add(id, 0);
    return 0;
  }
}

class GetSkillCountIndex2Action extends GetSkillCountIndex {
  protected override readonly _counters = "CountIndex2";
}

class AddSkillCountIndex2Action extends AddSkillCountIndex {
  protected override readonly _counters = "CountIndex2";
}

class ClearSkillCountIndex2Action extends ClearSkillCountIndex {
  protected override readonly _counters = "CountIndex2";
}

/** Returns a number stored on the unit. Unlike counters, these numbers are kept at a new stage. */
class GetNumberAction extends SkillAction {
  private readonly _id = new NumberParam();

  override initAction(parser: StringParser) {
    const complete = this._id.parseParam(parser);
    this.parseUnitContext(parser);
    return complete;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this._id.getValue(unit, context, params);
    const owner = this.getContextUnit(unit, context);
    if (!owner) return NO_COUNTER;
    const number = owner._props.NumberStorage.get(id) ?? 0;
    trace("GetNum_id:", owner, id, number);
    return number;
  }
}

class SetNumberAction extends SkillAction {
  private readonly _id = new NumberParam();
  private readonly _number = new NumberParam();

  override initAction(parser: StringParser) {
    this._id.parseParam(parser);
    const complete = this._number.parseParam(parser);
    this.parseUnitContext(parser);
    return complete;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this._id.getValue(unit, context, params);
    const number = this._number.getValue(unit, context, params);
    const owner = this.getContextUnit(unit, context);
    if (!owner) return NO_COUNTER;
    owner._props.NumberStorage.add(id, number);
    trace("SetNum_id:", owner, id, number);
    return 0;
  }
}

/** Sets the skin of a skill for this unit, which `getAssignedSkillSkinIdx` returns. */
class SetSkillSkinIdxAction extends SkillAction {
  private readonly skillParam = new NumberParam();
  private readonly skinParam = new NumberParam();

  override initAction(parser: StringParser) {
    this.skillParam.parseParam(parser);
    return this.skinParam.parseParam(parser);
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const skillId = this.skillParam.getValue(unit, context, params);
    const skin = this.skinParam.getValue(unit, context, params);
    if (!unit) return NO_COUNTER;
    unit._props.NumberStorage.add(100 * skillId, skin);
    return Number.NaN;
  }
}

ActionRegistor.register({
  GetSkillCount: GetSkillCountIndex,
  AddSkillCount: AddSkillCountIndex,
  ClearSkillCount: ClearSkillCountIndex,
  GetSkillCountUnit: GetSkillCountIndex2Action,
  AddSkillCountUnit: AddSkillCountIndex2Action,
  ClearSkillCountUnit: ClearSkillCountIndex2Action,
  GetNum: GetNumberAction,
  SetNum: SetNumberAction,
  SetSkillSkinIdx: SetSkillSkinIdxAction,
});
