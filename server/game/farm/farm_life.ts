import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { CareState, ErrandState, FarmLog, stealTime } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { type Person, playerDirectory } from "../inhabitants/player_directory";
import { headOf } from "../inhabitants/player_summary";
import { pickRandomWith, seededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { tables } from "../tables";
import {
  type Crop,
  type CropEvent,
  eventRow,
  fullExperience,
  isSpecial,
  ripeAt,
  thiefOf,
} from "./farm_crops";
import type { Farm } from "./farm_land";
import { writeLog } from "./farm_logs";
import { spin } from "./farm_spins";

/*
 * Events on a farm between two visits. They are simulated when the farm is opened: each at its own time, in
 * order, and one may lead to others.
 */

interface FarmEvent {
  /** Unique name, so that the event happens only once. */
  name: string;
  at: number;
  /** Notification for the owner if they are in the game. */
  news: DomainDataUpdateType;
  /**
   * Whether the event ends something that is in progress. Such an event happens even if it was due before the
   * last update.
   */
  isEnd?: boolean;
  happen(): void;
}

export interface Household {
  players: Players;
  owner: Person;
  farm: Farm;
}

const { FarmCrop, FarmSteal, FarmEventRefresh, FarmEventTake, FarmCropHarvest } = DomainDataUpdateType;

/** In one of this many cases, a neighbor cares for a crop before its owner does. */
const HELP_ODDS = 3;
/** Number of inhabitants of about the owner's strength from which a neighbor is chosen. */
const FRIEND_COUNT = 12;

/** Runs all events that were due between two times. Returns the notifications for the owner. */
export function catchUpFarm(household: Household, from: number, now: number): DomainDataUpdateType[] {
  const over = new Set<string>();
  const news: DomainDataUpdateType[] = [];
  for (;;) {
    const due = farmEvents(household, now)
      .filter(({ name, at, isEnd }) => (isEnd || from < at) && at <= now && !over.has(name))
      .sort((a, b) => a.at - b.at);
    const [next] = due;
    if (!next) return news;
    over.add(next.name);
    next.happen();
    news.push(next.news);
  }
}

function farmEvents(household: Household, now: number): FarmEvent[] {
  const crops = household.farm.Crops.values();
  const onPlots = crops.filter((crop) => !isSpecial(crop));
  return [
    ...onPlots.flatMap((crop) => [...growth(household, crop), ...theft(household, crop)]),
    ...crops.filter(isSpecial).flatMap((crop) => visitToAnimal(household, crop, now)),
    ...errands(household),
  ];
}

/** Returns an inhabitant who is about as strong as the owner. */
const neighborOf = ({ players, owner }: Household, ...words: (string | number)[]) =>
  pickRandomWith(
    seededRandom(...words, owner.id),
    playerDirectory(players).around(owner.power, FRIEND_COUNT, owner.id),
  );

function growth(household: Household, crop: Crop): FarmEvent[] {
  const { players, farm, owner } = household;
  const log = (type: FarmLog, at: number, EventId = 0, by = owner) =>
    writeLog(players, farm, { type, at, crop, by, master: owner, EventId });
  const cares = crop.CropEvents.values().flatMap((event) => care(household, crop, event, log));
  const ripe = ripeAt(crop);
  if (!owner.player) return cares;
  const ripens = { name: `ripe ${crop.CropUid}`, at: ripe, news: FarmCropHarvest };
  return [...cares, { ...ripens, happen: () => log(FarmLog.Ripe, ripe) }];
}

type Log = (type: FarmLog, at: number, eventId: number, by?: Person) => void;

function care(household: Household, crop: Crop, event: CropEvent, log: Log): FarmEvent[] {
  const { EventId, State, StartTime, OperateTime, OperatePlayerId } = event;
  const { waitTime = 0, runTime = 0 } = eventRow(EventId) ?? {};
  const name = `${crop.CropUid} ${EventId}`;
  if (State === CareState.UnderWay) {
    const at = OperateTime + 1000 * runTime;
    const helper = playerDirectory(household.players).find(OperatePlayerId);
    const finish = () => {
      event.State = CareState.Done;
      if (helper && helper.id !== household.owner.id) log(FarmLog.CaredByOther, at, EventId, helper);
    };
    return [{ name: `done ${name}`, at, news: FarmCrop, isEnd: true, happen: finish }];
  }
  if (State !== CareState.Wanted || !household.owner.player) return [];
  const end = StartTime + 1000 * waitTime;
  const dice = seededRandom("help", household.owner.id, crop.CropUid, EventId);
  const comes = dice() * HELP_ODDS < 1;
  const at = StartTime + Math.floor((0.4 + dice() / 2) * 1000 * waitTime);
  const begins = { name: `begin ${name}`, at: StartTime, news: FarmEventRefresh };
  const helps = () => beginCare(event, neighborOf(household, "helper", name), at);
  return [
    { ...begins, happen: () => log(FarmLog.NeedsCare, StartTime, EventId) },
    { name: `missed ${name}`, at: end, news: FarmCrop, happen: () => log(FarmLog.Neglected, end, EventId) },
    ...(comes ? [{ name: `help ${name}`, at, news: FarmCrop, happen: helps }] : []),
  ];
}

export function beginCare(event: CropEvent, by: Person, at: number) {
  Object.assign(event, {
    State: CareState.UnderWay,
    OperatePlayerId: by.id,
    OperatePlayerNick: by.name,
    OperateTime: at,
    ...headOf(by.summary),
  });
}

function theft(household: Household, crop: Crop): FarmEvent[] {
  const { players, owner, farm } = household;
  const steal = crop.BeStealCropInfo;
  if (steal.StealState) {
    const at = steal.StealStartTime + stealTime(tables.FarmStealTimeConfigData, steal.StealPlayerCount);
    const thief = playerDirectory(players).find(steal.StealPlayerId);
    const finish = () => {
      Object.assign(steal, { StealState: ErrandState.None, StealCount: steal.StealCount + 1 });
      if (thief && owner.player)
        writeLog(players, farm, { type: FarmLog.WasRobbed, at, crop, by: thief, master: owner });
    };
    const name = `stolen ${crop.CropUid} ${steal.StealCount}`;
    return [{ name, at, news: FarmCrop, isEnd: true, happen: finish }];
  }
  const comes = thiefOf(owner.id, crop);
  if (!comes || steal.StealCount > 0) return [];
  const { at, stolen } = comes;
  const begin = () => beginTheft(crop, neighborOf(household, "thief", crop.CropUid), stolen, at);
  return [{ name: `thief ${crop.CropUid}`, at, news: FarmCrop, happen: begin }];
}

/**
 * Starts a theft. `stolen` is the number of the thief's thefts today: each one takes longer than the last.
 */
export function beginTheft(crop: Crop, by: Person, stolen: number, at: number) {
  Object.assign(crop.BeStealCropInfo, {
    StealState: ErrandState.UnderWay,
    StealPlayerId: by.id,
    StealPlayerName: by.name,
    StealPlayerCount: stolen,
    StealStartTime: at,
    ...headOf(by.summary),
  });
}

/** Returns the daily event in which a neighbor spins the wheel of a player's animal. */
function visitToAnimal(household: Household, crop: Crop, now: number): FarmEvent[] {
  const day = Math.floor(now / TIME_ONE_DAY_MSEC);
  const dice = seededRandom("spin", household.owner.id, day);
  const at = Math.floor((day + dice()) * TIME_ONE_DAY_MSEC);
  if (!household.owner.player || crop.PlatTime > at || crop.Exp >= fullExperience(crop.CropId)) return [];
  const turn = () => void spin(crop, neighborOf(household, "spin", day), at);
  return [{ name: `spin ${day}`, at, news: FarmCrop, happen: turn }];
}

/** Returns the events that end the owner's errands on other farms. */
function errands({ players, owner, farm }: Household): FarmEvent[] {
  const { HelpCrop, StealCrop } = farm;
  const people = playerDirectory(players);
  const errand = (type: FarmLog, at: number, masterId: number, cropId: number, EventId = 0) => {
    const crop = { CropUid: 0, CropId: cropId };
    const master = people.find(masterId) ?? owner;
    // For this type of entry, the diary names the farm after the person in `by`, so pass its owner.
    const by = type === FarmLog.CaredForOther ? master : owner;
    writeLog(players, farm, { type, at, crop, by, master, EventId });
  };
  const found: FarmEvent[] = [];
  if (HelpCrop.HelpState === ErrandState.UnderWay) {
    const row = eventRow(HelpCrop.HelpEventId);
    const at = HelpCrop.HelpStartTime + 1000 * (row?.runTime ?? 0);
    const finish = () => {
      Object.assign(HelpCrop, {
        HelpState: ErrandState.Done,
        HelpCount: HelpCrop.HelpCount + 1,
        HelpTime: at,
      });
      if (HelpCrop.MasterId !== owner.id)
        errand(FarmLog.CaredForOther, at, HelpCrop.MasterId, row?.cropID ?? 0, HelpCrop.HelpEventId);
    };
    found.push({ name: `helped ${at}`, at, news: FarmEventTake, isEnd: true, happen: finish });
  }
  if (StealCrop.StealState === ErrandState.UnderWay) {
    const at = StealCrop.StealStartTime + stealTime(tables.FarmStealTimeConfigData, StealCrop.StealCount);
    const finish = () => {
      Object.assign(StealCrop, {
        StealState: ErrandState.Done,
        StealCount: StealCrop.StealCount + 1,
        StealTime: at,
      });
      errand(FarmLog.Stole, at, StealCrop.MasterId, StealCrop.StealCropId);
    };
    found.push({ name: `stole ${at}`, at, news: FarmSteal, isEnd: true, happen: finish });
  }
  return found;
}
