import { getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GuideCondition } from "#scripts/commons/guide/guide_def";
import {
  hasWindow,
  isOnMainOrTab,
  isOnMainView,
  isOnView,
  isTopWindow,
} from "#scripts/commons/guide/guide_focus";
import { fightPlayers } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GuideFlagType } from "#scripts/game_data/guide_flags";
import { getVisibleRows } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

const { MainFieldType } = AppConst;
const WEAPON_TYPE = 1;
const ARMOR_TYPE = 2;
const COMMON_SEED_TYPE = 1;

type Compare = (measured: number, value: number) => boolean;

const operators: Readonly<Record<string, Compare | undefined>> = {
  "==": (measured, value) => measured === value,
  "===": (measured, value) => measured === value,
  "!=": (measured, value) => measured !== value,
  "!==": (measured, value) => measured !== value,
  ">": (measured, value) => measured > value,
  ">=": (measured, value) => measured >= value,
  "<": (measured, value) => measured < value,
  "<=": (measured, value) => measured <= value,
};

function compare(measured: number | undefined, { operator = "", value }: GuideCondition) {
  if (measured === undefined || value === undefined) return false;
  return operators[operator]?.(measured, Number(value)) ?? false;
}

/** Whether a setting has the value in the condition. A missing setting never does. */
function isSetTo({ key = "", value }: GuideCondition) {
  const setting = (SystemInfo as unknown as Record<string, unknown>)[key];
  if (setting === undefined || setting === null || value === undefined) return false;
  return setting === value || Number(setting) === Number(value);
}

function isPastMainTask({ id, state }: GuideCondition) {
  const current = GameDataTask.getCurMainTaskId();
  if (!id || !state || !current) return false;
  return current > id || (current === id && GameDataTask.getMainTaskState(id) >= state);
}

/** Whether a block of the mine is dug out. Everything above the visible part counts as dug out. */
function isDugOut(x: number, depth: number) {
  if (depth < getVisibleRows(GameDataPlayer.getGamePlayer().MineManager?.Deep ?? 0).first) return true;
  const cell = getFeature("mine_utils").getMineItemByPosition(x, depth);
  return cell !== undefined && getFeature("mine_utils").isBlankType(cell);
}

const hasGear = (gear?: ArrayLike<unknown>) => Boolean(gear?.length);
const getRelicSlots = () => Array.from({ length: getFeature("gamedata_remains").typeCount }, (_, i) => i + 1);

const builtInConditions: Readonly<Record<string, ((condition: GuideCondition) => boolean) | undefined>> = {
  first_enter_game: () => true,
  focus_hall_main_view: isOnMainView,
  focus_view: ({ name }) => isOnView(name),
  focus_window: ({ name }) => hasWindow(name),
  focus_window2: ({ name }) => isTopWindow(name),
  focus_hall_main_or_sub_view: isOnMainOrTab,
  /** Whether this build contains a page. Prevents steps that lead to a missing one. */
  has_screen: ({ name = "" }) => GF.hasScreen(name),

  main_task: ({ id, state }) => Boolean(id && state) && GameDataTask.getMainTaskState(id as number) === state,
  main_min_task: isPastMainTask,
  field_state: ({ id }) => Boolean(id) && (id as number) < (GameDataPlayer.getGamePlayer().MaxProgress ?? 0),
  unlock: ({ targetType = "" }) => SystemLock.isUnlock(targetType),
  closed_draw_reward: () => GameDataGuide.hasClosedDrawReward(),
  create_time: (condition) => compare(GameDataPlayer.getGamePlayer().timeManger?.CreateTime ?? 0, condition),
  check_system_info: isSetTo,
  item: ({ id, num }) => Boolean(id && num) && GameDataPlayer.getItemCount(id as number) >= (num as number),

  unequip_weapon: () => getFeature("gamedata_equip").getEquipWeapon() === 0,
  has_equip_weapon: () => Boolean(getFeature("gamedata_equip").getEquipWeapon()),
  unequip_armor: () => getFeature("gamedata_equip").getEquipArmor() === 0,
  has_equip_armor: () => Boolean(getFeature("gamedata_equip").getEquipArmor()),
  has_weapon: () => hasGear(getFeature("gamedata_equip").getAllBagWeapon()),
  has_armor: () => hasGear(getFeature("gamedata_equip").getAllBagArmor()),
  has_canupgrade_weapon: () => Boolean(getFeature("gamedata_equip").isBagUpgradeGoods(WEAPON_TYPE)),
  has_canupgrade_armor: () => Boolean(getFeature("gamedata_equip").isBagUpgradeGoods(ARMOR_TYPE)),
  no_canupgrade_weapon: () => !getFeature("gamedata_equip").isBagUpgradeGoods(WEAPON_TYPE),
  no_canupgrade_armor: () => !getFeature("gamedata_equip").isBagUpgradeGoods(ARMOR_TYPE),

  has_skill: () => Boolean(getFeature("gamedata_skill").getBagAllSkills().size),
  has_equip_skill: () => getFeature("gamedata_skill").hasWornSkill() === true,
  no_worn_skill: () => getFeature("gamedata_skill").hasWornSkill() === false,
  equiped_skill_pos: ({ pos }) =>
    pos !== undefined && Boolean(getFeature("gamedata_skill").getWearSkills().get(pos)),
  has_canupgrade_skill: () => Boolean(getFeature("gamedata_skill").isBagUpgradeGoods()),
  no_canupgrade_skill: () => !getFeature("gamedata_skill").isBagUpgradeGoods(),
  has_skill_onekey: () => Boolean(getFeature("gamedata_skill").canOneKeyWear()),

  has_partner: () => Boolean(getFeature("gamedata_partner").getBagAllPartners().size),
  no_equiped_partner: () => getFeature("gamedata_partner").hasWornPartner() === false,
  has_equip_partner: () => getFeature("gamedata_partner").hasWornPartner() === true,
  has_partner_onekey: () => Boolean(getFeature("gamedata_partner").canOneKeyWear()),

  blessed: () => !getFeature("GameDataBlessing").isBlessingAvailable(),

  opened_mine: () => GameDataGuide.getGuideFlag(GuideFlagType.Mine),
  opened_research: () => GameDataGuide.getGuideFlag(GuideFlagType.Research),
  has_guide_flag: ({ name }) => Boolean(name) && GameDataGuide.getGuideFlag(name as string),
  after_mine_dig: () => GameDataGuide.mineDigged,
  mine_depth: (condition) => compare(GameDataPlayer.getGamePlayer().MineManager?.Deep ?? 0, condition),
  mine_block_blank: ({ x, depth }) => Boolean(x && depth && isDugOut(x, depth)),
  research_tech_state: (condition) =>
    Boolean(condition.id) &&
    compare(getFeature("gamedata_research").getTechCircleState(condition.id as number), condition),
  has_researched: () => Boolean(getFeature("gamedata_research").hasResearched()),

  remain_count: (condition) => compare(getFeature("gamedata_remains").hasRemainsCount(), condition),
  has_equip_remain: () =>
    getRelicSlots().some((slot) => getFeature("gamedata_remains").getBattleByIndex(slot)),
  dungeon_level: (condition) =>
    Boolean(condition.id) &&
    compare(ConfigLoad.DungeonListData.getDungeonLvById(condition.id as number) ?? 0, condition),
  main_field_fight: () => fightPlayers.live?.getCurrentType?.() === MainFieldType,
  lineup_slot_count: (condition) => compare(getFeature("gamedata_lineup").getSlotCount(), condition),
  has_equip_lineup: ({ index }) =>
    Boolean(index && getFeature("gamedata_lineup").getLineByType(MainFieldType)[index - 1]),
  pvp_open: () => Boolean(getFeature("pvp_data").isCanOpenWindow()),
  territory_open: () => Boolean(getFeature("TerritoryManager").bOpenFunc()),
  plant_seed_count: (condition) =>
    compare(getFeature("GameDataFarm").getSeedList(COMMON_SEED_TYPE).length, condition),
  is_planting: () => Boolean(getFeature("TerritoryManager").isPlanting()),
};

/** Conditions that a step can depend on, by name. Each one receives its values from the step's row. */
export const conditions = new Map(Object.entries(builtInConditions));
