import { ClientCallBack } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/facts/battle_types";
import { feltDamage } from "#scripts/battle/facts/guild_boss_facts";
import type { EDamageType } from "#scripts/battle/facts/skill_enum";
import { LampFightUnit } from "./lamp_fight_unit";

/** What is shown of a blow is what so many seconds of such damage count: some ten blows fall in each. */
const BLOW = 0.1;

/** The boss that a guild fights together: weak members and strong ones. */
export class GuildBossFightUnit extends LampFightUnit {
  /** Up to the last blow. */
  private seconds = 1;

  override handleDamage(
    sourceId: number,
    amount: number,
    context: battle.SkillActionContext,
    type?: EDamageType,
  ) {
    const lost = super.handleDamage(sourceId, amount, context, type);
    if (lost <= 0) return lost;
    this.seconds = Math.max(1, this._fight_field.getFieldRunTime(2) / 1000);
    ClientCallBack.client_recall("BossDamaged", 1, this, this.getDamagedHp());
    return feltDamage(lost, BLOW);
  }

  override getDamagedHp() {
    return feltDamage(super.getDamagedHp(), this.seconds);
  }
}
