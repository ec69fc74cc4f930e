import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { CareState, ErrandState, FarmLog, getTheftDuration } from "#scripts/game_data/rules/farm_rules";
import { DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import { getAvatarFields } from "../inhabitants/player_summary";
import { createSeededRandom, pickRandomWith } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { tables } from "../tables";
import {
  type Crop,
  type CropEvent,
  findThief,
  getEventRow,
  getFullExperience,
  getRipeTime,
  isSpecial,
} from "./farm_crops";
import type { Farm } from "./farm_land";
import { writeLog } from "./farm_logs";
import { spin } from "./farm_spins";

/*
 * What happens on a farm over time: crops ripen, neighbors help, steal or spin the wheel, and errands end. It
 * is simulated when the farm is loaded: each event at its own time, in order, and one may lead to others.
 */

interface FarmEvent {
  /** Unique name, so that the event happens only once. */
  name: string;
  at: number;
  /** Notification for the owner if they are in the game. */
  update: DomainDataUpdateType;
  /**
   * Whether the event ends something that is in progress. Such an event happens even if it was due before the
   * last update.
   */
  isEnd?: boolean;
  apply(): void;
}

export interface Household {
  players: Players;
  owner: Person;
  farm: Farm;
}

/**
 * When a player's crop needs care, the odds are 1 in this number that a neighbor helps, unless the owner is
 * faster.
 */
const HELP_ODDS = 3;
/** Number of inhabitants of about the owner's strength from which a neighbor is chosen. */
const NEIGHBOR_CANDIDATES = 12;

/** Runs all events that were due between two times. Returns the notifications for the owner. */
export function simulateFarm(household: Household, from: number, now: number): DomainDataUpdateType[] {
  const pastEvents = new Set<string>();
  const updates: DomainDataUpdateType[] = [];
  for (;;) {
    const dueEvents = getFarmEvents(household, now)
      .filter(({ name, at, isEnd }) => (isEnd || from < at) && at <= now && !pastEvents.has(name))
      .sort((a, b) => a.at - b.at);
    const [next] = dueEvents;
    if (!next) return updates;
    pastEvents.add(next.name);
    next.apply();
    updates.push(next.update);
  }
}

function getFarmEvents(household: Household, now: number): FarmEvent[] {
  const crops = household.farm.Crops.values();
  const onPlots = crops.filter((crop) => !isSpecial(crop));
  return [
    ...onPlots.flatMap((crop) => [...getGrowthEvents(household, crop), ...getTheftEvents(household, crop)]),
    ...crops.filter(isSpecial).flatMap((crop) => getWheelEvents(household, crop, now)),
    ...getErrandEvents(household),
  ];
}

/** Returns an inhabitant who is about as strong as the owner. */
const pickNeighbor = ({ players, owner }: Household, ...seeds: (string | number)[]) =>
  pickRandomWith(
    createSeededRandom(...seeds, owner.id),
    getPlayerDirectory(players).selectInhabitantsNear(owner.power, NEIGHBOR_CANDIDATES, owner.id),
  );

function getGrowthEvents(household: Household, crop: Crop): FarmEvent[] {
  const { players, farm, owner } = household;
  const log = (type: FarmLog, at: number, EventId = 0, actor = owner) =>
    writeLog(players, farm, { type, at, crop, actor, master: owner, EventId });
  const cares = crop.CropEvents.values().flatMap((event) => getCareEvents(household, crop, event, log));
  const ripe = getRipeTime(crop);
  if (!owner.player) return cares;
  const ripeEvent = { name: `ripe ${crop.CropUid}`, at: ripe, update: DomainDataUpdateType.FarmCropHarvest };
  return [...cares, { ...ripeEvent, apply: () => log(FarmLog.Ripe, ripe) }];
}

type Log = (type: FarmLog, at: number, eventId: number, actor?: Person) => void;

function getCareEvents(household: Household, crop: Crop, event: CropEvent, log: Log): FarmEvent[] {
  const { EventId, State, StartTime, OperateTime, OperatePlayerId } = event;
  const { waitTime = 0, runTime = 0 } = getEventRow(EventId) ?? {};
  const name = `${crop.CropUid} ${EventId}`;
  if (State === CareState.UnderWay) {
    const at = OperateTime + 1000 * runTime;
    const helper = getPlayerDirectory(household.players).find(OperatePlayerId);
    const finish = () => {
      event.State = CareState.Done;
      if (helper && helper.id !== household.owner.id) log(FarmLog.CaredByOther, at, EventId, helper);
    };
    return [{ name: `done ${name}`, at, update: DomainDataUpdateType.FarmCrop, isEnd: true, apply: finish }];
  }
  if (State !== CareState.Wanted || !household.owner.player) return [];
  const end = StartTime + 1000 * waitTime;
  const random = createSeededRandom("help", household.owner.id, crop.CropUid, EventId);
  const isHelped = random() * HELP_ODDS < 1;
  const at = StartTime + Math.floor((0.4 + random() / 2) * 1000 * waitTime);
  const beginEvent = { name: `begin ${name}`, at: StartTime, update: DomainDataUpdateType.FarmEventRefresh };
  const startHelp = () => beginCare(event, pickNeighbor(household, "helper", name), at);
  return [
    { ...beginEvent, apply: () => log(FarmLog.NeedsCare, StartTime, EventId) },
    {
      name: `missed ${name}`,
      at: end,
      update: DomainDataUpdateType.FarmCrop,
      apply: () => log(FarmLog.Neglected, end, EventId),
    },
    ...(isHelped
      ? [{ name: `help ${name}`, at, update: DomainDataUpdateType.FarmCrop, apply: startHelp }]
      : []),
  ];
}

export function beginCare(event: CropEvent, actor: Person, at: number) {
  Object.assign(event, {
    State: CareState.UnderWay,
    OperatePlayerId: actor.id,
    OperatePlayerNick: actor.name,
    OperateTime: at,
    ...getAvatarFields(actor.summary),
  });
}

function getTheftEvents(household: Household, crop: Crop): FarmEvent[] {
  const { players, owner, farm } = household;
  const steal = crop.BeStealCropInfo;
  if (steal.StealState) {
    const at =
      steal.StealStartTime + getTheftDuration(tables.FarmStealTimeConfigData, steal.StealPlayerCount);
    const thief = getPlayerDirectory(players).find(steal.StealPlayerId);
    const finish = () => {
      Object.assign(steal, { StealState: ErrandState.None, StealCount: steal.StealCount + 1 });
      if (thief && owner.player)
        writeLog(players, farm, { type: FarmLog.WasRobbed, at, crop, actor: thief, master: owner });
    };
    const name = `stolen ${crop.CropUid} ${steal.StealCount}`;
    return [{ name, at, update: DomainDataUpdateType.FarmCrop, isEnd: true, apply: finish }];
  }
  const plannedTheft = findThief(owner.id, crop);
  if (!plannedTheft || steal.StealCount > 0) return [];
  const { at, earlierThefts } = plannedTheft;
  const begin = () => beginTheft(crop, pickNeighbor(household, "thief", crop.CropUid), earlierThefts, at);
  return [{ name: `thief ${crop.CropUid}`, at, update: DomainDataUpdateType.FarmCrop, apply: begin }];
}

/** Starts a theft. It takes longer the more thefts the thief has already made today. */
export function beginTheft(crop: Crop, actor: Person, earlierThefts: number, at: number) {
  Object.assign(crop.BeStealCropInfo, {
    StealState: ErrandState.UnderWay,
    StealPlayerId: actor.id,
    StealPlayerName: actor.name,
    StealPlayerCount: earlierThefts,
    StealStartTime: at,
    ...getAvatarFields(actor.summary),
  });
}

/** Returns the daily event in which a neighbor spins the wheel of a player's animal. */
function getWheelEvents(household: Household, crop: Crop, now: number): FarmEvent[] {
  const day = Math.floor(now / TIME_ONE_DAY_MSEC);
  const random = createSeededRandom("spin", household.owner.id, day);
  const at = Math.floor((day + random()) * TIME_ONE_DAY_MSEC);
  if (!household.owner.player || crop.PlatTime > at || crop.Exp >= getFullExperience(crop.CropId)) return [];
  const spinWheel = () => void spin(crop, pickNeighbor(household, "spin", day), at);
  return [{ name: `spin ${day}`, at, update: DomainDataUpdateType.FarmCrop, apply: spinWheel }];
}

/** Returns the events that end the owner's errands on other farms. */
function getErrandEvents({ players, owner, farm }: Household): FarmEvent[] {
  const { HelpCrop, StealCrop } = farm;
  const people = getPlayerDirectory(players);
  const logErrand = (type: FarmLog, at: number, masterId: number, cropId: number, EventId = 0) => {
    const crop = { CropUid: 0, CropId: cropId };
    const master = people.find(masterId) ?? owner;
    // For this type of entry, the log names the farm after the person in `actor`, so pass the farm's owner.
    const actor = type === FarmLog.CaredForOther ? master : owner;
    writeLog(players, farm, { type, at, crop, actor, master, EventId });
  };
  const events: FarmEvent[] = [];
  if (HelpCrop.HelpState === ErrandState.UnderWay) {
    const row = getEventRow(HelpCrop.HelpEventId);
    const at = HelpCrop.HelpStartTime + 1000 * (row?.runTime ?? 0);
    const finish = () => {
      Object.assign(HelpCrop, {
        HelpState: ErrandState.Done,
        HelpCount: HelpCrop.HelpCount + 1,
        HelpTime: at,
      });
      if (HelpCrop.MasterId !== owner.id)
        logErrand(FarmLog.CaredForOther, at, HelpCrop.MasterId, row?.cropID ?? 0, HelpCrop.HelpEventId);
    };
    events.push({
      name: `helped ${at}`,
      at,
      update: DomainDataUpdateType.FarmEventTake,
      isEnd: true,
      apply: finish,
    });
  }
  if (StealCrop.StealState === ErrandState.UnderWay) {
    const at =
      StealCrop.StealStartTime + getTheftDuration(tables.FarmStealTimeConfigData, StealCrop.StealCount);
    const finish = () => {
      Object.assign(StealCrop, {
        StealState: ErrandState.Done,
        StealCount: StealCrop.StealCount + 1,
        StealTime: at,
      });
      logErrand(FarmLog.Stole, at, StealCrop.MasterId, StealCrop.StealCropId);
    };
    events.push({
      name: `stole ${at}`,
      at,
      update: DomainDataUpdateType.FarmSteal,
      isEnd: true,
      apply: finish,
    });
  }
  return events;
}
