import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import {
  BOSS_DAMAGE_PER_POWER,
  BOSS_TICKET_ID,
  GuildSetting,
  getBossDamageShare,
} from "#scripts/game_data/rules/guild_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { countItem, getOrCreateStack, give, pay } from "../bag";
import { getDayEnd, getDayNumber, getDayStart, getNowInSeconds } from "../days";
import { getPlausibleDamage } from "../fights/claimed_damage";
import type { FightCheck } from "../fights/fight_checks";
import type { Handlers } from "../handler";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import { sendMail } from "../mail";
import type { Player } from "../player";
import type { Players } from "../players";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";
import { GuildNewsText, getPersonName } from "./guild_members";
import { addGuildLog, type BossBattle, editGuild, findGuild, type Guild, getMemberIds } from "./guild_store";

const BOSS_MAIL_ID = 5;
const FIGHT_EXP = 10;
/**
 * Number of days for which the record keeps whether the player was paid for that day's fights. One day isn't
 * enough: guilds pay when they replace a defeated boss, so a player who changes guilds may be paid for an
 * older day after a newer one.
 */
const DAYS_KEPT = 30;
/** Maximum share by which luck changes the damage of an inhabitant's fight. */
const MAX_LUCK_SHARE = 0.2;

const getBossRow = (bossId: number) => tables.GuildBossConfigData.getOne(bossId);
const createBattle = (): BossBattle => ({ damage: 0, killer: 0, hits: {} });

/** Adds a fight's damage. Returns whether it has defeated the boss. */
export function hitBoss(players: Players, guild: Guild, id: number, damage: number, at = getNowInSeconds()) {
  guild.bosses[guild.bossId] ??= createBattle();
  const battle = guild.bosses[guild.bossId];
  const { count = 0, damage: before = 0 } = battle.hits[id] ?? {};
  battle.hits[id] = { count: count + 1, damage: before + damage, at };
  const health = getGuildBossHealth(guild.bossId);
  battle.damage += Math.round(health * getBossDamageShare(damage, getHighestPower(players, guild)));
  guild.exp += FIGHT_EXP;
  if (battle.killer || battle.damage < health) return false;
  battle.killer = id;
  addGuildLog(guild, GuildNewsText.bossBeaten, getPersonName(players, id), at);
  return true;
}

const getHighestPower = (players: Players, guild: Guild) =>
  Math.max(...getMemberIds(guild).map((id) => getPlayerDirectory(players).find(id)?.power ?? 0));

/**
 * Replaces a defeated boss with the next one, or revives the last one, and mails the rewards to the players
 * who fought it. Called when a day begins, or when the guild is closed. Until then, all members can continue
 * to damage the boss.
 */
export function replaceDefeatedBoss(players: Players, guild: Guild) {
  const battle = guild.bosses[guild.bossId];
  if (!battle?.killer) return;
  const rewardRows = (getBossRow(guild.bossId)?.RankReward ?? []).map((entry) => {
    const [first, last, items] = entry.split(";");
    return { first: Number(first), last: Number(last), items: parseItems(items) };
  });
  for (const [index, [id, { at }]] of rankFighters(battle).entries()) {
    const player = players.get(Number(id));
    const rewardRow = rewardRows.find(({ first, last }) => first <= index + 1 && index + 1 <= last);
    if (player && rewardRow && markDayPaid(player.record, at))
      sendMail(player, BOSS_MAIL_ID, rewardRow.items);
  }
  if (getBossRow(guild.bossId + 1)) guild.bossId += 1;
  guild.bosses[guild.bossId] = createBattle();
}

/**
 * Marks a day of fights as paid. Returns false if it already was. This way, players who change guilds or
 * found new ones earn no more than others.
 */
function markDayPaid({ GuildManager: { ExpeditionBossRecords: paidDays } }: GamePlayer, foughtAt: number) {
  const day = getDayNumber(getDayEnd(1000 * foughtAt));
  if (paidDays.get(day)) return false;
  // In older versions, to which an operator may return, the keys of this map are the IDs of paid bosses. No
  // boss has a day's number as its ID.
  paidDays.add(day, getNowInSeconds());
  for (const paidDay of paidDays.keys().map(Number)) if (paidDay < day - DAYS_KEPT) paidDays.remove(paidDay);
  return true;
}

const rankFighters = ({ hits }: BossBattle) =>
  Object.entries(hits).sort(([, a], [, b]) => b.damage - a.damage || a.at - b.at);

export function rollDamage({ id, power }: Person, time: number) {
  const luck = 1 + MAX_LUCK_SHARE * (2 * createSeededRandom("guild boss", id, time)() - 1);
  return Math.round(BOSS_DAMAGE_PER_POWER * power * luck);
}

// Tickets

/** Refills the day's tickets. Unused tickets of the last day aren't added. */
export function refillTickets(record: GamePlayer) {
  const { GuildManager } = record;
  if (GuildManager.GuildId <= 0 || GuildManager.BossTicketRefreshTime >= getDayStart()) return;
  GuildManager.BossTicketRefreshTime = getNowInSeconds();
  const tickets = getOrCreateStack(record, BOSS_TICKET_ID);
  tickets.Count = Math.max(tickets.Count, getSetting(GuildSetting.BossTickets));
}

// The players' fights

/** Seconds for which fights against a replaced boss may still end. Their damage counts for the new one. */
const LATE_FIGHT_SECONDS = 2 * TIME_ONE_MIN_SEC;

function canFightBoss({ bossId: currentBossId }: Readonly<Guild>, bossId: number) {
  return (
    bossId === currentBossId ||
    (bossId === currentBossId - 1 && getNowInSeconds() < getDayStart() + LATE_FIGHT_SECONDS)
  );
}

function checkCanFight({ record, players }: Player, bossId: number) {
  const guild = findGuild(players, record.GuildManager.GuildId);
  if (!guild) throw new RequestError(Code.NoGuild);
  const isOpen = isUnlocked(record, "GuildBoss") && getSetting(GuildSetting.BossEnabled);
  if (!isOpen) throw new RequestError(Code.Locked);
  if (!canFightBoss(guild, bossId)) throw new RequestError(Code.NoSuchRight);
  if (countItem(record, BOSS_TICKET_ID) < 1) throw new RequestError(Code.TooFewItems);
}

/**
 * Credits a fight. Sends the notice even if the fight doesn't count, because the client waits for it before
 * it leaves the fight.
 */
export function creditGuildBoss(player: Player, { stage, damage }: FightCheck) {
  const { record, players, serverState } = player;
  const row = Object.values(tables.GuildBossConfigData.getAll()).find(({ SceneId }) => SceneId === stage.ID);
  const BossId = row?.ID ?? 0;
  try {
    checkCanFight(player, BossId);
  } catch (error) {
    if (!(error instanceof RequestError)) throw error;
    serverState.guildBossFight = { Code: error.code, BossId, IsKilled: false };
    return sendBossNotice(player);
  }
  const guild = editGuild(players, record.GuildManager.GuildId) as Guild;
  const countedDamage = getPlausibleDamage(damage, AppConst.GuildBossType, stage.ID, record);
  pay(record, [{ itemId: BOSS_TICKET_ID, count: 1 }]);
  const IsKilled = hitBoss(players, guild, player.id, countedDamage);
  const rewardItems = [row?.ChallengeReward, IsKilled ? row?.KillReward : []].flatMap((items) => items ?? []);
  const rewards = give(record, parseItems(rewardItems));
  advanceQuests(record, "guild_boss_battle");
  serverState.guildBossFight = {
    BossId,
    IsKilled,
    Rewards: Object.entries(rewards).map(([id, n]) => [+id, n]),
  };
  sendBossNotice(player);
}

interface BossNotice {
  /** The reason why a fight didn't count. */
  Code?: Code;
  BossId: number;
  IsKilled: boolean;
  Rewards?: [itemId: number, count: number][];
}

declare module "../player" {
  interface ServerState {
    guildBossFight?: BossNotice;
  }
}

/** Sends the result of the last fight. The client may request this again if it hasn't received the result. */
export function sendBossNotice(player: Player) {
  const notice = player.serverState.guildBossFight;
  if (notice) player.push("GuildBossFightNotify", { Code: Code.Ok, ...notice });
}

export const handlers: Handlers = {
  /** Only checks whether the player may fight. The client reports the fight when it is over. */
  FightGetInputData(player, { FightType, TargetId }) {
    if (requireInteger(FightType) !== AppConst.GuildBossType) throw new RequestError(Code.IllegalParameter);
    checkCanFight(player, requireInteger(TargetId));
  },

  GuildBossRecordInfo({ record, players }, { BossId }) {
    const guild = findGuild(players, record.GuildManager.GuildId);
    const bossId = requireInteger(BossId);
    if (!guild) throw new RequestError(Code.NoGuild);
    if (!getBossRow(bossId)) throw new RequestError(Code.IllegalParameter);
    return { Data: encodeSnapshot(createBossSnapshot(players, bossId, guild.bosses[bossId]).MsgWriteAll()) };
  },
};

function createBossSnapshot(
  players: Players,
  BossId: number,
  { damage, killer, hits }: BossBattle = createBattle(),
) {
  const snapshot = new GameEntity.GuildBossRecord();
  Object.assign(snapshot, { BossId, TotalDamage: damage, KillerId: killer, State: Number(killer > 0) });
  for (const [id, { count, damage: ChallengeDamage, at }] of Object.entries(hits)) {
    const person = getPlayerDirectory(players).find(Number(id));
    if (!person) continue;
    const { picture, gloopPicture, frame } = person.summary;
    snapshot.ChallengeRecords.getOrCreate(person.id, {
      PlayerUid: person.id,
      PlayerName: person.name,
      PlayerImageUrl: picture,
      PlayerFp: Math.round(person.power),
      ChallengeCount: count,
      ChallengeTime: at,
      ChallengeDamage,
      GloopImage: gloopPicture,
      UsingAvatar: frame,
    });
  }
  return snapshot;
}
