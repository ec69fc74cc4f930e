import type * as battle from "#scripts/battle/definitions/battle_types";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Returns the total attack of the player's equipped pets, as a share of the player's attack. */
export function calculatePartnerAllAttack(player: battle.GamePlayer | null): number {
  const partners = player?.PartnerManager;
  if (!partners) return 0;
  let sum = 0;
  for (const id of partners.BattleRecord.values() as Iterable<number>) {
    const partner = id ? partners.Partners.get(id) : undefined;
    const row = partner && ConfigLoad.PartnerData.getOne(id);
    if (partner && row) sum += (partner.Level - 1) * row.PetAttackA + row.PetAttackB;
  }
  return sum;
}
