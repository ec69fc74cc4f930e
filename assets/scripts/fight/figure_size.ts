import type { Figure } from "#engine/figures/figure";
import { AppConst } from "#scripts/protocol/app_const";
import { currentFight } from "./current_fight";
import { DUELS } from "./fight_kinds";
import type { FightRoleModel } from "./fight_role_model";

const { MainFieldType, DungeonTypeLamp, MonsterType } = AppConst;
const { DungeonTypeBossRush, DungeonTypeRemains, GuildBossType, MountType, WorldBossType } = AppConst;

/** Maximum height in the main line, including a mount, so that figures don't reach the objects in the sky. */
const MAX_HEIGHT = 207;
/** Maximum height of monsters in the main line that aren't bosses, so that none is as tall as a boss. */
const MAX_MONSTER_HEIGHT = 175;
/** Maximum height in other fights, below the health bar of the boss. */
const MAX_HEIGHTS_BELOW_BAR: Readonly<Record<number, number>> = {
  [DungeonTypeLamp]: 262,
  [DungeonTypeBossRush]: 195,
  [DungeonTypeRemains]: 195,
  [MountType]: 286,
  [GuildBossType]: 220,
  [WorldBossType]: 340,
};

/** Maximum height of the player's side against the world boss, below the total damage. */
const MAX_BOSS_FIGHT_HEIGHT = 250;
/** Maximum height in a duel, below the names and health bars. */
const MAX_DUEL_HEIGHT = 345;

/** Returns the maximum height of a figure. */
export function getMaxHeight(role: FightRoleModel) {
  if (role.isAssistor) return Number.POSITIVE_INFINITY;
  if (DUELS.includes(currentFight.type)) return MAX_DUEL_HEIGHT;
  if (currentFight.type === WorldBossType && !role.isEnmy()) return MAX_BOSS_FIGHT_HEIGHT;
  if (currentFight.type !== MainFieldType)
    return MAX_HEIGHTS_BELOW_BAR[currentFight.type ?? 0] ?? Number.POSITIVE_INFINITY;
  return role.isMonster() && role.getMonsterType() !== MonsterType.Boss ? MAX_MONSTER_HEIGHT : MAX_HEIGHT;
}

const sizes = new WeakMap<Figure, { width: number; height: number }>();

/** Returns the width of a figure, and its height above its position. */
export function getFigureSize(figure: Figure) {
  const existing = sizes.get(figure);
  if (existing) return existing;
  const boxes = figure.parts.flatMap(({ box, hidden, animation }) =>
    box && !hidden && !animation ? [box] : [],
  );
  const size = {
    width: Math.max(...boxes.map(({ x, width }) => x + width)) - Math.min(...boxes.map(({ x }) => x)),
    height: Math.max(...boxes.map(({ y, height }) => y + height)),
  };
  sizes.set(figure, size);
  return size;
}
