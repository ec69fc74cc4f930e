import { ServerTime } from "#scripts/client_core/time/server_time";
import { providers } from "#scripts/global/definitions/providers";
import { ConfigLoad } from "./config_load";
import { getPlayerRecord } from "./own_record";
import { type UnlockContext, unlockConditions } from "./rules/unlocks";

/**
 * Tests a condition for this client's player. `argument` is its first argument in the tables, `further`
 * everything after that.
 */
export type OwnUnlockTest = (argument?: string, further?: string) => boolean;

/** The player of this client at the current time. */
export const ownUnlockContext: UnlockContext = {
  get record() {
    return getPlayerRecord();
  },
  get now() {
    return ServerTime.getServerTimeMS();
  },
  isMainQuestDone: (id) => providers.isMainQuestDone(id),
  getVipLevel: () => providers.getVipLevel(),
  getGuildLevel: () => (getPlayerRecord().GuildManager.GuildId ? providers.getGuildLevel() : undefined),
  getGloopQuality: (id) => ConfigLoad.GloopHandBookData.getDataById(id)?.quality,
};

/** Conditions by their name in the tables. */
export const system_unlock_cond_handlers: Readonly<Record<string, OwnUnlockTest | undefined>> =
  Object.fromEntries(
    Object.entries(unlockConditions).map(([name, test]): [string, OwnUnlockTest] => [
      name,
      (argument, further) => test(ownUnlockContext, argument, further),
    ]),
  );
