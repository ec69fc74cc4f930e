import { notifyView } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import type { EDamageType } from "#scripts/battle/definitions/skill_enum";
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
    if (lost > 0) notifyView("BossDamaged", this, this.getDamagedHp());
    return lost;
  }
}
