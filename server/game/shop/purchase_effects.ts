import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { startLuckyCard } from "../celebration/lucky_cards";
import { countTokenCoins } from "../events/token_event";
import type { Player } from "../player";
import { countRecharge } from "./accumulated_recharge";
import { raiseByPass } from "./battle_pass";
import { openPaidRewards } from "./week_battle_pass";
import { creditWelfares } from "./welfares";

/** Called once the purchase is in the player's record, but before the player gets the items. */
export type PurchaseEffect = (player: Player, product: TableRow<"ProductsConfigData">) => void;

/** Features that react to purchases add a function here. */
export const purchaseEffects: readonly PurchaseEffect[] = [
  countRecharge,
  countTokenCoins,
  creditWelfares,
  openPaidRewards,
  raiseByPass,
  startLuckyCard,
];
