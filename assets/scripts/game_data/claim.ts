import { askOnce } from "#scripts/protocol/ask_once";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { showRewards } from "./show_rewards";

/** Under these names the answers tell what was paid. */
type Paid = { Code?: number; Rewards?: unknown; Awards?: unknown; Items?: unknown };

/**
 * Asks for what a player has earned, once, and shows what was paid. Nothing comes back when nothing was: the first tap
 * still waits, or the server refused, of which the general message of errors tells.
 */
export async function claim<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof askOnce<Name>>[1] = {},
) {
  const answer = await askOnce(name, fields);
  const { Code, Rewards, Awards, Items } = (answer ?? { Code: 1 }) as Paid;
  if (Code) return undefined;
  showRewards(Rewards ?? Awards ?? Items);
  return answer;
}
