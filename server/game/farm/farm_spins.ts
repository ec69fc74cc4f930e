import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { Person } from "../inhabitants/player_directory";
import { pickByWeight } from "../random";
import { tables } from "../tables";
import type { Crop } from "./farm_crops";

/** Returns what a player has won today at an animal's wheel. */
export function decodeSpins(crop: Crop, playerId: number) {
  const spins = new GameEntity.PlayerWateringRecord();
  spins.MsgReadFromBuffer(crop.PlayerWateringRecords.get(playerId) ?? {});
  return spins;
}

/**
 * Spins the wheel: the animal grows, and `spinner` wins something. Returns the wheel's sector, and the number
 * of this spin in the player's list.
 */
export function spin(crop: Crop, spinner: Person, time: number) {
  const ids = tables.FarmSpclCropConfigData.getField(crop.CropId, "turntableID") ?? "";
  const sectors = ids.split(",").flatMap((id) => tables.FarmTurntableConfigData.getWheelByID(id) ?? []);
  const sector = pickByWeight(sectors, ({ weight }) => weight);
  const spins = decodeSpins(crop, spinner.id);
  const RecordId = 1 + Number(spins.Details.keys().at(-1) ?? 0);
  const record = Object.assign(new GameEntity.CropWateringRecord(), {
    RecordId,
    CropUid: crop.CropUid,
    CropId: crop.CropId,
    RewardId: sector.ID,
    PlayerUid: spinner.id,
    PlayerName: spinner.name,
    WateringTime: time,
  });
  spins.Details.add(RecordId, encodeSnapshot(record.MsgWriteAll()));
  crop.PlayerWateringRecords.add(spinner.id, encodeSnapshot(spins.MsgWriteAll()));
  crop.Exp += sector.score;
  return { RecordId, sector };
}
