import { GameEntity } from "#scripts/entity/game_entity";
import type { Farm } from "./farm_land";
import type { Person } from "./inhabitants/people";

/** `LogType`, as the farm's diary tells it to the owner of the farm that holds the log. */
export enum FarmLog {
  Planted = 1,
  Harvested = 2,
  /** He cared for somebody else's crop. */
  CaredAbroad = 3,
  CaredByOther = 4,
  Stole = 5,
  WasRobbed = 6,
  Neglected = 7,
  /** Somebody drove him away from a crop that he was about to steal. */
  DrivenAway = 8,
  Ripe = 9,
  NeedsCare = 10,
  ThiefDrivenByOther = 11,
  DroveThief = 12,
}

const MOST_LOGS = 60;

interface Entry {
  type: FarmLog;
  at: number;
  crop: { CropUid: number; CropId: number };
  /** Who did it. */
  by: Person;
  /** Whose farm it was. */
  master: Person;
  EventId?: number;
  StealNick?: string;
}

export function writeLog(farm: Farm, { type, at, crop, by, master, EventId = 0, StealNick = "" }: Entry) {
  farm.LogId++;
  const log = Object.assign(new GameEntity.CropLog(), {
    ...{ LogId: farm.LogId, LogType: type, OperateTime: at, EventId, StealNick },
    ...{ CropUid: crop.CropUid, CropId: crop.CropId },
    OperatePlayerId: by.id,
    OperateServerId: by.record.ServerId,
    OperatePlayerNick: by.name,
    ImageUrl: by.record.StringPropMgr.image_url,
    GloopImage: by.record.StringPropMgr.gloop_image,
    UsingAvatar: by.record.DecorateManager.UsingAvatar,
    FarmMasterId: master.id,
    FarmMasterNick: master.name,
  });
  farm.LogMgr.add(farm.LogId, log);
  for (const id of farm.LogMgr.keys().slice(0, -MOST_LOGS)) farm.LogMgr.remove(id);
}
