import { neighbour } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { gamePlayer } from "./own_record";
import { type UnlockCase, unlockConditions } from "./rules/unlocks";

/** Both arguments are as the tables spell them; the second one holds all that follows the first. */
export type UnlockTest = (argument?: string, further?: string) => boolean;

/** The player of this client, now. */
export const ownCase: UnlockCase = {
  get record() {
    return gamePlayer();
  },
  get now() {
    return ServerTime.getServerTimeMS();
  },
  isMainQuestDone: (id) => neighbour("GameDataTask").isMainTaskUnlock(id),
  vipLevel: () => neighbour("VipData").getCurVipLevel(),
  /** The guild's record comes later than the player's. */
  guildLevel: () =>
    gamePlayer().GuildManager.GuildId ? neighbour("GuildManager").gameGuildInfo?.GuildLevel : undefined,
  qualityOf: (id) => neighbour("gamedata_role").getQuality(id),
};

/** The conditions that tables ask for, by the name that they give them. */
export const system_unlock_cond_handlers: Readonly<Record<string, UnlockTest | undefined>> =
  Object.fromEntries(
    Object.entries(unlockConditions).map(([name, test]): [string, UnlockTest] => [
      name,
      (argument, further) => test(ownCase, argument, further),
    ]),
  );
