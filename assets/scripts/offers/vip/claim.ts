import { askOnce } from "#scripts/protocol/ask_once";
import type { MessageName } from "#scripts/protocol/client_protocols";

type Claim = Extract<MessageName, "NewVipGetExp" | "NewVipGetDailyReward" | "NewVipGetReward">;

/** The answer, or nothing when the server refused or a first tap still waits for it. */
export async function claim<Name extends Claim>(
  name: Name,
  fields: Parameters<typeof askOnce<Name>>[1] = {},
) {
  const answer = await askOnce(name, fields);
  return answer?.Code === 0 ? answer : undefined;
}
