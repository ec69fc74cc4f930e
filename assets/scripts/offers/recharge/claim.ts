import type { Rewards } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import { ask } from "#scripts/protocol/ask";
import type { MessageName } from "#scripts/protocol/client_protocols";

type Claim = Extract<MessageName, "Get_Muilt_Recharge_Rewards" | "Get_All_Muilt_Recharge_Rewards">;

const asked = new Set<Claim>();

/** Claims what is due and shows it. A second tap before the answer could only be refused. */
export async function claim(name: Claim, fields: { ProId?: string; Day?: number } = {}) {
  if (asked.has(name)) return;
  asked.add(name);
  const { Code, Rewards } = await ask(name, fields);
  asked.delete(name);
  if (!Code) openWindow("reward_show_window", { rewards: Rewards as Rewards });
}
