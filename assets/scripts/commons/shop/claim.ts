import { claim } from "#scripts/game_data/claim";
import { showRewards } from "#scripts/game_data/show_rewards";
import { ask } from "#scripts/protocol/ask";
import { once } from "#scripts/protocol/once";

type Gift = "TakeDaily" | "TakeAccumulate";

/** Today's reward of a card. Servers know cards by their type. */
export const claimCard = (typeId: number) => claim("Get_Privilege_Rewards", { typeId });

/** Takes one gift after the other, and shows all that they brought together. */
export const claimGifts = (name: Gift, ids: readonly number[]) =>
  once(name, async () => {
    const counts: Record<string, number> = {};
    for (const Id of ids) {
      const { Code, Awards } = await ask(name, { Id });
      if (Code) break;
      for (const [item, count] of Object.entries<number>(Awards ?? {}))
        counts[item] = (counts[item] ?? 0) + count;
    }
    showRewards(counts);
  });
