import { tell } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/facts/battle_types";
import type { EDamageType } from "#scripts/battle/facts/skill_enum";
import { LampFightUnit } from "./lamp_fight_unit";

/** The boss that all members of a guild fight. */
export class GuildBossFightUnit extends LampFightUnit {
  override handleDamage(
    sourceId: number,
    amount: number,
    context: battle.SkillActionContext,
    type?: EDamageType,
  ) {
    const lost = super.handleDamage(sourceId, amount, context, type);
    if (lost > 0) tell("BossDamaged", this, this.getDamagedHp());
    return lost;
  }
}
