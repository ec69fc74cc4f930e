import { Log } from "#scripts/client_core/reports/log";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameMap } from "#scripts/entity/game_map";
import type { Snapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { FarmLookups } from "./farm_lookups";

/** Additional rotation before the wheel stops at the result, in degrees. */
const EXTRA_DEGREES = 5 * 360;
const NO_RESULT_ERROR = "返回值不存在";

export interface Sector {
  /** Index on the wheel. */
  idx: number;
  /** ID of the sector's row in `FarmTurntableConfigData`. */
  wheelId: number;
  startAngle: number;
  endAngle: number;
  /** Quality, from 0 for plain sectors to 3 for the best. */
  color: number;
  /** Points by which the animal grows if the wheel stops here. */
  point: number;
}

/** Reward for a growth stage of an animal, or for its harvest. */
export interface StageReward {
  itemId: string;
  cnt: string;
  /** Growth at which the animal yields the reward, from 0 to 1 (fully grown). */
  progress: number;
  cfg: TableRow<"FarmGrowConfigData">;
}

export type Spin = InstanceType<typeof GameEntity.CropWateringRecord>;
type PackedSpins = GameMap<Snapshot | Uint8Array>;

const getSectorRow = (id: number) => ConfigLoad.FarmTurntableConfigData.getWheelByID(id);

/**
 * Every animal on a farm has a wheel of fortune, and grows with each spin. This part has the wheel's sectors,
 * its result, and the players who have spun it.
 */
export class FarmWheel extends FarmLookups {
  protected wheel: Sector[] = [];
  protected wheelobj: Sector | undefined = undefined;
  /** Angle of the wheel after its last spin. */
  private lastAngle = 0;

  /** The sector at which the last spin stops. Already known while the wheel is turning. */
  get WheelObj() {
    return this.wheelobj;
  }

  /** `angle` is undefined for a wheel that has just been drawn, and therefore stands at 0. */
  set resetLastAngle(angle: number | undefined) {
    this.lastAngle = angle ?? 0;
  }

  creatWheel(cropId: number): Sector[] {
    const ids = ConfigLoad.FarmSpclCropConfigData.getField(cropId, "turntableID")?.split(",") ?? [];
    const sectorAngle = 360 / ids.length;
    this.wheel = ids.map(Number).map((wheelId, idx) => {
      const { scoreLevel: color = 0, score: point = 0 } = getSectorRow(wheelId) ?? {};
      return { idx, wheelId, startAngle: idx * sectorAngle, endAngle: (idx + 1) * sectorAngle, color, point };
    });
    return this.wheel;
  }

  /** Degrees that the wheel turns to stop at a sector; undefined if the wheel doesn't have it. */
  getEndAngle(rewardId: number | undefined, cropId: number) {
    const wheel = this.wheel.length > 0 ? this.wheel : this.creatWheel(cropId);
    const sector = wheel.find(({ wheelId }) => wheelId === rewardId);
    if (!sector) {
      Log.e("[GameDataFarm]", NO_RESULT_ERROR, rewardId ? wheel : "");
      return undefined;
    }
    this.wheelobj = sector;
    const untilFullTurn = 360 - sector.startAngle;
    // Undo the last spin's angle first, so that the wheel stops at the sector itself.
    const angle = EXTRA_DEGREES + 360 - this.lastAngle + untilFullTurn;
    this.lastAngle = untilFullTurn;
    return angle;
  }

  /** Returns the rewards for the levels of an animal, from the second one. The last reward is the harvest. */
  getWheelRewards(cropId: number): StageReward[] {
    const levels = ConfigLoad.FarmGrowConfigData.getCfgByFruitID(cropId) ?? [];
    const fullExperience = levels.at(-1)?.experience ?? 1;
    return levels.slice(1).map((cfg) => {
      const [{ itemId, count } = { itemId: 0, count: 0 }] = parseItems(cfg.rewards);
      return { itemId: `${itemId}`, cnt: `${count}`, progress: cfg.experience / fullExperience, cfg };
    });
  }

  getHighScoreLevel() {
    const rows = Object.values(ConfigLoad.FarmTurntableConfigData.getAll());
    return rows.filter(({ scoreLevel }) => scoreLevel).map(({ ID }) => ID);
  }

  /**
   * Returns the lucky spins, each result only once per player, and the number of times that `playerId` has
   * spun the wheel today.
   */
  getWaterRecords(records: PackedSpins, playerId: number) {
    const spins = records.keys().flatMap((id) => decodeSpins(records, id));
    const bestSectorIds = this.getHighScoreLevel();
    const waterRecords: Spin[] = [];
    for (const spin of spins.filter(({ RewardId }) => bestSectorIds.includes(RewardId))) {
      const isSame = (other: Spin) => other.RewardId === spin.RewardId && other.PlayerUid === spin.PlayerUid;
      if (!waterRecords.some(isSame)) waterRecords.push(spin);
    }
    const waterCntPreDay = spins.filter(
      ({ PlayerUid, WateringTime }) => PlayerUid === playerId && TimeUtils.isSinceReset(WateringTime),
    ).length;
    return { waterRecords, waterCntPreDay };
  }

  /** Returns the sum of the points by which a player's spins have made the animal grow. */
  sponsorRecord(records: PackedSpins, playerId: number) {
    const scores = decodeSpins(records, playerId).map(({ RewardId }) => getSectorRow(RewardId)?.score ?? 0);
    return scores.reduce((sum, score) => sum + score, 0);
  }
}

/** Unpacks a player's spins, which are packed in two layers. */
function decodeSpins(records: PackedSpins, playerId: number | string): Spin[] {
  const record = new GameEntity.PlayerWateringRecord();
  record.MsgReadFromBuffer(records.get(playerId));
  return record.Details.values().map((packed) => {
    const spin = new GameEntity.CropWateringRecord();
    spin.MsgReadFromBuffer(packed);
    return spin;
  });
}
