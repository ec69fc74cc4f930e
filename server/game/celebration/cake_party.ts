import type { GamePlayer } from "#scripts/entity/game_player";
import { isCakeServed, PartyClaim, partyLevelAt } from "#scripts/game_data/rules/party_rules";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { give, pay } from "../bag";
import { withChoices } from "../boxes";
import { placeIn } from "../contests/rankings";
import { midnightBefore, seconds } from "../days";
import type { Handlers } from "../handler";
import { sendMail } from "../mail";
import type { Player } from "../player";
import { Code, Refusal, whole } from "../refusal";
import { loaded, tables } from "../tables";
import { cakeGuests, cakeSize, followParty, guestImage, noteBuilder, takeResult } from "./cake_guests";
import { followPart, openPart, partRun } from "./celebration";

declare module "../player" {
  interface Notes {
    /** First second of the run that the party's record belongs to. */
    partyRun?: number;
  }
}

const PART = "BirthdayParty";
/** Maximum length of the ranking as it is sent. Players after that still get their own rank. */
const LONGEST = 200;

const variables = Object.values(tables.ActivityVariableConfigData.getAll());
const variable = (name: string) => variables.find((row) => row.function === name);
const dayGift = variable("PartyDayGift")?.field1 ?? "";
const rankSize = variable("RankNums")?.field2 ?? 0;
const rankMail = variable("RankMail")?.field2 ?? 0;

const cakes = loaded.ServerLevelRewardData ?? [];
const levels = tables.PartyConfigData.arr;

const partyOf = ({ ActivityManager }: GamePlayer) => ActivityManager.BirthdayPartyManager;

export function settle(player: Player) {
  const { record, notes, players } = player;
  const run = partRun(record, PART);
  followParty(players, run);
  const party = partyOf(record);
  followPart(player, PART, {
    edition: notes.partyRun ?? 0,
    collect: () => leaveParty(player),
    begin(start) {
      notes.partyRun = start;
      // The first level has no reward.
      Object.assign(party, { Version: run?.part.Version, Score: 0, RewardLevel: 1, ServerRewardLevel: 0 });
    },
  });
  if (run) party.ServerLevel = cakeSize(players);
}

/** Mails the prize for the player's rank, and returns everything else that they haven't claimed. */
function leaveParty(player: Player): ItemCount[] {
  const result = takeResult(player.players, player.notes.partyRun ?? 0, player.id);
  if (!result) return [];
  const prize = tables.PartyRankConfigData.getReward(result.place);
  if (prize.length > 0) sendMail(player, rankMail, parseItems(prize));
  const party = partyOf(player.record);
  party.ServerLevel = result.cake;
  return [...takeAll(party, PartyClaim.Own), ...takeAll(party, PartyClaim.Server)].flatMap(parseItems);
}

type Party = ReturnType<typeof partyOf>;

/** Returns the next reward that can be claimed, if there is one. */
function nextReward(party: Party, type: PartyClaim) {
  const cake = cakes[party.ServerRewardLevel];
  if (type === PartyClaim.Server) return isCakeServed(cake, party.ServerLevel) ? cake.reward : undefined;
  const isReached = party.RewardLevel < partyLevelAt(levels, party.Score);
  return isReached ? levels[party.RewardLevel].reward : undefined;
}

function countClaim(party: Party, type: PartyClaim) {
  if (type === PartyClaim.Server) party.ServerRewardLevel++;
  else party.RewardLevel++;
}

function takeAll(party: Party, type: PartyClaim): string[] {
  const reward = nextReward(party, type);
  if (reward === undefined) return [];
  countClaim(party, type);
  return [reward, ...takeAll(party, type)];
}

const enter = ({ record }: Player) => ({ party: partyOf(record), ...openPart(record, PART) });

export const handlers: Handlers = {
  /** The record is already up to date. */
  BirthdayPartyInfo(player) {
    enter(player);
  },

  BirthdayPartyBuildCake(player, { Count }) {
    const { party, part } = enter(player);
    const count = whole(Count);
    if (count === 0) throw new Refusal(Code.IllegalParameter);
    pay(player.record, [{ itemId: part.itemID, count }]);
    party.Score += count;
    noteBuilder(player.players, player.id, party.Score);
  },

  BirthdayPartyFreeTake(player) {
    const { party } = enter(player);
    if (party.FreeTime >= midnightBefore(seconds())) throw new Refusal(Code.AlreadyClaimed);
    party.FreeTime = seconds();
    return { Rewards: give(player.record, parseItems(dayGift)) };
  },

  BirthdayPartyLevelTake(player, { type, Selects }) {
    const { party } = enter(player);
    const claim = whole(type);
    if (!(claim in PartyClaim)) throw new Refusal(Code.IllegalParameter);
    const reward = nextReward(party, claim);
    if (reward === undefined) throw new Refusal(Code.QuestNotDone);
    const items = withChoices(player.record, reward.split(","), Selects);
    countClaim(party, claim);
    return { Rewards: give(player.record, items) };
  },

  BirthdayPartyGetRank(player) {
    enter(player);
    const guests = cakeGuests(player.players).slice(0, rankSize);
    return {
      Data: guests.slice(0, LONGEST).map(guestImage),
      Rank: placeIn(guests, player.id) || -1,
      // The score that is needed to be in the ranking.
      Score: guests[rankSize - 1]?.score ?? 1,
    };
  },
};
