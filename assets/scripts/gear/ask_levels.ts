import { ask } from "#scripts/protocol/ask";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { once } from "#scripts/protocol/once";

type Upgrade = Extract<MessageName, "EquipUpgrade" | "SkillUpgrade" | "PartnerUpgrade">;

/** Asks for levels. A second tap before the answer asks for nothing: the first one spends all copies there are. */
export const askForLevels = (name: Upgrade, fields: { ItemId: number; itemDetailType?: number }) =>
  once(name, () => ask(name, fields));
