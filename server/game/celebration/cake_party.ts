import type { GamePlayer } from "#scripts/entity/game_player";
import { canClaimCake, getPartyLevel, PartyClaim } from "#scripts/game_data/rules/party_rules";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { applyChoices } from "../boxes";
import { getRank } from "../contests/rankings";
import { getMidnightBefore, getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import { sendMail } from "../mail";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { loadedTables, tables } from "../tables";
import {
  encodeGuest,
  getCakeGuests,
  getCakeSize,
  recordContribution,
  takeResult,
  updatePartyRun,
} from "./cake_guests";
import { findRunningPart, requireRunningPart, updatePartRun } from "./celebration";

declare module "../player" {
  interface ServerState {
    /** Start of the run that the party's record belongs to, in seconds. */
    partyRun?: number;
  }
}

const PART_NAME = "BirthdayParty";
/** Maximum length of the ranking that is sent. Players below that still get their own rank. */
const MAX_SENT_GUESTS = 200;

const variables = Object.values(tables.ActivityVariableConfigData.getAll());
const findVariable = (name: string) => variables.find((row) => row.function === name);
const dayGift = findVariable("PartyDayGift")?.field1 ?? "";
const rankingLength = findVariable("RankNums")?.field2 ?? 0;
const rankMailId = findVariable("RankMail")?.field2 ?? 0;

const cakes = loadedTables.ServerLevelRewardData ?? [];
const levels = tables.PartyConfigData.arr;

const getParty = ({ ActivityManager }: GamePlayer) => ActivityManager.BirthdayPartyManager;

export function settle(player: Player) {
  const { record, serverState, players } = player;
  const run = findRunningPart(record, PART_NAME);
  updatePartyRun(players, run);
  const party = getParty(record);
  updatePartRun(player, PART_NAME, {
    edition: serverState.partyRun ?? 0,
    collect: () => collectPrizes(player),
    begin(start) {
      serverState.partyRun = start;
      // Start with the first level claimed, because it has no reward.
      Object.assign(party, { Version: run?.part.Version, Score: 0, RewardLevel: 1, ServerRewardLevel: 0 });
    },
  });
  if (run) party.ServerLevel = getCakeSize(players);
}

/** Mails the prize for the player's rank, and returns everything else that they haven't claimed. */
function collectPrizes(player: Player): ItemCount[] {
  const result = takeResult(player.players, player.serverState.partyRun ?? 0, player.id);
  if (!result) return [];
  const prize = tables.PartyRankConfigData.getReward(result.rank);
  if (prize.length > 0) sendMail(player, rankMailId, parseItems(prize));
  const party = getParty(player.record);
  party.ServerLevel = result.cake;
  return [...claimAll(party, PartyClaim.Own), ...claimAll(party, PartyClaim.Server)].flatMap(parseItems);
}

type Party = ReturnType<typeof getParty>;

/** Returns the next reward that can be claimed, if there is one. */
function findNextReward(party: Party, type: PartyClaim) {
  const cake = cakes[party.ServerRewardLevel];
  if (type === PartyClaim.Server) return canClaimCake(cake, party.ServerLevel) ? cake.reward : undefined;
  const isReached = party.RewardLevel < getPartyLevel(levels, party.Score);
  return isReached ? levels[party.RewardLevel].reward : undefined;
}

function countClaim(party: Party, type: PartyClaim) {
  if (type === PartyClaim.Server) party.ServerRewardLevel++;
  else party.RewardLevel++;
}

function claimAll(party: Party, type: PartyClaim): string[] {
  const reward = findNextReward(party, type);
  if (reward === undefined) return [];
  countClaim(party, type);
  return [reward, ...claimAll(party, type)];
}

const requireParty = ({ record }: Player) => ({
  party: getParty(record),
  ...requireRunningPart(record, PART_NAME),
});

export const handlers: Handlers = {
  /** Returns nothing, because the record already has everything that the client needs. */
  BirthdayPartyInfo(player) {
    requireParty(player);
  },

  BirthdayPartyBuildCake(player, { Count }) {
    const { party, part } = requireParty(player);
    const count = requireInteger(Count);
    if (count === 0) throw new RequestError(Code.IllegalParameter);
    pay(player.record, [{ itemId: part.itemID, count }]);
    party.Score += count;
    recordContribution(player.players, player.id, party.Score);
  },

  BirthdayPartyFreeTake(player) {
    const { party } = requireParty(player);
    if (party.FreeTime >= getMidnightBefore(getNowInSeconds())) throw new RequestError(Code.AlreadyClaimed);
    party.FreeTime = getNowInSeconds();
    return { Rewards: give(player.record, parseItems(dayGift)) };
  },

  BirthdayPartyLevelTake(player, { type, Selects }) {
    const { party } = requireParty(player);
    const claimType = requireInteger(type);
    if (!(claimType in PartyClaim)) throw new RequestError(Code.IllegalParameter);
    const reward = findNextReward(party, claimType);
    if (reward === undefined) throw new RequestError(Code.QuestNotDone);
    const items = applyChoices(player.record, reward.split(","), Selects);
    countClaim(party, claimType);
    return { Rewards: give(player.record, items) };
  },

  BirthdayPartyGetRank(player) {
    requireParty(player);
    const guests = getCakeGuests(player.players).slice(0, rankingLength);
    return {
      Data: guests.slice(0, MAX_SENT_GUESTS).map(encodeGuest),
      Rank: getRank(guests, player.id) || -1,
      // Minimum score for being in the ranking.
      Score: guests[rankingLength - 1]?.score ?? 1,
    };
  },
};
