import type { Point } from "#engine/geometry";
import { Log } from "#scripts/client_core/reports/log";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { Util } from "#scripts/global/definitions/util";

const TAG = "[GameDataMount]";
const FIGURE_FOLDER = "animation/mount/spine/";

/** `itemDetailType` of a mount. */
export enum MountItemType {
  /** Represents a tier. All players go through the tiers in order. */
  Junior = 1,
  /** Gains stars by using up copies of itself. */
  Senior = 2,
}

export const MountConst = {
  /** Path of the images for skill types, without the number of the type. */
  typePath: "images/hall/mount/type_",
  /** Skill types, in slot order. */
  skillType: [1, 2, 3],
} as const;

/** The figure of a mount. It is drawn in two halves, with the rider between them. */
export interface MountFigure {
  front: string;
  back: string;
  /** Height by which the rider is lifted. */
  offsetY: number;
  /** Additional offset of the mount and its rider outside of fights; null for none. */
  uiOffsetXY: Point | null;
  shadowOffsetX: number;
  shadowOffsetY: number;
  shadowWidth: number;
  scale: number;
}

type MountRow = TableRow<"BaseMountConfigData"> | TableRow<"SeniorMountConfigData">;

/** Data about mounts from the tables. */
export class MountFacts {
  getMountType(itemId: number): MountItemType | undefined {
    return GameDataGoods.getItemConfig(itemId)?.itemDetailType;
  }

  getMountQuanlity(itemId: number) {
    return GameDataGoods.getItemConfig(itemId)?.quality;
  }

  getMountName(itemId: number) {
    return GameDataGoods.getItemConfig(itemId)?.name;
  }

  /** Table rows for the levels of a junior mount's tier, or for the stars of a senior mount. */
  getMountConfig(itemId: number): readonly MountRow[] | null | undefined {
    const type = this.getMountType(itemId);
    if (type === MountItemType.Junior) return ConfigLoad.BaseMountConfigData.getCfgByMountItemId(itemId);
    if (type === MountItemType.Senior) return ConfigLoad.SeniorMountConfigData.getCfgByGroup(itemId);
    return null;
  }

  /** Skill type of a senior mount. Other mounts have none. */
  getMountEquipType(itemId: number): number | null {
    return ConfigLoad.SeniorMountConfigData.getCfgByGroup(itemId)?.[0]?.Type ?? null;
  }

  getSpineInfo(mountId?: number): MountFigure | null {
    if (!mountId) return null;
    const row = this.getMountConfig(mountId)?.[0];
    if (!row) {
      Log.e(TAG, "no such mount:", mountId);
      return null;
    }
    if (!row.SkinId) return null;
    return {
      front: `${FIGURE_FOLDER}${row.SkinId}_qian`,
      back: `${FIGURE_FOLDER}${row.SkinId}_hou`,
      offsetY: row.OffsetY || 0,
      uiOffsetXY: parsePoint(row.UIOffsetXY),
      shadowOffsetX: row.ShadowOffsetX,
      shadowOffsetY: row.ShadowOffsetY,
      shadowWidth: row.ShadowWidth,
      scale: row.Scale,
    };
  }

  // Junior mounts

  /** ID of the item that represents a tier. 0, for players without a mount, counts as the first tier. */
  getNormalMountId(tier: number, level = 1) {
    return (
      ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(Math.max(tier || 1, 1), level)?.BaseMountItemId ??
      0
    );
  }

  /**
   * Values and names of a level's bonuses; "" if there is no such level. The level after a tier's last one is
   * the first level of the next tier.
   */
  getLevelAttribute(tier: number, level: number): [values: string[], names: string[]] | "" {
    const [rank, index] = level > MOUNT_LEVELS_PER_TIER ? [tier + 1, 1] : [tier, level];
    const bonuses = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(rank, index)?.LevelOwnAttributes;
    if (!bonuses) return "";
    const parsedBonuses = bonuses.map(parseBonus);
    return [parsedBonuses.map(({ value }) => value), parsedBonuses.map(({ name }) => name)];
  }

  /** Bonus of a tier, such as "Crit. Hit Dmg Bonus+10%"; "" if there is no such tier. */
  getStageAttribute(tier: number) {
    const bonus = ConfigLoad.BaseMountConfigData.getCfgByStateAndLevel(tier, 1)?.RankOwnAttributes[0];
    if (!bonus) return "";
    const { name, value } = parseBonus(bonus);
    return `${I18N.getCfgString(name)}+${value}`;
  }

  // The trial

  /** Rewards for winning a level of the mount trial. The first win pays more. */
  getRewardByLevel(level: number, isFirst = true) {
    const row = ConfigLoad.DungeonMountConfigData.getOne(level);
    const rewards = isFirst ? row?.MountFirstReward : row?.MountPassReward;
    return parseItems(rewards ?? "").map(({ itemId, count }) => ({
      index: ConfigLoad.ItemConfigData.getItemQuality(itemId),
      item: itemId,
      count,
    }));
  }
}

/** Reads a bonus such as "AttackProp:0.1". */
export function parseBonus(bonus: string) {
  const [prop, value] = bonus.split(":");
  return {
    name: GameDataConst.FightBaseProp[prop]?.name ?? "",
    value: `${Util.formatNumber(100 * Number(value))}%`,
  };
}

function parsePoint(text: string): Point | null {
  if (!text) return null;
  const [x, y] = text.split(",").map((number) => Number.parseFloat(number) || 0);
  return { x, y: y ?? 0 };
}
