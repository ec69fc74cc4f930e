import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { openDoor } from "#scripts/commons/dungeons/dungeon_doors";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { Jump, JumpTarget } from "#scripts/global/facts/jump";
import { JumpModule } from "#scripts/global/facts/jump_module";
import { SystemTargetType } from "#scripts/global/facts/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";

const { DungeonMountId, DungeonTypeLampId, DungeonTypeRemainsId, MainFieldType, WorldBossId } = AppConst;
const { BattleArena, BLESSING_ICON, PROFICIENCY, RESEARCH, ROLE_CHANGE } = SystemTargetType;

/** Where quests lead that has no target of its own, by the names that their table gives. */
const ways: Record<string, () => void> = {
  arena: whenOpen(BattleArena, () => neighbour("pvp_data").showWindow()),
  blessings: whenOpen(BLESSING_ICON, () => openWindow("blessing_window")),
  heroes: () => neighbour("DrawRoleMainWindow").tryOpenWindow(),
  idle: () => neighbour("gamedata_idle_reward").getHookReward(),
  journey: () => neighbour("tiangong_data").showWindow(),
  lab: whenOpen(RESEARCH, () => openWindow("mine_main_window", { isForLab: true })),
  lamp: () => goToDungeon(DungeonTypeLampId),
  levels: whenOpen(ROLE_CHANGE, () => openWindow("personal_role_window", { gloopId: nextToGrow() })),
  mounttrial: () => goToDungeon(DungeonMountId),
  talents: whenOpen(PROFICIENCY, () => openWindow("personal_mastery_window")),
  village: () => goToDungeon(DungeonTypeRemainsId),
  worldboss: () => goToDungeon(WorldBossId),
};

/** Whoever comes too early is told how the feature opens. */
function whenOpen(key: string, go: () => void) {
  return () => (SystemLock.isUnlock(key) ? go() : GF.showTip(SystemLock.getDesc(key)));
}

/** Its door stands before the page to which the player comes back. One that still has to come opens the door itself. */
function goToDungeon(id: number) {
  if (id === WorldBossId && !neighbour("gamedata_worldboss").isOpen()) return Jump.to(JumpTarget.Dungeon);
  const isThere = GameViewFactory.findView("dungeon_view")[0]?.getMainComp() !== undefined;
  const options = { checkIndex: true, jumpData: isThere ? undefined : id };
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.DUNGEON, options);
  if (isThere) openDoor(id);
}

/** Who fights comes first; who is at his highest level has no button for it. Nothing when all of them are. */
function nextToGrow() {
  const gloops = new Set([...GameDataLineup.getLineByType(MainFieldType), ...GameDataRole.getOwnRoles()]);
  const levelOf = (id: number) => GameDataRole.getRoleOwnDataById(id)?.Level ?? Number.POSITIVE_INFINITY;
  const find = (most: (id: number) => number) => [...gloops].find((id) => levelOf(id) < most(id));
  return find((id) => GameDataRole.getCurrentStarMaxLevel(id)) ?? find((id) => GameDataRole.getMaxLevel(id));
}

for (const [target, go] of Object.entries(ways)) JumpModule.registerTarget(target, { onHandleJump: go });
