import { claim } from "#scripts/game_data/claim";
import { showRewards } from "#scripts/game_data/show_rewards";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

type GiftMessage = "TakeDaily" | "TakeAccumulate";

/** Claims today's reward of a privilege card. The server identifies these cards by type. */
export const claimCard = (typeId: number) => claim("Get_Privilege_Rewards", { typeId });

/** Claims gifts, except those that are being claimed already, and shows all their rewards together. */
export async function claimGifts(name: GiftMessage, ids: readonly number[]) {
  const counts: Record<string, number> = {};
  for (const response of await Promise.all(ids.map((Id) => sendRequestOnce(name, { Id }))))
    for (const [item, count] of Object.entries<number>(response?.Awards ?? {}))
      counts[item] = (counts[item] ?? 0) + count;
  showRewards(counts);
}
