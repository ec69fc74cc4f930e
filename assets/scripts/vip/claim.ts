import { ask } from "#scripts/protocol/ask";
import type { MessageName } from "#scripts/protocol/client_protocols";

type Claim = Extract<MessageName, "NewVipGetExp" | "NewVipGetDailyReward" | "NewVipGetReward">;

const asked = new Set<Claim>();

/** The answer, or nothing when the server refused. A second tap before it comes asks for nothing. */
export async function claim<Name extends Claim>(name: Name, fields: Parameters<typeof ask<Name>>[1] = {}) {
  if (asked.has(name)) return undefined;
  asked.add(name);
  const answer = await ask(name, fields);
  asked.delete(name);
  return answer.Code === 0 ? answer : undefined;
}
