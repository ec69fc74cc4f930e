import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { gamePlayer, guild, roster, taskManager, vip } from "./late_managers";

/** Both arguments are as the tables spell them; the second one holds all that follows the first. */
export type UnlockTest = (argument?: string, further?: string) => boolean;

const toNumber = (text: string | undefined) => Number.parseInt(text ?? "", 10);

/** A condition that takes one whole number, and is not met without it. */
function number(test: (wanted: number) => boolean): UnlockTest {
  return (argument) => {
    const wanted = toNumber(argument);
    return !Number.isNaN(wanted) && test(wanted);
  };
}

/** The guild's record comes later than the player's. */
function hasGuildOf(level: number) {
  const info = guild()?.gameGuildInfo;
  return Boolean(info && gamePlayer().GuildManager.GuildId && info.GuildLevel >= level);
}

function isOlderThan(days: number) {
  const created = gamePlayer().timeManger.CreateTime;
  return !created || ServerTime.getServerTime() - days * TIME_ONE_DAY_SEC > created;
}

/** "2500,2": so many refines on the second page of pacts. */
function hasRefined(argument = "") {
  if (!argument) return false;
  const [count, page] = argument.split(",").map((text) => toNumber(text) || 0);
  return (gamePlayer().ContractMgr.get(page || 1)?.Count ?? 0) >= count;
}

/** "3", "SS,SSS:9": so many gloops of these qualities with that star. */
function hasRaised(argument = "", further = "") {
  const [qualities, star] = further.split(":");
  if (!argument || !qualities || !star) return false;
  const wanted = qualities.split(",");
  const raised = gamePlayer()
    .GloopManager.values()
    .filter(({ ID, Star }) => Star >= toNumber(star) && wanted.includes(roster()?.getQuality(ID) ?? ""));
  return raised.length >= toNumber(argument);
}

export const isServerOpenFor = (days: number) =>
  ServerTime.getServerTimeMS() - gamePlayer().UgcManager.serverOpenTime >= days * TIME_ONE_DAY_MSEC;

/** The conditions that tables ask for, by the name that they give them. */
export const system_unlock_cond_handlers: Readonly<Record<string, UnlockTest | undefined>> = {
  MainTaskId: number((id) => taskManager()?.isMainTaskUnlock(id) ?? false),
  MineDepth: number((depth) => gamePlayer().MineManager.Deep >= depth),
  /** The stage must be passed, not just reached. */
  MainFieldState: number((stage) => gamePlayer().MaxProgress > stage),
  GloopCount: number(
    (count) =>
      gamePlayer()
        .GloopManager.values()
        .filter(({ ID }) => ID).length >= count,
  ),
  GuildGrade: number(hasGuildOf),
  CreateTime: number(isOlderThan),
  VipLevel: number((level) => (vip()?.getCurVipLevel() ?? 0) >= level),
  OpenServerDay: number(isServerOpenFor),
  ContractCountAndPos: hasRefined,
  RoleStarSun: hasRaised,
};
