import { ACTIONS_OF_OTHERS, type FarmLog } from "#scripts/game_data/rules/farm_rules";
import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import { getAvatarFields } from "../inhabitants/player_summary";
import type { Players } from "../players";
import { getLiegeId } from "../territory/territory_bonds";
import { getLandPlayerInfo } from "../territory/territory_players";
import type { Farm } from "./farm_land";

const MAX_LOGS = 60;

interface Entry {
  type: FarmLog;
  at: number;
  crop: { CropUid: number; CropId: number };
  /** The person who acted. */
  actor: Person;
  /** Owner of the farm with the crop. */
  master: Person;
  EventId?: number;
  StealNick?: string;
}

export function writeLog(players: Players, farm: Farm, entry: Entry) {
  const { type, at, crop, actor, master, EventId = 0, StealNick = "" } = entry;
  // Show the liege of the person whose avatar the entry shows.
  const liege = getPlayerDirectory(players).find(
    getLiegeId(players, ACTIONS_OF_OTHERS.includes(type) ? actor.id : farm.PlayerId),
  );
  const liegeInfo = liege && getLandPlayerInfo(liege);
  farm.LogId++;
  farm.LogMgr.getOrCreate(farm.LogId, {
    LogId: farm.LogId,
    LogType: type,
    OperateTime: at,
    EventId,
    StealNick,
    // Crops are numbered on each farm, so another farm's number would put the entry into an own crop's log.
    CropUid: master.id === farm.PlayerId ? crop.CropUid : 0,
    CropId: crop.CropId,
    OperatePlayerId: actor.id,
    OperateServerId: actor.summary.server,
    OperatePlayerNick: actor.name,
    ...getAvatarFields(actor.summary),
    FarmMasterId: master.id,
    FarmMasterNick: master.name,
    MasterPlayerId: liegeInfo?.PlayerUid ?? 0,
    MasterImageUrl: liegeInfo?.ImageUrl ?? "",
    MasterGloopImage: liegeInfo?.GloopImage ?? "",
    MasterUsingAvatar: liegeInfo?.UsingAvatar ?? 0,
  });
  for (const id of farm.LogMgr.keys().slice(0, -MAX_LOGS)) farm.LogMgr.remove(id);
}
