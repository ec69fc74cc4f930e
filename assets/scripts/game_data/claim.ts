import { askOnce } from "#scripts/protocol/ask_once";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { showRewards } from "./show_rewards";

/** Under these names the answers tell what was paid. */
type Paid = Partial<Record<"Rewards" | "Awards" | "Items" | "SignAwards" | "ExchangeAwards", unknown>>;

/**
 * Asks for what a player has earned, once. Nothing comes back when nothing was paid: the first tap still waits, or the
 * server refused, of which the general message of errors tells.
 */
export async function askForPay<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof askOnce<Name>>[1] = {},
) {
  const answer = await askOnce(name, fields);
  return answer && !(answer as { Code?: number }).Code ? answer : undefined;
}

/** Like `askForPay`, and shows what came. */
export async function claim<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof askOnce<Name>>[1] = {},
) {
  const answer = await askForPay(name, fields);
  if (!answer) return undefined;
  const { Rewards, Awards, Items, SignAwards, ExchangeAwards } = answer as Paid;
  showRewards(Rewards ?? Awards ?? Items ?? SignAwards ?? ExchangeAwards);
  return answer;
}
