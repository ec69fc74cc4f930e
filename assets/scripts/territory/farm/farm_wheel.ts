import { Log } from "#scripts/client_core/reports/log";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { Image } from "#scripts/entity/container";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameMap } from "#scripts/entity/game_map";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { FarmLookups } from "./farm_lookups";

/** Before the wheel comes to rest it turns so far, in degrees. */
const WHOLE_TURNS = 5 * 360;
const NO_RESULT = "返回值不存在";

export interface Sector {
  /** Its place on the wheel. */
  idx: number;
  wheelId: number;
  startAngle: number;
  endAngle: number;
  /** 0 for the usual ones, up to 3 for the best. */
  color: number;
  point: number;
}

/** What has to be reached for a reward on the way. */
export interface StageReward {
  itemId: string;
  cnt: string;
  /** Of the whole way, from 0 to 1. */
  progress: number;
  cfg: TableRow<"FarmGrowConfigData">;
}

export type Spin = InstanceType<typeof GameEntity.CropWateringRecord>;
type Spins = GameMap<Image | Uint8Array>;

const sectorRow = (id: number) => ConfigLoad.FarmTurntableConfigData.getWheelByID(id);

/** The turntable of the special crops: its sectors, where it stops, and who has turned it. */
export class FarmWheel extends FarmLookups {
  protected wheel: Sector[] = [];
  protected wheelobj: Sector | undefined = undefined;
  /** Where the wheel rests since its last turn. */
  private lastAngle = 0;

  /** The sector that the last turn has hit. */
  get WheelObj() {
    return this.wheelobj;
  }

  /** A wheel that has just been drawn stands at its beginning. */
  set resetLastAngle(angle: number | undefined) {
    this.lastAngle = angle ?? 0;
  }

  creatWheel(cropId: number): Sector[] {
    const ids = ConfigLoad.FarmSpclCropConfigData.getField(cropId, "turntableID")?.split(",") ?? [];
    const span = 360 / ids.length;
    this.wheel = ids.map(Number).map((wheelId, idx) => {
      const { scoreLevel: color = 0, score: point = 0 } = sectorRow(wheelId) ?? {};
      return { idx, wheelId, startAngle: idx * span, endAngle: (idx + 1) * span, color, point };
    });
    return this.wheel;
  }

  /** How far the wheel turns to stop at a sector, in degrees. */
  getEndAngle(rewardId: number | undefined, cropId: number) {
    const wheel = this.wheel.length > 0 ? this.wheel : this.creatWheel(cropId);
    const hit = wheel.find(({ wheelId }) => wheelId === rewardId);
    if (!hit) {
      Log.e("[GameDataFarm]", NO_RESULT, rewardId ? wheel : "");
      return undefined;
    }
    this.wheelobj = hit;
    const rest = 360 - hit.startAngle;
    const angle = WHOLE_TURNS + 360 - this.lastAngle + rest;
    this.lastAngle = rest;
    return angle;
  }

  /** Of the second level and all above it; the last one is the harvest. */
  getWheelRewards(cropId: number): StageReward[] {
    const levels = ConfigLoad.FarmGrowConfigData.getCfgByFruitID(cropId) ?? [];
    const whole = levels.at(-1)?.experience ?? 1;
    return levels.slice(1).map((cfg) => {
      const [{ itemId, count } = { itemId: 0, count: 0 }] = parseItems(cfg.rewards);
      return { itemId: `${itemId}`, cnt: `${count}`, progress: cfg.experience / whole, cfg };
    });
  }

  getHighScoreLevel() {
    const rows = Object.values(ConfigLoad.FarmTurntableConfigData.getAll());
    return rows.filter(({ scoreLevel }) => scoreLevel).map(({ ID }) => ID);
  }

  /** The best hits, each once a player, and how often a player has turned the wheel today. */
  getWaterRecords(records: Spins, playerId: number) {
    const spins = records.keys().flatMap((id) => spinsOf(records, id));
    const best = this.getHighScoreLevel();
    const waterRecords: Spin[] = [];
    for (const spin of spins.filter(({ RewardId }) => best.includes(RewardId))) {
      const isSame = (other: Spin) => other.RewardId === spin.RewardId && other.PlayerUid === spin.PlayerUid;
      if (!waterRecords.some(isSame)) waterRecords.push(spin);
    }
    const waterCntPreDay = spins.filter(
      ({ PlayerUid, WateringTime }) => PlayerUid === playerId && TimeUtils.isSinceReset(WateringTime),
    ).length;
    return { waterRecords, waterCntPreDay };
  }

  /** What a player has done for the crop. */
  sponsorRecord(records: Spins, playerId: number) {
    const scores = spinsOf(records, playerId).map(({ RewardId }) => sectorRow(RewardId)?.score ?? 0);
    return scores.reduce((sum, score) => sum + score, 0);
  }
}

/** They travel packed in two layers. */
function spinsOf(records: Spins, playerId: number | string): Spin[] {
  const own = new GameEntity.PlayerWateringRecord();
  own.MsgReadFromBuffer(records.get(playerId));
  return own.Details.values().map((packed) => {
    const spin = new GameEntity.CropWateringRecord();
    spin.MsgReadFromBuffer(packed);
    return spin;
  });
}
