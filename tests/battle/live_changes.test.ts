import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { ClientBase, type FightingPlayer, GameClientObj } from "#scripts/battle/client/client_base";
import { ClientCallBack } from "#scripts/battle/client/client_callback";
import { ClientCommand } from "#scripts/battle/client/client_command";
import { DataChange } from "#scripts/battle/client/data_change";
import "#scripts/battle/client/fight_commands";
import type { FieldController, FightField, FightUnit } from "#scripts/battle/definitions/battle_types";
import { EFieldState } from "#scripts/battle/definitions/fight_enum";
import { SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import type { FightField as FightFieldClass } from "#scripts/battle/field/fight_field";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { createSkill } from "#scripts/battle/unit/hero";
import { type GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { handleDirtys } from "#scripts/entity/watchers";
import { ConfigLoad, rebuildAccessors } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { settle } from "#server/game/settle";
import { loadTablesFromFolder } from "#server/load_tables";
import { getSideUnits, killUnit } from "./field_fixture";
import { ARTIFACT_ID, createFighter, GLOOP_IDS } from "./fighter";

const { MainFieldType, GuildBossType, CorpType } = AppConst;
/** Slot of `CurProgress` in the player's record. */
const CUR_PROGRESS_SLOT = 26;
const BOSS_DAMAGE_SKILL_ID = 915302001;

let player: ReturnType<typeof createFighter>;
let record: FightingPlayer;

const runCommand = (...words: unknown[]) => ClientCommand._console_cmds[words[0] as string](words);
const getRunningFight = () => record._fight_fields?.[MainFieldType] as FightField;
const getLeader = () => getRunningFight()._fight_controller?._unit as FightUnit;

beforeAll(() => {
  // The artifact's bonus only counts in battle. The player's own properties don't include it.
  const artifact = {
    ID: ARTIFACT_ID,
    BattleAttributes: ["AttackProp:0.5", "HpProp:0.5", "GloopSkillCDProp:0.125", "CritDmgProp:2"],
  };
  const tables = { ...loadTablesFromFolder(), ArtifactConfigData: [artifact] };
  rebuildAccessors(tables as unknown as LoadedTables);
  DataChange.InitRegister();
  DataChange.registerFightPropAllCallBacks();
});

beforeEach(() => {
  ClientBase.initEventManager(new GameEventManager());
  ClientCallBack.client_recall = () => undefined;
  player = createFighter(50);
  record = player.record;
  handleDirtys(record);
  ClientBase.addclient(1, Object.assign(new GameClientObj(), { _player: record }));
  runCommand("main_fight_multiple_roles");
  getRunningFight().nextFight();
});

it("upgrades during a fight make a gloop and its pets as strong as in a new fight", () => {
  const getStrengths = (unit: FightUnit) => {
    const pets = unit._unit_controller?._partner_list ?? [];
    const attacks = [unit, ...pets.filter(Boolean)].map((each) => each?._props.AttackValue ?? 0);
    return [...attacks, unit._props.HpProp, unit._props.Hp].map(Math.round);
  };
  const before = getStrengths(getLeader());
  for (const level of [100, 300, 301]) {
    for (const prop of [record.AttackProp, record.HpProp]) prop.Level = level;
    settle(player);
    handleDirtys(record);
  }
  const now = getStrengths(getLeader());
  runCommand("switch_fight", MainFieldType, 1, 1, 0);
  expect(now.length).toBe(5);
  expect(now[0]).toBeGreaterThan(before[0]);
  expect(now).toEqual(getStrengths(getLeader()));
});

it("another artifact and better pets take effect immediately", () => {
  const gloop = record.GloopManager.get(GLOOP_IDS[0]) as GameGloop;
  const getStrengths = () => {
    const { AttackValue, HpProp, GloopSkillCDProp, CritDmgProp } = getLeader()._props;
    const pets = (getLeader()._unit_controller?._partner_list ?? []).filter((pet) => pet !== null);
    const petNumbers = pets.flatMap(({ _props }) => [Math.round(_props.AttackValue), _props.CritDmgProp]);
    return [AttackValue, HpProp, GloopSkillCDProp, CritDmgProp, ...petNumbers];
  };
  const attacks = [0, ARTIFACT_ID, 0].map((artifact) => {
    gloop.ArtifactId = artifact;
    for (const pet of record.PartnerManager.Partners.values()) pet.Level++;
    handleDirtys(record);
    const now = getStrengths();
    runCommand("switch_fight", MainFieldType, 1, 1, 0);
    expect(now).toEqual(getStrengths());
    return now[0];
  });
  expect(attacks[1]).toBeGreaterThan(attacks[0]);
  expect(attacks[2]).toBe(attacks[0]);
});

it("a gloop's own skill has the cooldown of the player's record, and its artifact counts once", () => {
  Object.assign(record.GloopManager.get(GLOOP_IDS[0]) ?? {}, { Level: 40 });
  runCommand("switch_fight", MainFieldType, 1, 1, 0);
  const key = 10 * Math.floor(getLeader()._self_skill_id / 1000) + SkillEffectName.CoolDown;
  const shorter = [0.25, 0.5, 0].map((value) => {
    Object.assign(record.OtherPropMgr.GloopSkillCDProp, { BaseVal: value, Value: value });
    handleDirtys(record);
    return getLeader()._props.SkillValueManager.get(key)?.Per;
  });
  expect(shorter).toEqual([-0.375, -0.625, -0.125]);
});

it("a skill's multiplier still applies when the player improves the property, until the skill is removed", () => {
  const unit = getLeader();
  unit.learnSkill(-1, createSkill(BOSS_DAMAGE_SKILL_ID, 1), 0);
  Object.assign(record.BossDmgProp, { BaseVal: 1.5, Value: 1.5 });
  handleDirtys(record);
  expect(unit._props.BossDmgProp).toBeCloseTo(1.5 * 1.2);
  unit.removeSkill(unit.findSkill(BOSS_DAMAGE_SKILL_ID)?._skill_index ?? -1);
  expect(unit._props.BossDmgProp).toBeCloseTo(1.5);
});

it("a wing that is gained and put on in one change teaches its skills once, and is shown in the next stage", () => {
  const wings = record.WingsManager;
  const wing = Number(wings.GloopToWing.get(GLOOP_IDS[0]));
  const senior = wings.WingToSeniorWing;
  const seniorWing = Number(senior.get(wing));
  const updateSkills = () => {
    handleDirtys(record);
    const skills = [...getLeader()._unit_skill, ...getLeader()._state_skills].filter(
      (skill) => skill !== null,
    );
    const ids = [...new Set(skills)].map((skill) => skill._skill_sid).filter((id) => id >= 915_000_000);
    return ids.filter((id) => id < 916_000_000).sort();
  };
  const getLeaderWings = () => [getLeader()._wingGroupId, getLeader()._wingSeniorId];
  const learnedSkills = updateSkills();
  const shownWings = getLeaderWings();
  expect(learnedSkills.length).toBeGreaterThan(1);
  wings.GloopToWing.remove(GLOOP_IDS[0]);
  wings.WingToGloop.remove(wing);
  expect(updateSkills()).toEqual([]);
  expect(getLeaderWings()).toEqual([0, 0]);
  wings.Wings.remove(wing);
  senior.remove(wing);
  expect(updateSkills()).toEqual([]);
  wings.Wings.add(wing, Object.assign(new GameGoods(), { Level: 5 }));
  wings.GloopToWing.add(GLOOP_IDS[0], wing);
  wings.WingToGloop.add(wing, GLOOP_IDS[0]);
  senior.add(wing, seniorWing);
  expect(updateSkills()).toEqual(learnedSkills);
  expect(getLeaderWings()).toEqual(shownWings);
  senior.remove(wing);
  expect(updateSkills().length).toEqual(learnedSkills.length - 1);
  expect(getLeaderWings()).toEqual([wing, 0]);
});

it("a better mount raises critical damage immediately", () => {
  const before = getLeader()._props.CritDmgProp;
  record.OtherPropMgr.CritExtProp.Delta += 0.1;
  settle(player);
  handleDirtys(record);
  const now = getLeader()._props.CritDmgProp;
  runCommand("switch_fight", MainFieldType, 1, 1, 0);
  expect(now).toBeGreaterThan(before);
  expect(now).toBeCloseTo(getLeader()._props.CritDmgProp);
});

it("a gloop that loses a health bonus stays alive, and can still be hit", () => {
  getLeader().setHP(getLeader()._props.HpProp / 2);
  record.HpProp.Value /= 10;
  handleDirtys(record);
  expect(getLeader().isAlive()).toBe(true);
  expect(getLeader()._props.Hp).toBe(1);
});

/** Updates the player's progress, as the server's response to a fight does. */
function reportProgress(stage: number) {
  record.MsgReadFromBuffer({ [CUR_PROGRESS_SLOT]: stage });
  handleDirtys(record);
}

it("a player who loses the very first stage repeats it", () => {
  const field = getRunningFight();
  const stage = record.CurProgress;
  // No substitute is left.
  Object.assign(field, { _substitute_unit_ids: [] });
  killUnit(field as FightFieldClass, getLeader());
  expect(field._fight_result).toBe(CorpType.Opposite);
  record.CurProgressLoop = 1;
  reportProgress(stage);
  expect(field._field_state).toEqual(EFieldState.EFieldState_Prepare);
  expect(getLeader().isAlive()).toBe(true);
});

it("a response that arrives after its stage has restarted is ignored, and the next one ends the stage", () => {
  const field = getRunningFight();
  const stage = record.CurProgress;
  const next = ConfigLoad.FieldStateData.getDataById(stage)?.NextID ?? 0;
  const stages = [next, next].map((progress) => {
    reportProgress(progress);
    const { _cur_fight_controller_id } = field._fight_controller as FieldController;
    for (const monster of getSideUnits(field as FightFieldClass, CorpType.Opposite))
      killUnit(field as FightFieldClass, monster);
    return _cur_fight_controller_id;
  });
  expect(stages).toEqual([stage, next]);
});

it("a late response about the main line never changes a dungeon that has begun in the meantime", () => {
  record.CurProgressLoop = 1;
  runCommand("switch_fight", AppConst.DungeonTypeBossRushId, 1);
  const controller = record._fight_fields?.[AppConst.DungeonTypeBossRushId]._fight_controller;
  const stage = controller?._cur_fight_controller_id;
  DataChange.endFightWithCurProgress(record);
  expect(controller?._cur_fight_controller_id).toEqual(stage);
  expect(stage).toEqual(expect.any(Number));
});

it("a fight without a stage in the tables doesn't affect the current one", () => {
  const complaint = vi.spyOn(console, "error").mockReturnValue();
  const field = getRunningFight();
  runCommand("switch_fight", GuildBossType, 999);
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  expect(getRunningFight()).toBe(field);
  expect(field._units.size).toBeGreaterThan(0);
  expect(record._cur_fight_id).toEqual(MainFieldType);
});
