import type * as battle from "#scripts/battle/definitions/battle_types";
import { FightUtility } from "#scripts/battle/unit/fight_utility";
import { createSkill } from "#scripts/battle/unit/hero";
import { core } from "#scripts/client_core/modules/core_module";
import type { GameObject } from "#scripts/entity/game_object";
import { getGameObjectProp } from "#scripts/entity/game_object";
import type { TrackedObject } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientBase, type FightingPlayer, getCurrentField } from "./client_base";
import { notifyHost, notifyView } from "./client_callback";
import { fightPropChanges, recalculateFightProps } from "./prop_changes";

/** Called with the record that holds the property, and its values before and after the change. */
export type PropFunction = (holder: GameObject, before: number, now: number) => void;

const { MainFieldType, CorpType } = AppConst;

const propFunctions = new Map<string, PropFunction[]>();

/** Returns the player whose record holds the manager. */
const getPlayer = (manager: TrackedObject | undefined) => manager?._parent as FightingPlayer | undefined;

function getFields(player: FightingPlayer | undefined): battle.FightField[] {
  return Object.values(player?._fight_fields ?? {});
}

function findUnit(field: battle.FightField, player: FightingPlayer) {
  for (const unit of field._units.values()) if (unit._props.PlayerUid === player.PlayerUid) return unit;
  return undefined;
}

/**
 * Whether the field is at a stage that the player has already passed. This happens if the line-up changes
 * while a response is on its way: the stage just won restarts, and the response to its second fight doesn't
 * change the progress.
 */
function isStagePassed(field: battle.FightField, stageId: number, before: number, now: number) {
  const isOver = field._fight_id === MainFieldType && field._fight_result >= 0;
  return isOver && before === now && now !== stageId;
}

/** Continues at the stage in the player's record, after the server has responded to a fight. */
function handleProgressChange(player: FightingPlayer, before: number, now: number) {
  const field = getCurrentField(player);
  const controller = field?._fight_controller;
  const stage = controller?.getFieldStateData();
  if (!field || !controller || !stage) return;
  const result = field._fight_result;
  if (isStagePassed(field, stage.ID, before, now)) controller.handleNotifyEndField(result, stage.ID, now);
  if (before !== stage.ID) return;
  if (player.CurProgressLoop === 1) controller.handleNotifyEndField(result, before, now);
  else if (now === stage.BossFieldID || now === stage.NextID)
    controller.handleNotifyEndField(CorpType.Self, before, now);
}

/**
 * Removes all skills of the group, so that an older level doesn't stay beside the new one. Returns the ID of
 * the last one removed, or 0.
 */
function removeSkillGroup(unit: battle.FightUnit, group: number) {
  let removedCount = 0;
  for (const skill of [...unit._unit_skill]) {
    if (!skill || skill.isEmpty() || skill._skill_group_id !== group) continue;
    removedCount = skill._skill_sid;
    unit.removeSkill(skill._skill_index);
  }
  return removedCount;
}

interface SkillInEffect {
  ID: number;
  Level: number;
}

function replaceSkill(player: FightingPlayer | undefined, group: number, now: SkillInEffect | undefined) {
  const unit =
    player &&
    getFields(player)
      .map((field) => findUnit(field, player))
      .findLast(Boolean);
  if (!unit) return;
  const removed = removeSkillGroup(unit, group);
  if (!now) {
    if (removed) notifyView("RemoveSkill", removed);
    return;
  }
  teachSkill(unit, now.ID, now.Level, group);
  notifyView("LearnSkill", now.ID);
}

function teachSkill(
  unit: battle.FightUnit,
  skillId: number,
  level: number,
  group?: number,
  startsCooldown = true,
) {
  const skill = createSkill(skillId, level, group);
  const row = skill.getSkillData();
  if (row) unit.learnSkill(-1, skill, startsCooldown ? row.BeginCD : 0);
}

/** Applies a change to the current fight, if there is one. */
function applyToFight(manager: GameObject, change: (field: battle.FightField, playerId: number) => void) {
  const player = getPlayer(manager);
  const field = getCurrentField(player);
  if (player && field) change(field, player.PlayerUid);
}

/** Replaces the skills of an equipped wing whose level has risen. */
function updateWingSkills(player: FightingPlayer | undefined, wingId: number, level: number | undefined) {
  const field = getCurrentField(player);
  if (!player || !field || field._fight_id !== MainFieldType || !level || level <= 1) return;
  const gloopId = Number(player.WingsManager.WingToGloop.get(wingId)) || 0;
  const unit = [...field._corp_units[CorpType.Self - 1].values()].find(
    (gloop) => gloop.isPlayer() && !gloop.isAssistor() && gloop._unit_sid === gloopId,
  );
  const before = FightUtility.getWingSkills(100 * wingId + level - 1);
  const now = FightUtility.getWingSkills(100 * wingId + level);
  if (!unit || !before?.length || !now?.length) return;
  for (const skillId of before) {
    const skill = now.includes(skillId) ? undefined : unit.findSkill(skillId);
    if (skill) unit.removeSkill(skill._skill_index);
  }
  // Skip skills that the unit already has, because the same change may have equipped the wing.
  for (const skillId of now)
    if (!before.includes(skillId) && !unit.findSkill(skillId))
      teachSkill(unit, skillId, skillId % 100, undefined, false);
}

function notifyMountChange(player: FightingPlayer | undefined) {
  for (const unit of getCurrentField(player)?._corp_units[CorpType.Self - 1].values() ?? [])
    if (unit.isPlayer() && !unit.isAssistor())
      notifyView("fightUnitChangeMount", unit._unit_id, unit._unit_sid);
}

let isRegistered = false;

/** Applies changes in the player's record to the current fight. */
export const DataChange = {
  /** Watches the records. Runs only once, even if tables are loaded again. */
  InitRegister() {
    if (isRegistered) return;
    isRegistered = true;
    register_handler("GamePlayerProp", "Value", (prop, _key, before, now) => {
      const holder = prop._parent as GameObject | undefined;
      if (!holder) return;
      const name = getGameObjectProp(holder, prop._parent_key)?._prop_name;
      for (const change of propFunctions.get(String(name)) ?? [])
        change(holder, Number(before) || 0, Number(now) || 0);
    });
    for (const field of ["ArtifactId", "AwakenArtifact"] as const)
      register_handler("GameGloop", field, (gloop) => {
        const player = getPlayer(gloop._parent);
        if (player) recalculateFightProps(player);
      });
    register_handler("GamePlayer", "CurProgress", (player, _key, before, now) =>
      handleProgressChange(player as FightingPlayer, Number(before), Number(now)),
    );
    register_handler("GameSkillManager", "takeEffectSkills", (manager, group, _before, now) =>
      replaceSkill(getPlayer(manager), Number(group), now),
    );
    register_handler("GamePartnerManager", "BattleRecord", (manager, slot, before = 0, now = 0) =>
      applyToFight(manager, (field, player) => {
        if (before > 0) field.handleRemoveParnterUnit(player, Number(slot), before);
        if (now > 0) field.handleAddParnterUnit(player, Number(slot), now);
      }),
    );
    register_handler("GamePartnerManager", "Partners", (manager) => {
      const player = getPlayer(manager);
      if (player) for (const field of getFields(player)) findUnit(field, player)?.raisePartners();
    });
    register_handler("GameWingsManager", "GloopToWing", (manager, gloop, before = 0, now = 0) =>
      applyToFight(manager, (field, player) => field.handleChangeWing(player, Number(gloop), before, now)),
    );
    register_handler("GameWingsManager", "WingToSeniorWing", (manager, wing, before = 0, now = 0) =>
      applyToFight(manager, (field, player) =>
        field.handleSeniorChangeWing(player, Number(wing), before, now),
      ),
    );
    register_handler("GameWingsManager", "SeniorWings", (manager, key) => {
      const senior = Number(key);
      const wing = manager.SeniorWingToWing.get(senior) ?? 0;
      applyToFight(manager, (field, player) => field.handleSeniorChangeWing(player, wing, senior, senior));
    });
    register_handler("GameWingsManager", "Wings", (manager, wing, _before, now) =>
      updateWingSkills(getPlayer(manager), Number(wing), now?.Level),
    );
    register_handler("GameMountManager", "BattleSkillMountIds", (manager, _type, before = 0, now = 0) =>
      applyToFight(manager, (field, player) => field.handleChangeMount(player, before, now)),
    );
    register_handler("GameMountManager", "BattleMountId", (manager) => notifyMountChange(getPlayer(manager)));
    // Notify bots of quest progress, because they depend on it.
    if (ClientBase._auto_bot)
      register_handler("GameSimpleTask", "count", (task, _key, _before, now) => {
        const clientId = getPlayer(task._parent)?._client_id;
        notifyHost("onTaskCountChange", clientId, task.ID, now);
      });
  },

  register_prop_value_func(name: string, change: PropFunction) {
    propFunctions.set(name, [...(propFunctions.get(name) ?? []), change]);
  },

  unregister_prop_value_func(name: string, change: PropFunction) {
    const remaining = propFunctions.get(name)?.filter((other) => other !== change);
    if (remaining) propFunctions.set(name, remaining);
  },

  registerFightPropAllCallBacks() {
    for (const [name, change] of fightPropChanges)
      if (!propFunctions.get(name)?.includes(change)) DataChange.register_prop_value_func(name, change);
  },

  /** Continues the main line at the stage in the player's record, as if the player had just reached it. */
  endFightWithCurProgress(player: FightingPlayer) {
    const field = getCurrentField(player);
    const controller = field?._fight_controller;
    if (!controller || field._fight_id !== MainFieldType) return;
    handleProgressChange(player, controller._cur_fight_controller_id, player.CurProgress);
  },

  /**
   * Continues the main line at the stage in the player's record, after the server has refused the last fight.
   */
  repeatFight(player: FightingPlayer) {
    const field = getCurrentField(player);
    const controller = field?._fight_controller;
    if (!controller || field._fight_id !== MainFieldType || field._fight_result < 0) return;
    const { _cur_fight_controller_id: stageId } = controller;
    controller.handleNotifyEndField(field._fight_result, stageId, player.CurProgress);
  },
};

core.setModule("DataChange" as string, DataChange as object as never);
