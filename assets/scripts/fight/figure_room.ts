import type { Figure } from "#engine/figures/figure";
import { AppConst } from "#scripts/protocol/app_const";
import { currentFight } from "./current_fight";
import { DUELS } from "./fight_kinds";
import type { FightRoleModel } from "./fight_role_model";

const { MainFieldType, DungeonTypeLamp, MonsterType } = AppConst;
const { DungeonTypeBossRush, DungeonTypeRemains, GuildBossType, MountType, WorldBossType } = AppConst;

/** In the main line everybody ends below what stands in the sky, also on a mount. Nobody else is as tall as a boss. */
const HEADROOM = 207;
const BESIDE_BOSS = 175;
/** Elsewhere bosses look out from below the bar, the long one of the lamp or that of their fight. */
const BELOW_BAR: Readonly<Record<number, number>> = {
  [DungeonTypeLamp]: 262,
  [DungeonTypeBossRush]: 195,
  [DungeonTypeRemains]: 195,
  [MountType]: 286,
  [GuildBossType]: 220,
  [WorldBossType]: 340,
};

/** The world boss looks past the sum of his damage; who fights him stands below it. */
const BELOW_DAMAGE = 250;
/** In a duel nobody flies up behind the names and their health. */
const BELOW_NAMES = 345;

/** How high a figure may stand. */
export function roomOf(role: FightRoleModel) {
  if (role.isAssistor) return Number.POSITIVE_INFINITY;
  if (DUELS.includes(currentFight.type)) return BELOW_NAMES;
  if (currentFight.type === WorldBossType && !role.isEnmy()) return BELOW_DAMAGE;
  if (currentFight.type !== MainFieldType)
    return BELOW_BAR[currentFight.type ?? 0] ?? Number.POSITIVE_INFINITY;
  return role.isMonster() && role.getMonsterType() !== MonsterType.Boss ? BESIDE_BOSS : HEADROOM;
}

const sizes = new WeakMap<Figure, { width: number; height: number }>();

/** How far a figure stands out from its place. */
export function sizeOf(figure: Figure) {
  const known = sizes.get(figure);
  if (known) return known;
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
