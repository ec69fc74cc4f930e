import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { NumberParam } from "./param_action";
import { readNumber } from "./read_arguments";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

const WORN_SLOT_COUNT = 6;

/**
 * Base class for actions that return a value and have a number as their first argument. The second one is a
 * unit, and optional.
 */
abstract class Query extends SkillAction {
  protected number: NumberParam | undefined;

  override initAction(parser: StringParser) {
    this.number = readNumber(parser);
    this.parseUnitContext(parser);
    return true;
  }

  protected readArgument(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    return this.number?.getValue(unit, context, params) ?? 0;
  }
}

/** Creates the class of an action that returns a value of a unit. */
function createUnitQuery(readValue: (unit: FightUnit) => number) {
  return class extends SkillAction {
    override initAction(parser: StringParser) {
      this.parseUnitContext(parser);
      return true;
    }

    override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
      const target = this.getContextUnit(unit, context);
      return target ? readValue(target) : 0;
    }
  };
}

const GetUnitAction = createUnitQuery((unit) => unit._unit_id);
const GetCorpAction = createUnitQuery((unit) => unit._corp_id);
const GetGloopAction = createUnitQuery((unit) => unit._unit_sid);
const GetSelfSkillGroupIdAction = createUnitQuery((unit) => Math.floor(unit.getSelfSkillId() / 1000));

class GetGroupSkillID extends Query {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const group = this.readArgument(unit, context, params);
    if (group === 0) return 0;
    return unit?._unit_skill.find((skill) => skill?._skill_group_id === group)?._skill_sid ?? 0;
  }
}

/** Returns the ID of the skill that an owned book teaches at its level. */
function getBookSkillId(player: GamePlayer, itemId: number) {
  const skill = player.SkillManager?.Skills.get(itemId);
  const row = skill && ConfigLoad.SkillConfigData.getOne(itemId);
  return skill && row ? 1000 * row.GroupID + skill.Level : 0;
}

class GetBagItemSkillIDAction extends Query {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const player = unit?._player;
    return player ? getBookSkillId(player, this.readArgument(unit, context, params)) : 0;
  }
}

class GetBagItemSkillIDQualityAction extends SkillAction {
  private readonly numbers: NumberParam[] = [];

  override initAction(parser: StringParser) {
    do this.numbers.push(readNumber(parser));
    while (!parser.isEnd() && this.numbers.length < 3);
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const player = unit?._player;
    if (!player) return 0;
    const [index, minQuality = 0, givenMaxQuality = 0] = this.numbers.map((number) =>
      number.getValue(unit, context, params),
    );
    const maxQuality = minQuality > 0 && givenMaxQuality === 0 ? minQuality : givenMaxQuality;
    let books = [...(player.SkillManager?.Skills.keys() ?? [])].map(Number);
    if (minQuality !== 0 || maxQuality !== 0)
      books = books.filter((id) => {
        const quality = ConfigLoad.ItemConfigData.getItemInfo(id)?.quality ?? -1;
        return quality >= minQuality && quality <= maxQuality;
      });
    const book = books[Math.abs(index) % books.length];
    return book === undefined ? 0 : getBookSkillId(player, book);
  }
}

class GetTriggerSkillID extends Query {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const group = this.readArgument(unit, context, params);
    return ConfigLoad.SkillData.getDataById(context._context_id)?.GroupID === group ? 1 : 0;
  }
}

class GetGloopStarAction extends Query {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const gloopId = this.readArgument(unit, context, params);
    const target = this.getContextUnit(unit, context);
    if (!target?._fight_field || gloopId <= 0) return 0;
    return target?._player?.GloopManager?.get(gloopId)?.Star ?? 0;
  }
}

class GetWearSkillGroupIDAction extends Query {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const index = this.readArgument(unit, context, params);
    const target = this.getContextUnit(unit, context);
    const worn = target?._player?.SkillManager?.WearSkillRecord;
    if (!unit?._fight_field || !target || target.isDead() || index < 0 || !worn) return 0;
    const slot = [...worn.keys()][index % WORN_SLOT_COUNT];
    const itemId = slot === undefined ? 0 : Number(worn.get(slot));
    return ConfigLoad.SkillConfigData.getOne(itemId)?.GroupID ?? 0;
  }
}

class GetPartnerTypeCount extends Query {
  override _need_context_unit = true;

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const target = this.getContextUnit(unit, context);
    if (!target || target.isPartner()) return 0;
    const label = this.readArgument(unit, context, params);
    let count = 0;
    for (const partner of target._unit_controller?._partner_list ?? [])
      if (partner?.isPartner() && ConfigLoad.PartnerData.getOne(partner._partner_id)?.Label.includes(label))
        count++;
    return count;
  }
}

class GetSkillTargetCountAction extends SkillAction {
  override initAction() {
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext) {
    return unit?._fight_field ? context._target_count : 0;
  }
}

class GetFightTypeAction extends SkillAction {
  override initAction() {
    return true;
  }

  override innerDoSkillAction(unit: ActingUnit) {
    return unit?._fight_field?._fight_id ?? 0;
  }
}

ActionRegistor.register({
  GetUnit: GetUnitAction,
  GetCorp: GetCorpAction,
  GetGloop: GetGloopAction,
  GetSelfSkillGroupId: GetSelfSkillGroupIdAction,
  GetGroupSkillID,
  GetBagItemSkillID: GetBagItemSkillIDAction,
  GetBagItemSkillIDQuality: GetBagItemSkillIDQualityAction,
  GetTriggerSkillID,
  GetGloopStar: GetGloopStarAction,
  GetWearSkillGroupID: GetWearSkillGroupIDAction,
  GetPartnerTypeCount,
  GetSkillTargetCount: GetSkillTargetCountAction,
  GetFightType: GetFightTypeAction,
});
