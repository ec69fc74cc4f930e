import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import type { FightUnit, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { EContextType, EControlFlag, EDamageType, EEventType } from "#scripts/battle/definitions/skill_enum";
import { createEventHandler, GameEvent } from "#scripts/battle/skill_script/game_event_manager";
import { SkillActionContext as Context } from "#scripts/battle/skill_script/skill_context";
import { GameGoods } from "#scripts/entity/roster_records";
import { createPlayer, GLOOP_IDS } from "./field_fixture";
import { createStateRow, TestFight, useTables } from "./unit_fixture";

const SHIELD_STATE_ID = 901001;
const OTHER_SHIELD_STATE_ID = 902001;
const DOUBLE_SHIELD_STATE_ID = 903001;
const STRONG_SHIELD_STATE_ID = 904001;
const PET_ID = 11041001;

let fight: TestFight;
let hero: FightUnit;
let enemy: FightUnit;
let context: SkillActionContext;

const createShieldScript = (maxDamage: number, rate = 1) =>
  `RegDmgHandler,${maxDamage},EDamageHandler_ToHP,EDamageType_Any,${rate}`;

beforeAll(() =>
  useTables({
    StateDataConfigData: [
      createStateRow(SHIELD_STATE_ID, { Effects: createShieldScript(50) }),
      createStateRow(OTHER_SHIELD_STATE_ID, { Effects: createShieldScript(50) }),
      createStateRow(DOUBLE_SHIELD_STATE_ID, {
        Effects: `${createShieldScript(50)};${createShieldScript(50)}`,
      }),
      createStateRow(STRONG_SHIELD_STATE_ID, { Effects: createShieldScript(100, 2) }),
    ],
  }),
);

beforeEach(() => {
  const player = createPlayer(GLOOP_IDS);
  player.PartnerManager.Partners.add(PET_ID, Object.assign(new GameGoods(), { Level: 1 }));
  fight = new TestFight(player);
  ({ hero, enemy } = fight);
  context = new Context();
  context.reset(fight.field, enemy._unit_id, EContextType.EContextType_Skill, 1, hero._unit_id);
});

describe("a deadly hit", () => {
  it.each([
    { healed: 80, alive: true, left: 80 },
    { healed: 40, alive: false, left: 0 },
  ])("with 50 excess damage is survived if $healed health comes soon: $alive", ({ healed, alive, left }) => {
    hero.handleDamage(enemy._unit_id, 150, context);
    expect(hero.isDying()).toBe(true);
    expect(hero.isDead()).toBe(false);
    expect(enemy._kill_count).toBe(1);
    hero.handleRecover(healed, context);
    fight.wait(100);
    expect(hero.isAlive()).toEqual(alive);
    expect(hero._props.Hp).toEqual(left);
    expect(hero._overflow_dmg).toEqual(alive ? 0 : 50);
    expect(fight.field.getFightUnit(hero._unit_id)).toBe(alive ? hero : undefined);
    hero._props.RecoverProp = 5;
    fight.wait(1000);
    expect(hero._props.Hp, "no recovery after the death").toBe(left);
  });

  it("leaves 1 health to a unit that can't die", () => {
    hero.refControlFlag(EControlFlag.EControlFlag_UnDead);
    hero.handleDamage(enemy._unit_id, 150, context);
    fight.wait(100);
    expect(hero.isAlive()).toBe(true);
    expect(hero._props.Hp).toBe(1);
  });

  it("by a pet counts for its owner", () => {
    const pet = hero.addOnePartnerUnit(0, PET_ID);
    enemy.handleDamage(pet?._unit_id ?? 0, 1000, context);
    expect(hero._kill_count).toBe(1);
    expect(pet?._kill_count).toBe(0);
  });
});

describe("shields", () => {
  const add = (stateId: number) => hero.addSkillState(stateId, null, 1, 0);
  const hit = (damage: number) => hero.doDamageHandler(context, EDamageType.EDamageType_Any, damage);
  const getStateIds = () => hero._unit_states.map(({ _state_sid }) => _state_sid);
  /** Returns the remaining and the full strength of all shields, as shown in the health bar. */
  const getBarValues = () => [hero._props.DmgHandle.get(0), hero._props.DmgHandleMax.get(0)];

  it.each<
    [what: string, states: number[], blows: number[], through: number[], left: number[], bar: number[]]
  >([
    [
      "absorbs up to its strength, and ends with its state",
      [SHIELD_STATE_ID],
      [30, 20, 5],
      [0, 0, 5],
      [],
      [0, 0],
    ],
    [
      "leaves the rest of a hit to the next shield",
      [SHIELD_STATE_ID, OTHER_SHIELD_STATE_ID],
      [80],
      [0],
      [OTHER_SHIELD_STATE_ID],
      [20, 50],
    ],
    ["also ends the other shield of its state", [DOUBLE_SHIELD_STATE_ID], [80], [30], [], [0, 0]],
  ])("one %s", (_what, states, blows, through, left, shown) => {
    for (const stateId of states) add(stateId);
    expect(blows.map(hit)).toEqual(through);
    expect(getStateIds()).toEqual(left);
    expect(getBarValues()).toEqual(shown);
    expect(fight.clock.takeCalls("ShowDmgHandler").map(([, , isShown]) => isShown)).toEqual(
      left.length > 0 ? [true] : [true, false],
    );
  });

  it("absorb twice as much with a rate of 2", () => {
    add(STRONG_SHIELD_STATE_ID);
    expect(hit(199)).toBe(0);
    expect(hit(5)).toBe(4);
    expect(getStateIds()).toEqual([]);
  });

  it("report how much they could have absorbed if they end unused", () => {
    const state = add(SHIELD_STATE_ID);
    const events: number[][] = [];
    const { EEventType_RemoveDmgHandler3, EEventType_RemoveDmgHandler2 } = EEventType;
    for (const [type, key] of [
      [EEventType_RemoveDmgHandler3, -1],
      [EEventType_RemoveDmgHandler2, SHIELD_STATE_ID],
    ])
      createEventHandler(
        fight.field._event_manager,
        new GameEvent(type, hero._unit_id, key),
        0,
        (_, news) => {
          const data = news._event._context as DataView;
          events.push([type, data.getFloat64(0), data.getFloat64(8), data.getInt32(16)]);
        },
      );
    hero.removeSkillState(state?._skill_state_id ?? 0, null);
    fight.wait(100);
    expect(events).toEqual([
      [EEventType_RemoveDmgHandler3, 50, 0, SHIELD_STATE_ID],
      [EEventType_RemoveDmgHandler2, 50, 0, 0],
    ]);
    expect(getBarValues()).toEqual([0, 0]);
  });
});
