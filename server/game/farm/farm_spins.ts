import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { Person } from "../inhabitants/player_directory";
import { pickByWeight } from "../random";
import { tables } from "../tables";
import type { Crop } from "./farm_crops";

/** Returns what a player has won today at an animal's wheel. */
export function spinsOf(crop: Crop, playerId: number) {
  const spins = new GameEntity.PlayerWateringRecord();
  spins.MsgReadFromBuffer(crop.PlayerWateringRecords.get(playerId) ?? {});
  return spins;
}

/**
 * Spins the wheel: the animal grows, and `by` wins something. Returns the record's number and the wheel's
 * sector.
 */
export function spin(crop: Crop, by: Person, at: number) {
  const ids = tables.FarmSpclCropConfigData.getField(crop.CropId, "turntableID") ?? "";
  const sectors = ids.split(",").flatMap((id) => tables.FarmTurntableConfigData.getWheelByID(id) ?? []);
  const sector = pickByWeight(sectors, ({ weight }) => weight);
  const spins = spinsOf(crop, by.id);
  const RecordId = 1 + Number(spins.Details.keys().at(-1) ?? 0);
  const record = Object.assign(new GameEntity.CropWateringRecord(), {
    RecordId,
    CropUid: crop.CropUid,
    CropId: crop.CropId,
    RewardId: sector.ID,
    PlayerUid: by.id,
    PlayerName: by.name,
    WateringTime: at,
  });
  spins.Details.add(RecordId, encodeSnapshot(record.MsgWriteAll()));
  crop.PlayerWateringRecords.add(by.id, encodeSnapshot(spins.MsgWriteAll()));
  crop.Exp += sector.score;
  return { RecordId, sector };
}
