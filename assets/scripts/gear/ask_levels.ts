import { ask } from "#scripts/protocol/ask";
import type { MessageName } from "#scripts/protocol/client_protocols";

type Upgrade = Extract<MessageName, "EquipUpgrade" | "SkillUpgrade" | "PartnerUpgrade">;

const asked = new Set<Upgrade>();

/** Asks for levels. A second tap before the answer asks for nothing: the first one spends all copies there are. */
export async function askForLevels(name: Upgrade, fields: { ItemId: number; itemDetailType?: number }) {
  if (asked.has(name)) return;
  asked.add(name);
  await ask(name, fields);
  asked.delete(name);
}
