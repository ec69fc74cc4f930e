import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { HELPER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import {
  BBQ_state,
  DomainDataUpdateType,
  DomainReportType,
  TerritorySubFuncType,
} from "#scripts/game_data/rules/territory_rules";
import { give } from "../bag";
import { getNowInSeconds } from "../days";
import { encodeFarm, getPendingFarmUpdate } from "../farm/farm_land";
import { findGuild, getMemberIds } from "../guild/guild_store";
import type { Handlers } from "../handler";
import { getPlayerDirectory, type Person, sortNearestFirst, toPerson } from "../inhabitants/player_directory";
import type { PlayerSummary } from "../inhabitants/player_summary";
import { COIN_ID } from "../items";
import type { Player } from "../player";
import type { ListEntry } from "../players";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";
import {
  assignLiege,
  emptyTributeBox,
  getLiegeId,
  getTotalTribute,
  getVassals,
  getWaitingTribute,
} from "./territory_bonds";
import { getBoxId, getGrill, getGrillState, getOwnBarbecueState, leaveGrill } from "./territory_grills";
import {
  correctEnergyTime,
  editHome,
  getEnergy,
  getOpenParts,
  readHome,
  requireUnlocked,
} from "./territory_homes";
import { createMember, encodeMembers, fillBarbecue } from "./territory_members";
import { addReport, getPendingNews, notifyGrillOwner, notifyTerritory } from "./territory_news";
import { getLandPlayerInfo } from "./territory_players";
import type { OwnBarbecue } from "./territory_store";
import { receiveVisitors } from "./territory_visits";

/** Maximum number of real players in the list of neighbors: the nearest in power. */
const MAX_PLAYERS = 10;

/** Seconds between two checks of a player's tribute box. */
const TRIBUTE_POLL_SECONDS = 600;

/** Name of the list with the players who have unlocked the barbecue, by power. */
const GRILLS_LIST = "grills";

enum List {
  Vassals = 1,
  Neighbors = 2,
  Guild = 3,
  Ranking = 4,
}

function requirePerson({ players }: Player, value: unknown) {
  const person = getPlayerDirectory(players).find(requireInteger(value));
  if (!person) throw new RequestError(Code.InvalidPlayer);
  return person;
}

const encodeLiege = ({ players }: Player, vassal: Person) => {
  const liege = getPlayerDirectory(players).find(getLiegeId(players, vassal.id));
  return encodeSnapshot(
    liege ? createMember(players, liege, getTotalTribute(players, vassal)).MsgWriteAll() : {},
  );
};

const encodeVassals = ({ players }: Player, liege: number) =>
  encodeMembers(
    getVassals(players, liege).map((vassal) =>
      createMember(players, vassal, getTotalTribute(players, vassal)),
    ),
  );

/** Returns the barbecues that the player has taken, each with the owner of the camp where it is. */
function encodeOwnBarbecues({ players, id }: Player) {
  const barbecues = Object.entries(readHome(players, id)?.stakes ?? {});
  const barbecueInfos = barbecues.map(([type, barbecue]) => {
    const info = new GameEntity.GameDomainBBQ();
    fillBarbecue(info, barbecue, getOwnBarbecueState(barbecue));
    const owner = getPlayerDirectory(players).find(barbecue.owner);
    return [type, Object.assign(info, owner && getLandPlayerInfo(owner)).MsgWriteAll()];
  });
  return encodeSnapshot(Object.fromEntries(barbecueInfos));
}

function listPeople(player: Player, listType: List): Person[] {
  const { players, id } = player;
  const people = getPlayerDirectory(players);
  const self = toPerson(player);
  const maxPeople = tables.LandMeatConfigData.getField(1, "neighborNumber") ?? 0;
  const getPeople = (ids: readonly { id: number }[]) => ids.flatMap((entry) => people.find(entry.id) ?? []);
  if (listType === List.Neighbors) {
    const nearby = players.getNearestEntries(GRILLS_LIST, self.power, MAX_PLAYERS + 1);
    const nearbyPlayers = getPeople(nearby.filter((entry) => entry.id !== id));
    return [
      ...sortNearestFirst(nearbyPlayers, self.power).slice(0, MAX_PLAYERS),
      ...people.selectInhabitantsNear(self.power, maxPeople, id),
    ].slice(0, maxPeople);
  }
  const guild = findGuild(players, self.guildId);
  const allPeople =
    listType === List.Ranking
      ? [...getPeople(players.getEntries(GRILLS_LIST, maxPeople)), ...people.getInhabitants()]
      : getPeople(guild ? getMemberIds(guild).map((member) => ({ id: member })) : []);
  return allPeople.sort((a, b) => b.power - a.power).slice(0, maxPeople);
}

function requireOwnBarbecue(player: Player, type: number) {
  const barbecue = readHome(player.players, player.id)?.stakes[type];
  // Show no error after a double tap: the client hasn't redrawn the camp yet.
  if (!barbecue) throw new RequestError(Code.NotServed);
  return barbecue;
}

export const entries = (_player: Player, summary: PlayerSummary): ListEntry[] =>
  summary.hasGrill ? [{ list: GRILLS_LIST, score: summary.power }] : [];

/** Whether there were coins in a player's tribute box at the last check, and when that was. */
const tributeChecks = new WeakMap<Player, { time: number; hasCoins: boolean }>();

/**
 * Notifies the player of new tribute, because vassals pay by the hour, and a page may stay open for days.
 * After a login, the client requests the tribute by itself.
 */
function notifyTribute(player: Player) {
  const before = tributeChecks.get(player);
  if (before && getNowInSeconds() - before.time < TRIBUTE_POLL_SECONDS) return;
  const hasTribute = getWaitingTribute(player.players, player.id) > 0;
  tributeChecks.set(player, { time: getNowInSeconds(), hasCoins: hasTribute });
  if (hasTribute && before?.hasCoins === false) notifyTerritory(player, [DomainDataUpdateType.Tribute]);
}

export function settle(player: Player) {
  if (!isUnlocked(player.record, "LandMeat")) return;
  correctEnergyTime(player);
  receiveVisitors(player);
  notifyTribute(player);
  const isUnreported = (barbecue: OwnBarbecue) =>
    !barbecue.isTold && getOwnBarbecueState(barbecue) === BBQ_state.unclaimed;
  if (!Object.values(readHome(player.players, player.id)?.stakes ?? {}).some(isUnreported)) return;
  for (const barbecue of Object.values(editHome(player).stakes).filter(isUnreported)) barbecue.isTold = true;
  notifyTerritory(player, [DomainDataUpdateType.BBQ]);
}

export const handlers: Handlers = {
  DomainQueryMain(player) {
    const { players, id } = player;
    const self = toPerson(player);
    return {
      Ph: getEnergy(players, id).ph,
      Self: encodeSnapshot(createMember(players, self, getWaitingTribute(players, id)).MsgWriteAll()),
      Master: encodeLiege(player, self),
      BBQ: encodeOwnBarbecues(player),
      Assist: HELPER_COUNT,
      FarmData: encodeFarm(players, self),
    };
  },

  DomainQueryOther(player, { PlayerUid }) {
    const { players } = player;
    const owner = requirePerson(player, PlayerUid);
    return {
      Self: encodeSnapshot(createMember(players, owner).MsgWriteAll()),
      Master: encodeLiege(player, owner),
      Slaves: encodeVassals(player, owner.id),
      FarmData: encodeFarm(players, owner),
      SelfFarmData: encodeFarm(players, toPerson(player)),
      SelfBBQData: encodeOwnBarbecues(player),
      UnlockStatus: encodeSnapshot(getOpenParts(owner)),
    };
  },

  DomainQueryList(player, { Type }) {
    const listType = requireInteger(Type);
    if (!(listType in List)) throw new RequestError(Code.IllegalParameter);
    if (listType === List.Vassals) return { Data: encodeVassals(player, player.id) };
    return {
      Data: encodeMembers(listPeople(player, listType).map((person) => createMember(player.players, person))),
    };
  },

  DomainCheckPh: ({ players, id }) => getEnergy(players, id),

  DomainCheckUpdate: (player) => ({ Data: getPendingNews(player) || getPendingFarmUpdate(player) }),

  /** Returns neighbors with a free barbecue of this size. */
  DomainRandomBBQ(player, { Type }) {
    requireUnlocked(player, TerritorySubFuncType.BBQ);
    const { players } = player;
    const type = requireInteger(Type);
    const freeNeighbors = listPeople(player, List.Neighbors).filter((person) => {
      const grill = getGrill(players, person);
      return grill.type === type && getGrillState(players, person, grill) === BBQ_state.unoccupied;
    });
    if (freeNeighbors.length === 0) throw new RequestError(Code.NoBarbecueFound);
    return { Domains: encodeMembers(freeNeighbors.map((person) => createMember(players, person))) };
  },

  DomainBBQClaim(player, { Type }) {
    const type = requireInteger(Type);
    const barbecue = requireOwnBarbecue(player, type);
    if (getOwnBarbecueState(barbecue) !== BBQ_state.unclaimed) throw new RequestError(Code.BarbecueNotDone);
    delete editHome(player).stakes[type];
    leaveGrill(player.players, barbecue, true);
    return { Rewards: give(player.record, [{ itemId: getBoxId(barbecue), count: 1 }]) };
  },

  DomainBBQAbandon(player, { PlayerUid }) {
    const { stakes } = editHome(player);
    const owner = requireInteger(PlayerUid);
    // Only match a barbecue in progress, because the player may also have an older one from the same camp
    // that is done.
    const isRunning = (barbecue: OwnBarbecue) =>
      barbecue.owner === owner && getOwnBarbecueState(barbecue) === BBQ_state.occupied;
    const barbecue = Object.values(stakes).find(isRunning);
    if (!barbecue) throw new RequestError(Code.NoBarbecue);
    delete stakes[barbecue.type];
    leaveGrill(player.players, barbecue, false);
    notifyGrillOwner(player, owner);
  },

  DomainDelRobBBQ(player, { Type }) {
    const type = requireInteger(Type);
    if (getOwnBarbecueState(requireOwnBarbecue(player, type)) === BBQ_state.robbed)
      delete editHome(player).stakes[type];
  },

  DomainCoinCollect(player) {
    const { players, id, record } = player;
    const coins = getWaitingTribute(players, id);
    if (coins <= 0) throw new RequestError(Code.NoTribute);
    emptyTributeBox(players, id);
    tributeChecks.set(player, { time: getNowInSeconds(), hasCoins: false });
    give(record, [{ itemId: COIN_ID, count: coins }]);
    return { RealCount: coins };
  },

  DomainRelease(player, { PlayerUid }) {
    const { players, id } = player;
    const vassal = requirePerson(player, PlayerUid);
    if (getLiegeId(players, vassal.id) !== id) throw new RequestError(Code.NotServed);
    assignLiege(players, vassal, 0);
    if (vassal.player) addReport(vassal.player, DomainReportType.Released, id);
  },
};
