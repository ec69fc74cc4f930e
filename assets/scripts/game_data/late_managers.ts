import { bus } from "#scripts/client_core/business";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGuild } from "#scripts/entity/guild_records";
import type { GameGloop } from "#scripts/entity/roster_records";

/*
 * What the data managers here ask of each other in circles, and of the features' managers, which load after them.
 * Each is looked up when it is needed, and missing while its feature is.
 */

interface Player {
  getGamePlayer(): GamePlayer;
}

interface Roster {
  /** The first gloop of the main line-up. */
  getBattleRole(): GameGloop | undefined;
  getRoleOwnDataById(id: number): GameGloop | undefined;
  /** Such as "SS". */
  getQuality(id: number): string;
}

interface Activities {
  isActOpenByActId(id: number): boolean;
}

interface Celebration {
  /** The part of the celebration that is running. */
  getCurrConfigAct(): { ID: number } | undefined;
}

interface AdRewards {
  /** `freeTag`: the player gets the reward without a video. */
  getBtnAdStatus(place: number): { freeTag?: boolean };
}

const manager = <Manager>(name: string) => bus.getModule(name, false) as Manager | undefined;

/** The player's record. Empty before the login, never missing. */
export const gamePlayer = () => (manager("GameDataPlayer") as Player).getGamePlayer();

export const taskManager = () => manager<{ isMainTaskUnlock(id: number): boolean }>("GameDataTask");
export const roster = () => manager<Roster>("gamedata_role");
export const vip = () => manager<{ getCurVipLevel(): number | undefined }>("VipData");
export const guild = () => manager<{ gameGuildInfo?: GameGuild }>("GuildManager");
export const activities = () => manager<Activities>("ActivityDataManager");
export const celebration = () => manager<Celebration>("CeleTaskData");
export const adRewards = () => manager<AdRewards>("ButtonEventInterface");
