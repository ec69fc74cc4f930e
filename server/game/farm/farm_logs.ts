import { DEEDS_OF_OTHERS, type FarmLog } from "#scripts/game_data/rules/farm_rules";
import { headOf } from "../inhabitants/faces";
import { type Person, peopleOf } from "../inhabitants/people";
import { liegeOf } from "../land/territory_bonds";
import { landFaceOf } from "../land/territory_faces";
import type { Players } from "../players";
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

export function writeLog(players: Players, farm: Farm, entry: Entry) {
  const { type, at, crop, by, master, EventId = 0, StealNick = "" } = entry;
  const liege = peopleOf(players).find(
    liegeOf(players, DEEDS_OF_OTHERS.includes(type) ? by.id : farm.PlayerId),
  );
  const face = liege && landFaceOf(liege);
  farm.LogId++;
  farm.LogMgr.open(farm.LogId, {
    ...{ LogId: farm.LogId, LogType: type, OperateTime: at, EventId, StealNick },
    ...{ CropUid: crop.CropUid, CropId: crop.CropId },
    OperatePlayerId: by.id,
    OperateServerId: by.face.server,
    OperatePlayerNick: by.name,
    ...headOf(by.face),
    FarmMasterId: master.id,
    FarmMasterNick: master.name,
    MasterPlayerId: face?.PlayerUid ?? 0,
    MasterImageUrl: face?.ImageUrl ?? "",
    MasterGloopImage: face?.GloopImage ?? "",
    MasterUsingAvatar: face?.UsingAvatar ?? 0,
  });
  for (const id of farm.LogMgr.keys().slice(0, -MOST_LOGS)) farm.LogMgr.remove(id);
}
