import type { MessageName } from "#scripts/protocol/client_protocols";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { showRewards } from "./show_rewards";

/** Names under which responses contain rewards. */
type RewardFields = Partial<
  Record<"Rewards" | "Awards" | "Items" | "SignAwards" | "ExchangeAwards", unknown>
>;

/**
 * Claims a reward. Returns undefined if nothing was paid, because the same request is still pending or the
 * server refused. Refusals are reported by the general error message.
 */
export async function requestRewards<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof sendRequestOnce<Name>>[1] = {},
) {
  const response = await sendRequestOnce(name, fields);
  return response && !(response as { Code?: number }).Code ? response : undefined;
}

/** Like `requestRewards`, but also shows the rewards. */
export async function claim<Name extends MessageName>(
  name: Name,
  fields: Parameters<typeof sendRequestOnce<Name>>[1] = {},
) {
  const response = await requestRewards(name, fields);
  if (!response) return undefined;
  const { Rewards, Awards, Items, SignAwards, ExchangeAwards } = response as RewardFields;
  showRewards(Rewards ?? Awards ?? Items ?? SignAwards ?? ExchangeAwards);
  return response;
}
