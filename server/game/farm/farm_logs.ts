import { GameEntity } from "#scripts/entity/game_entity";
import type { FarmLog } from "#scripts/game_data/rules/farm_rules";
import type { Person } from "../inhabitants/people";
import type { Farm } from "./farm_land";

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
