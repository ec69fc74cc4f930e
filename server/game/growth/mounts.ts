import type { GamePlayer } from "#scripts/entity/game_player";
import { MOUNT_LEVELS_PER_TIER } from "#scripts/game_data/rules/growth_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { countItem, pay } from "../bag";
import { type Bonus, parseBonusesOfArea } from "../bonus";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** Area of the bonuses from mounts, which multiply those of all other areas. */
const BONUS_AREA = 21;

const { BaseMountConfigData: mountLevels, SeniorMountConfigData: seniorMounts } = tables;

const getLevelRow = ({ MountMgr: { MountTier, MountLevel } }: GamePlayer) =>
  mountLevels.getCfgByStateAndLevel(MountTier, MountLevel);

/** Returns the bonuses of the player's mount level, and of all owned senior mounts, ridden or not. */
export function bonuses(record: GamePlayer): Bonus[] {
  const level = getLevelRow(record);
  const stars = record.MountMgr.MountSkins.values().map(({ ID, Level }) =>
    seniorMounts.getCfgByGroupStar(ID, Level),
  );
  return parseBonusesOfArea(BONUS_AREA, [
    ...(level?.LevelOwnAttributes ?? []),
    ...(level?.RankOwnAttributes ?? []),
    ...stars.flatMap((star) => star?.OwnAttributes ?? []),
  ]);
}

/** Gives the first mount as soon as mounts are unlocked, and keeps the skills up to date. */
export function settle({ record }: Player) {
  const { MountMgr } = record;
  if (!MountMgr.MountTier && isUnlocked(record, "Mount"))
    Object.assign(MountMgr, { MountTier: 1, MountLevel: 1 });
  for (const [type, id] of getSkillSlots(record)) setSkill(record, type, id);
}

const getSkillSlots = ({ MountMgr: { BattleSkillMountGroupIds } }: GamePlayer) =>
  BattleSkillMountGroupIds.keys().map((type) => [Number(type), Number(BattleSkillMountGroupIds.get(type))]);

/** Stores a mount's skill by the ID that fights use: 100 × mount + star. */
function setSkill({ MountMgr }: GamePlayer, type: number, mountId: number) {
  const id = 100 * mountId + (MountMgr.MountSkins.get(mountId)?.Level ?? 0);
  if (MountMgr.BattleSkillMountIds.get(type) !== id) MountMgr.BattleSkillMountIds.add(type, id);
}

function checkOpen(record: GamePlayer) {
  if (!record.MountMgr.MountTier) throw new RequestError(Code.Locked);
}

/**
 * Pays the rest of the next level's price, or as much of it as the player can, and raises the level once it
 * is paid. The price may have dropped since the last payment.
 */
function payForLevel(record: GamePlayer) {
  const { MountMgr } = record;
  const row = getLevelRow(record);
  const [cost] = parseItems(row?.LevelExp || row?.RankExp || "");
  if (!cost || row?.isMaxLevel) throw new RequestError(Code.HighestLevel);
  const missingCount = Math.max(0, cost.count - MountMgr.MountLevelExp);
  const count = Math.min(missingCount, countItem(record, cost.itemId));
  if (missingCount > 0 && count === 0) throw new RequestError(Code.TooFewItems);
  pay(record, [{ itemId: cost.itemId, count }]);
  if (count < missingCount) {
    MountMgr.MountLevelExp += count;
    return;
  }
  MountMgr.MountLevelExp = 0;
  if (MountMgr.MountLevel < MOUNT_LEVELS_PER_TIER) MountMgr.MountLevel += 1;
  else Object.assign(MountMgr, { MountTier: MountMgr.MountTier + 1, MountLevel: 1 });
}

/** Adds a star. Each star costs copies of the mount itself, even the first one. */
function addStar({ MountMgr: { MountSkins } }: GamePlayer, mountId: number) {
  const mount = MountSkins.get(mountId);
  const next = seniorMounts.getCfgByGroupStar(mountId, (mount?.Level ?? 0) + 1);
  if (!next) throw new RequestError(Code.HighestLevel);
  const [{ count }] = parseItems(next.UpgradeItem);
  if (!mount || mount.Count < count) throw new RequestError(Code.TooFewItems);
  mount.Count -= count;
  mount.Level += 1;
}

/** Whether the player has reached this tier, or unlocked this senior mount. */
function isOwned({ MountMgr }: GamePlayer, mountId: number) {
  const [tier] = mountLevels.getCfgByMountItemId(mountId) ?? [];
  return tier ? tier.Rank <= MountMgr.MountTier : (MountMgr.MountSkins.get(mountId)?.Level ?? 0) > 0;
}

export const handlers: Handlers = {
  Mount_Upgrade({ record }, { MountId }) {
    checkOpen(record);
    const mountId = requireInteger(MountId);
    if (seniorMounts.getCfgByGroup(mountId)) addStar(record, mountId);
    else if (getLevelRow(record)?.BaseMountItemId === mountId) payForLevel(record);
    else throw new RequestError(Code.IllegalParameter);
  },

  Mount_Wear({ record }, { MountId }) {
    checkOpen(record);
    const mountId = requireInteger(MountId);
    if (!isOwned(record, mountId)) throw new RequestError(Code.IllegalParameter);
    record.MountMgr.BattleMountId = mountId;
  },

  Mount_Unwear({ record }) {
    record.MountMgr.BattleMountId = 0;
  },

  /** Puts the mount into the slot for its skill's type. */
  Mount_Skill_Wear({ record }, { MountId }) {
    const mountId = requireInteger(MountId);
    const type = seniorMounts.getCfgByGroup(mountId)?.[0]?.Type;
    if (!type) throw new RequestError(Code.IllegalParameter);
    if (!isOwned(record, mountId) || !isUnlocked(record, `MountSkillType${type}`))
      throw new RequestError(Code.Locked);
    record.MountMgr.BattleSkillMountGroupIds.add(type, mountId);
  },

  Mount_Skill_Unwear({ record }, { Type }) {
    const type = requireInteger(Type);
    record.MountMgr.BattleSkillMountGroupIds.remove(type);
    record.MountMgr.BattleSkillMountIds.remove(type);
  },
};
