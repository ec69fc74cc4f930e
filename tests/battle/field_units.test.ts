import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { FightUnit } from "#scripts/battle/definitions/battle_types";
import { EUnitResponsibility } from "#scripts/battle/definitions/fight_enum";
import { FightField } from "#scripts/battle/field/fight_field";
import { createSkill } from "#scripts/battle/unit/hero";
import { GameGoods } from "#scripts/entity/roster_records";
import { AppConst } from "#scripts/protocol/app_const";
import {
  createPlayer,
  createStageRow,
  FightClock,
  GLOOP_IDS,
  getSideUnits,
  killUnit,
  MONSTER_IDS,
  useStages,
} from "./field_fixture";

const { EUnit_Normal, EUnit_Assist, EUnit_Act } = EUnitResponsibility;
const BUILDING_ID = 21004001;
const ZONE_SKILL_ID = 918001001;
const HEAL_SKILL_ID = 913143001;

let clock: FightClock;
let field: FightField;
let player: ReturnType<typeof createPlayer>;

beforeAll(() => useStages([createStageRow(1)]));

beforeEach(() => {
  clock = new FightClock();
  field = new FightField(5, clock.manager);
  field._fight_id = AppConst.MainFieldType;
  player = createPlayer(GLOOP_IDS);
});

function add(unitSid: number, role = EUnit_Normal, position = 0) {
  const corp = unitSid < MONSTER_IDS[0] ? 1 : 2;
  const controller = field.createUnitController();
  const unit = field.createFightUnit(
    controller,
    unitSid,
    corp,
    corp === 1 ? player : null,
    role,
  ) as FightUnit;
  unit._cur_pos = position;
  unit._started = true;
  return unit;
}

it.each([
  [AppConst.MainFieldType, GLOOP_IDS[0], "FightUnit"],
  [AppConst.MainFieldType, BUILDING_ID, "BuildingsFightUnit"],
  [AppConst.WestJourneyId, BUILDING_ID, "WestJourneyFightUnit"],
  [AppConst.DungeonTypeLampId, GLOOP_IDS[0], "FightUnit"],
  [AppConst.DungeonTypeLampId, MONSTER_IDS[0], "LampFightUnit"],
  [AppConst.WorldBossType, GLOOP_IDS[0], "WorldBossFightUnit"],
  [AppConst.WorldBossType, MONSTER_IDS[0], "LampFightUnit"],
  [AppConst.WorldBossType, BUILDING_ID, "BuildingsFightUnit"],
  [AppConst.TournamentType, GLOOP_IDS[0], "ChampionFightUnit"],
  [AppConst.TournamentType, MONSTER_IDS[0], "FightUnit"],
])("in fight %i unit %i is a %s", (fightId, unitSid, kind) => {
  field._fight_id = fightId;
  expect(add(unitSid).constructor.name).toBe(kind);
});

describe("a side", () => {
  it("loses when its gloops are dead, however many helpers are left", () => {
    const gloop = add(GLOOP_IDS[0]);
    const helpers = [add(GLOOP_IDS[1], EUnit_Assist), add(GLOOP_IDS[2], EUnit_Assist)];
    add(GLOOP_IDS[2], EUnit_Act);
    add(MONSTER_IDS[0]);
    field.startFightField();
    expect(getSideUnits(field, 1).length).toBe(3);
    expect(field._unit_counts).toEqual([1, 1]);
    expect(field.isAssistUnit(1, GLOOP_IDS[1])).toBe(true);
    expect(field.isAssistUnit(1, GLOOP_IDS[0])).toBe(false);

    killUnit(field, helpers[0]);
    expect(field._unit_counts[0]).toBe(1);
    expect(field._fight_result).toBe(-100);
    killUnit(field, gloop);
    expect(field._unit_counts[0]).toBe(0);
    expect(field._fight_result).toBe(2);
  });

  it("teaches its field skills to each fighting unit once, including later ones", () => {
    const firstUnit = add(GLOOP_IDS[0]);
    const helper = add(GLOOP_IDS[1], EUnit_Assist);
    field.addFieldSkill(1, ZONE_SKILL_ID);
    field.addFieldSkill(1, ZONE_SKILL_ID);
    const lastUnit = add(GLOOP_IDS[2]);
    const count = (unit: FightUnit) =>
      unit._unit_skill.filter((skill) => skill?._skill_sid === ZONE_SKILL_ID).length;
    expect([firstUnit, helper, lastUnit].map(count)).toEqual([1, 0, 1]);
    field.removeFieldSkill(1, ZONE_SKILL_ID);
    expect([firstUnit, lastUnit, add(GLOOP_IDS[0])].map(count)).toEqual([0, 0, 0]);
  });
});

it("a gloop that has left no longer listens for events", () => {
  const gloop = add(GLOOP_IDS[0]);
  const { _event_handlers: waiting } = field._event_manager;
  gloop.learnSkill(-1, createSkill(HEAL_SKILL_ID, 1), 0);
  expect(waiting.size).toBe(1);
  field.removeFightUnit(gloop);
  expect(waiting.size).toBe(0);
});

describe("targets", () => {
  it("are the units in sight, sorted by distance, then by ID", () => {
    const gloop = add(GLOOP_IDS[0], EUnit_Normal, 10);
    const farMonster = add(MONSTER_IDS[0], EUnit_Normal, 15);
    const rightMonster = add(MONSTER_IDS[0], EUnit_Normal, 12);
    const leftMonster = add(MONSTER_IDS[0], EUnit_Normal, 8);
    const friend = add(GLOOP_IDS[1], EUnit_Normal, 11);
    add(GLOOP_IDS[2], EUnit_Assist, 10);
    add(GLOOP_IDS[2], EUnit_Act, 10);
    add(MONSTER_IDS[0], EUnit_Normal, 31);
    add(MONSTER_IDS[0], EUnit_Normal, 11)._started = false;
    const enemies: FightUnit[] = [];
    const friends = [add(GLOOP_IDS[1], EUnit_Normal, 90), add(GLOOP_IDS[1], EUnit_Normal, 40)];
    const [farthest, farther] = friends;
    field.selectTargets(gloop, enemies, friends);
    expect(enemies.map((unit) => unit._unit_id)).toEqual(
      [rightMonster, leftMonster, farMonster].map((unit) => unit._unit_id),
    );
    // Units that were already in the list stay there, and are sorted by distance, too.
    expect(friends.map((unit) => unit._unit_id)).toEqual(
      [friend, farther, farthest].map((unit) => unit._unit_id),
    );
  });

  it.each([
    { aggression: 1, limit: 2, found: [2, 3] },
    { aggression: 1, limit: -1, found: [2, 3, 5] },
    { aggression: 1, limit: 0, found: [] },
    { aggression: -1, limit: 9, found: [1] },
  ])(
    "in an area are units of one side, up to a limit: aggression $aggression, limit $limit",
    ({ aggression, limit, found }) => {
      const gloop = add(GLOOP_IDS[0], EUnit_Normal, 10);
      for (const position of [11, 12, 20, 9]) add(MONSTER_IDS[0], EUnit_Normal, position);
      const units = new Map<number, FightUnit>();
      field.fetchLineRangeTargets(aggression, 10, 3, limit, gloop, units);
      expect([...units.keys()]).toEqual(found);
    },
  );
});

describe("changes during a fight", () => {
  it("replace the pet in a slot, and the new one walks along with its owner", () => {
    const owner = add(GLOOP_IDS[0]);
    const partner = { _unit_id: 9, _move_dir: 1, _cur_pos: 2, _props: { MoveSpeed: 3 } } as FightUnit;
    Object.assign(owner, { _is_move: 100, _end_pos: 20 });
    const remove = vi.spyOn(owner, "removeParnterUnit").mockReturnValue(partner);
    const addOnePartnerUnit = vi.spyOn(owner, "addOnePartnerUnit").mockReturnValue(partner);

    for (const slot of [0, 6]) field.handleAddParnterUnit(player.PlayerUid, slot, 11041001);
    field.handleAddParnterUnit(player.PlayerUid + 1, 3, 11041001);
    expect(addOnePartnerUnit).not.toHaveBeenCalled();
    (owner._unit_controller?._partner_list as unknown[])[2] = partner;
    field.handleAddParnterUnit(player.PlayerUid, 3, 11041001);
    expect(remove.mock.calls).toEqual([[2]]);
    expect(addOnePartnerUnit.mock.calls).toEqual([[2, 11041001]]);
    expect(clock.takeCalls("fightUnitMove")).toEqual([[1, 1, 9, 1, 0, 2, 20, 3, field]]);

    field.handleRemoveParnterUnit(player.PlayerUid, 3, 11041001);
    expect(clock.takeCalls("RemoveUnit")).toEqual([[1, partner]]);
  });

  it("remove a senior wing's old skill when the wing has a new level", () => {
    const wing = 11150101;
    const seniorWing = 11230001;
    const level = new GameGoods();
    level.Level = 2;
    player.WingsManager.WingToGloop.add(wing, GLOOP_IDS[0]);
    player.WingsManager.SeniorWings.add(seniorWing, level);
    const unit = add(GLOOP_IDS[0]);
    unit.learnSkill(-1, createSkill(915901001, 1), 0);
    const learnSeniorWingSkill = vi.spyOn(unit, "learnSeniorWingSkill").mockReturnValue(true);

    field.handleSeniorChangeWing(player.PlayerUid, wing, seniorWing, seniorWing);
    expect(unit.findSkillByGroupId(915901)).toBeUndefined();
    expect(learnSeniorWingSkill).toHaveBeenCalledTimes(1);
    expect(clock.takeCalls("fightUnitChangeWing").map((details) => details.slice(1, -1))).toEqual([
      [1, GLOOP_IDS[0], wing, 0],
      [1, GLOOP_IDS[0], wing, seniorWing],
    ]);
  });
});
