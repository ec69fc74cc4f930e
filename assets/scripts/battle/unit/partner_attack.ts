import type * as battle from "#scripts/battle/facts/battle_types";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** The summed attack of the pets that a player has with him. */
export function calculatePartnerAllAttack(player: battle.GamePlayer | null): number {
  const partners = (player as GamePlayer | null)?.PartnerManager;
  if (!partners) return 0;
  let sum = 0;
  for (const id of partners.BattleRecord.values() as Iterable<number>) {
    const owned = id ? partners.Partners.get(id) : undefined;
    const row = owned && ConfigLoad.PartnerData.getOne(id);
    if (owned && row) sum += (owned.Level - 1) * row.PetAttackA + row.PetAttackB;
  }
  return sum;
}
