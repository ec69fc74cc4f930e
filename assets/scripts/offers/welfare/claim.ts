import { openWindow } from "#scripts/global/windows/open_window";
import { ask } from "#scripts/protocol/ask";

type Gift = "TakeDaily" | "TakeAccumulate";

const asked = new Set<string>();

/** Runs a claim unless the same one still waits: a second tap could only be refused. */
async function once(name: string, claim: () => Promise<void>) {
  if (asked.has(name)) return;
  asked.add(name);
  await claim();
  asked.delete(name);
}

/** Today's reward of a card. Servers know cards by their type. */
export const claimCard = (typeId: number) =>
  once("Get_Privilege_Rewards", async () => {
    const { Rewards: rewards } = await ask("Get_Privilege_Rewards", { typeId });
    if (rewards) openWindow("reward_show_window", { rewards });
  });

/** Takes one gift after the other, and shows all that they brought together. */
export const claimGifts = (name: Gift, ids: readonly number[]) =>
  once(name, async () => {
    const counts = new Map<string, number>();
    for (const Id of ids) {
      const { Code, Awards } = await ask(name, { Id });
      if (Code) break;
      for (const [item, count] of Object.entries<number>(Awards ?? {}))
        counts.set(item, (counts.get(item) ?? 0) + count);
    }
    const rewards = [...counts].map(([item, count]) => ({ item: Number(item), count }));
    if (rewards.length > 0) openWindow("reward_show_window", { rewards });
  });
