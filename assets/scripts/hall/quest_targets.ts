import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { openDungeonEntrance } from "#scripts/commons/dungeons/open_dungeon_entrance";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";

const { DungeonMountId, DungeonTypeLampId, DungeonTypeRemainsId, MainFieldType, WorldBossId } = AppConst;
const { BattleArena, BLESSING_ICON, PROFICIENCY, RESEARCH, ROLE_CHANGE } = SystemTargetType;

/** Destinations of quests that aren't registered elsewhere, by their names in the quest table. */
const screenOpeners: Record<string, () => void> = {
  arena: ifUnlocked(BattleArena, () => getFeature("pvp_data").showWindow()),
  blessings: ifUnlocked(BLESSING_ICON, () => openWindow("blessing_window")),
  heroes: () => getFeature("DrawRoleMainWindow").tryOpenWindow(),
  idle: () => getFeature("gamedata_idle_reward").getHookReward(),
  journey: () => getFeature("tiangong_data").showWindow(),
  lab: ifUnlocked(RESEARCH, () => openWindow("mine_main_window", { isForLab: true })),
  lamp: () => openDungeon(DungeonTypeLampId),
  levels: ifUnlocked(ROLE_CHANGE, () =>
    openWindow("personal_role_window", { gloopId: findGloopToUpgrade() }),
  ),
  mounttrial: () => openDungeon(DungeonMountId),
  talents: ifUnlocked(PROFICIENCY, () => openWindow("personal_mastery_window")),
  village: () => openDungeon(DungeonTypeRemainsId),
  worldboss: () => openDungeon(WorldBossId),
};

/** Returns a function that calls `go`, or shows how to unlock the feature if it is still locked. */
function ifUnlocked(key: string, go: () => void) {
  return () => (SystemLock.isUnlock(key) ? go() : GF.showTip(SystemLock.getDesc(key)));
}

/**
 * Opens the entrance window of a dungeon over the dungeon page, to which the player returns. A page that
 * isn't loaded yet opens the window itself. While the world boss is closed, only opens the page.
 */
function openDungeon(id: number) {
  if (id === WorldBossId && !getFeature("gamedata_worldboss").isOpen()) return Jump.to(JumpTarget.Dungeon);
  const exists = GameViewFactory.findView("dungeon_view")[0]?.getMainComp() !== undefined;
  const options = { checkIndex: true, jumpData: exists ? undefined : id };
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.DUNGEON, options);
  if (exists) openDungeonEntrance(id);
}

/**
 * Returns the ID of the next gloop to upgrade: one below the maximum level for its stars, or else one that
 * needs more stars first. In both cases, the line-up comes first. Undefined if all gloops have reached their
 * highest level.
 */
function findGloopToUpgrade() {
  const gloops = new Set([...GameDataLineup.getLineByType(MainFieldType), ...GameDataRole.getOwnRoles()]);
  const getLevel = (id: number) => GameDataRole.getRoleOwnDataById(id)?.Level ?? Number.POSITIVE_INFINITY;
  const find = (getMaxLevel: (id: number) => number) =>
    [...gloops].find((id) => getLevel(id) < getMaxLevel(id));
  return find((id) => GameDataRole.getCurrentStarMaxLevel(id)) ?? find((id) => GameDataRole.getMaxLevel(id));
}

for (const [target, go] of Object.entries(screenOpeners))
  JumpModule.registerTarget(target, { onHandleJump: go });
