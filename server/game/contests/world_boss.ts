import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { isSameRun } from "#scripts/game_data/rules/event_times";
import {
  BossSetting,
  FIRST_BOSS_FIELD_ID,
  findRankBand,
  getBossHours,
  getBossIndex,
  getBossPeriod,
} from "#scripts/game_data/rules/world_boss_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { pay } from "../bag";
import { getMidnightBefore, getMondayBefore, getNowInSeconds, getTimeZone, parseDateSeconds } from "../days";
import { fightStage } from "../fights/arranged_fights";
import { checkEntry, getTicketId } from "../fights/dungeons";
import type { Handlers } from "../handler";
import { sendMail } from "../mail";
import type { Player } from "../player";
import type { Players } from "../players";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireOneOf } from "../request_error";
import { getSetting, tables } from "../tables";
import { getRank } from "./rankings";
import {
  type BossSeason,
  encodeGuilds,
  encodePlayers,
  getBossGuildRanking,
  getBossRanking,
  sampleNextFight,
} from "./world_boss_ranking";

/** A player's ranks, which decide the rewards after the season. */
interface BossRanks {
  season: number;
  /**
   * Rank when the player last fought, opened the ranking, or began a day. It doesn't drop while the player is
   * away.
   */
  place: number;
  guildPlace: number;
}

declare module "../player" {
  interface ServerState {
    worldBoss?: BossRanks;
  }
}

declare module "../shared_store" {
  interface SharedValues {
    worldBoss: BossSeason;
  }
  interface SharedCollections {
    /** Guild IDs in order of rank, by start time of the season. Updated whenever any player's ranks are. */
    bossGuilds: number[];
  }
}

const BOSS_ID = AppConst.WorldBossId;
const PLAYER_RANKING = 1;
const GUILD_RANKING = 2;
/** Mail IDs by kind of reward. */
const MAIL_IDS = { season: 4, guild: 5, daily: 11 };

const { GlobalConfigData: settings, WorldBossRewardsConfigData: rewards } = tables;
const bosses = Object.values(tables.WorldBossOrganizeConfigData.getAll());

/** Returns the current season. A new boss appears every Monday, at the first opening hour. */
function getCurrentSeason() {
  const clockShift = getTimeZone() * TIME_ONE_HOUR_SEC - getBossHours(settings)[0] * TIME_ONE_HOUR_SEC;
  const day = Math.floor((getNowInSeconds() + clockShift) / TIME_ONE_DAY_SEC);
  const monday = getMondayBefore(day);
  // Add 3, because day 0 was a Thursday: the first Monday was day 4.
  const { LevelID = FIRST_BOSS_FIELD_ID } = bosses[Math.floor((monday + 3) / 7) % bosses.length] ?? {};
  return { season: monday * TIME_ONE_DAY_SEC - clockShift, field: LevelID };
}

function editCurrentSeason({ players }: Player): BossSeason {
  const now = getCurrentSeason();
  const bossSeason = players.shared.edit("worldBoss", () => ({ ...now, hits: {} }));
  if (!isSameRun(bossSeason.season, now.season)) Object.assign(bossSeason, now, { hits: {} });
  return bossSeason;
}

function isOpen() {
  const { first, last } = getBossPeriod(settings, parseDateSeconds);
  const hour = (getNowInSeconds() - getMidnightBefore(getNowInSeconds())) / TIME_ONE_HOUR_SEC;
  const [from, to] = getBossHours(settings);
  return first <= getNowInSeconds() && getNowInSeconds() <= last && from <= hour && hour <= to;
}

/** Returns the rankings, and stores the player's own ranks for the rewards at the end of the season. */
function updateStandings(player: Player) {
  const season = editCurrentSeason(player);
  const ranking = getBossRanking(player.players, season);
  const guilds = getBossGuildRanking(player.players, ranking);
  player.players.shared.getCollection("bossGuilds").put(
    season.season,
    guilds.map(({ guild }) => guild.id),
  );
  const place = getRank(ranking, player.id);
  const { GuildId } = player.record.GuildManager;
  const guildPlace = GuildId ? 1 + guilds.findIndex(({ guild }) => guild.id === GuildId) : 0;
  if (place) player.serverState.worldBoss = { season: season.season, place, guildPlace };
  return { ranking, guilds, place, guildPlace };
}

/**
 * Simulates the next fight that the day's ranking needs, so that a request for the ranking is answered
 * immediately.
 */
export const prepare = (players: Players) => sampleNextFight(players, getCurrentSeason().field);

export function onNewDay(player: Player) {
  if (isSameRun(player.serverState.worldBoss?.season ?? 0, getCurrentSeason().season))
    updateStandings(player);
}

/** Pays the rewards of the last season once it is over, and sets the boss of the new one. */
export function settle(player: Player) {
  const { WorldBossMgr } = player.record;
  const { season, field } = getCurrentSeason();
  const lastResult = player.serverState.worldBoss;
  if (lastResult && !isSameRun(lastResult.season, season)) {
    payRankRewards(player, lastResult);
    player.serverState.worldBoss = undefined;
    Object.assign(WorldBossMgr, { LastBossId: WorldBossMgr.bossId, DmgRecord: 0 });
  }
  if (WorldBossMgr.bossId !== field) WorldBossMgr.bossId = field;
}

function payRankRewards(player: Player, { season, place, guildPlace: storedGuildRank }: BossRanks) {
  const { players, record } = player;
  const boss = getBossIndex(bosses, record.WorldBossMgr.bossId);
  const playerReward = findRankBand(rewards.getPlayerRewards(boss), place);
  if (playerReward) sendMail(player, MAIL_IDS.season, parseItems(playerReward.reward));
  // Use the guild's latest rank if it is better: other members may have improved it since the player was last
  // here.
  const guilds = players.shared.getCollection("bossGuilds").read(season) ?? [];
  const latestGuildRank = 1 + guilds.indexOf(record.GuildManager.GuildId);
  const guildRank = latestGuildRank ? Math.min(latestGuildRank, storedGuildRank) : storedGuildRank;
  const guildReward = guildRank ? findRankBand(rewards.getGuildRewards(boss), guildRank) : undefined;
  if (guildReward) sendMail(player, MAIL_IDS.guild, parseItems(guildReward.reward));
}

/** Mails the reward for the first fight of a day, won or lost. */
function payDailyReward(player: Player) {
  const { WorldBossMgr } = player.record;
  if (WorldBossMgr.LastRecordTime < getMidnightBefore(getNowInSeconds()))
    sendMail(player, MAIL_IDS.daily, parseItems(settings.getString(BossSetting.DailyReward)));
  WorldBossMgr.LastRecordTime = getNowInSeconds();
}

export const handlers: Handlers = {
  WorldBossFightResult(player) {
    const { record, id } = player;
    if (record.ServerId > getSetting(BossSetting.LastServer)) throw new RequestError(Code.Locked);
    if (!isOpen()) throw new RequestError(Code.JustEnded);
    checkEntry(record, BOSS_ID);
    const { hits, field } = editCurrentSeason(player);
    const { FightResult, FightInfo, FightDamage } = fightStage(BOSS_ID, field, record);
    pay(record, [{ itemId: getTicketId(BOSS_ID), count: 1 }]);
    advanceQuests(record, "challenge_copy_chapter_count", 1, BOSS_ID);
    payDailyReward(player);
    const damage = Math.round(FightDamage);
    if (damage > (hits[id]?.damage ?? 0)) hits[id] = { damage, at: getNowInSeconds() };
    record.WorldBossMgr.DmgRecord = hits[id]?.damage ?? 0;
    const { ranking, place } = updateStandings(player);
    return {
      FightResult: [FightResult, FightInfo, damage],
      RankInfo: encodePlayers(ranking),
      Rank: place,
    };
  },

  GetWorldBossRank(player, { Type }) {
    const type = requireOneOf([PLAYER_RANKING, GUILD_RANKING], Type);
    const { ranking, guilds, place, guildPlace } = updateStandings(player);
    return type === PLAYER_RANKING
      ? { Type: type, RankInfo: encodePlayers(ranking), RankIndex: place }
      : { Type: type, RankInfo: encodeGuilds(player.players, guilds), RankIndex: guildPlace };
  },
};
