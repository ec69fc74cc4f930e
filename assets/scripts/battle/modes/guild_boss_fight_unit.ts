import { ClientCallBack } from "#scripts/battle/client/client_callback";
import { LampFightUnit } from "./lamp_fight_unit";

/** The boss that a guild fights together. */
export class GuildBossFightUnit extends LampFightUnit {
  override setHP(value: number) {
    const before = this.getDamagedHp();
    super.setHP(value);
    const damage = this.getDamagedHp();
    if (damage !== before) ClientCallBack.client_recall("BossDamaged", 1, this, damage);
  }
}
