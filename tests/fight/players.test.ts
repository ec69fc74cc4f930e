import "#scripts/client_core/main";
import "#scripts/battle/definitions/field_state_config_data";
import "#scripts/battle/definitions/fight_tables";
import "#scripts/commons/heroes/gamedata_role";
import "#scripts/commons/heroes/gamedata_lineup";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import type { Node } from "#engine/node";
import type { FightField, FightUnit } from "#scripts/battle/definitions/battle_types";
import { ESkillResult } from "#scripts/battle/definitions/skill_enum";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import type { FightMessage } from "#scripts/fight/fight_messages";
import { FightRealtimePlayer } from "#scripts/fight/fight_realtime_player";
import { AppConst } from "#scripts/protocol/app_const";
import { publishTables, resetPlayer } from "../game_data/feature_managers";

const MAIN_STAGE_ID = 220101011;
const STAGE_BEFORE_BOSS_ID = 220101014;
const BOSS_STAGE_ID = 220101015;
const ARENA_STAGE_ID = 380101001;
const GLOOP_ID = 19010001;
const HELPER_ID = 19010002;
const { EndReason } = AppConst;

publishTables();

const clock = installFakeClock();
const player = FightRealtimePlayer.instance;
const events = new Map<string, unknown[][]>();
let passedMessages: FightMessage[];
const model = { onFightMessage: (message: FightMessage) => passedMessages.push(message) };

const createUnit = (id: number, changes: object = {}) => {
  const base = { _unit_id: id, _unit_sid: GLOOP_ID, _corp_id: 1, _cur_pos: 2, _end_pos: -1, _move_dir: 1 };
  const worn = { _partner_id: -1, _partner_idx: 0, _fashionId: 0, _wingGroupId: 0, _wingSeniorId: 0 };
  const _props = Object.assign(new GameEntity.FightProps(), { Hp: 50, HpProp: 80, MoveSpeed: 2 });
  const kind = { isPlayer: () => true, isAssistor: () => false, isActor: () => false };
  return { ...base, ...worn, _props, ...kind, ...changes } as unknown as FightUnit;
};
const createHelper = (id: number) => createUnit(id, { _unit_sid: HELPER_ID, isAssistor: () => true });

const listen = (...names: (keyof typeof FightEventType)[]) => {
  for (const name of names) {
    events.set(name, []);
    Notifier.listen(
      FightEventType[name],
      ((...args: unknown[]) => void events.get(name)?.push(args)) as never,
      events,
    );
  }
};
const getMessageKinds = () => passedMessages.map(({ m, a }) => ("evt" in a ? a.evt : m));

function play(seconds: number) {
  for (let passed = 0; passed < seconds - 1e-9; passed += 0.05) {
    clock.advance(50);
    player.onUpdate(0.05);
  }
}

beforeEach(() => {
  resetPlayer();
  passedMessages = [];
  player.link(model);
  player.play();
  return () => {
    player.clear();
    player.unlik(model);
    Notifier.ignoreScope(events);
    Notifier.trigger(FightEventType.PLAYER_NODE, null);
  };
});

describe("the field", () => {
  it("is positioned where the view shows the hero", () => {
    Notifier.trigger(FightEventType.PLAYER_NODE, { x: 300 } as Node);
    player.onBegin(1, 1, MAIN_STAGE_ID, 1000);
    player.onAddUnit(1, createUnit(1, { _cur_pos: 3 }));
    player.onAddUnit(1, createUnit(2, { _cur_pos: 4, _unit_sid: HELPER_ID }));
    expect(passedMessages.map(({ a }) => (a as { x: number }).x)).toEqual([300, 300 + player.getRateX()]);
  });

  it("keeps a pet whose unit was created again", () => {
    player.onBegin(1, 1, MAIN_STAGE_ID, 1000);
    for (const id of [5, 6]) player.onAddUnit(1, createUnit(id, { _partner_id: 3, _partner_idx: 2 }));
    expect(passedMessages.map(({ a }) => (a as { id: unknown }).id)).toEqual(["p31", "p31"]);
    expect(getMessageKinds()).toEqual(["RoleEnter", "Prop"]);
  });

  it("shows the messages that arrived during a pause, oldest first", () => {
    player.onBegin(1, 1, MAIN_STAGE_ID, 1000);
    player.pause();
    player.onAddUnit(1, createUnit(1));
    player.onUnitMove(1, 1, 1, 1, 0, 2, 4, 2);
    expect(passedMessages).toEqual([]);
    player.resume();
    play(0.1);
    expect(getMessageKinds()).toEqual(["RoleEnter", "Move"]);
  });
});

describe("a hit", () => {
  beforeEach(() => {
    player.onBegin(1, 1, ARENA_STAGE_ID, 1000);
    player.onAddUnit(1, createUnit(1));
    player.onAddUnit(1, createHelper(2));
    player.onAddUnit(1, createUnit(3, { _corp_id: 2, _move_dir: -1 }));
    passedMessages = [];
  });

  it("has no effect on helpers", () => {
    player.onAttackDamage(1, 9, 914001001, 3, 0, 2, 1, 50, ESkillResult.ESkillResult_BACK);
    player.onBeatBack(1, 2, 1, 2, 500);
    player.onShowWords(1, 2, "i18n_1046");
    expect(getMessageKinds()).toEqual(["Words"]);
    player.onBeatBack(1, 1, 1, 2, 500);
    expect(getMessageKinds()).toEqual(["Words", "Back"]);
  });

  it("on an immune unit shows a plain text", () => {
    player.onShowWords(1, 1, "i18n_10416", {} as FightField);
    expect(passedMessages).toMatchObject([{ a: { info: { content: "i18n_10416", type: "" } } }]);
  });

  it.each([
    ["a duel", ARENA_STAGE_ID, 1],
    ["the main line", MAIN_STAGE_ID, 1],
    ["the world boss", 360100101, 0],
  ])("that a shield absorbs counts as damage in %s", (_, stage, dealt) => {
    listen("ARENA_PVP_DAMAGE", "ARENA_PVP_BEAR_DMG");
    player.onBegin(1, 1, stage, 1000);
    player.onDmgHandlerChange(1, 1, 3, 60, 100, -40);
    player.onDmgHandlerChange(1, 1, 1, 60, 100, 40);
    expect(events.get("ARENA_PVP_DAMAGE")).toHaveLength(dealt);
    expect(events.get("ARENA_PVP_BEAR_DMG")).toEqual([[{ teamId: 0, gloopId: GLOOP_ID, value: 40 }]]);
  });
});

describe("the next stage", () => {
  const field = { nextFight: vi.fn(), _fight_controller: { getFieldStateData: () => undefined } };
  const ready: (() => void)[] = [];

  beforeEach(() => {
    field.nextFight.mockClear();
    ready.length = 0;
    Notifier.listen(
      FightEventType.PREPARE,
      (done, index) => {
        for (let i = 0; i < 4; i++) ready.push(() => done(index));
      },
      events,
    );
    player.onBegin(1, 1, MAIN_STAGE_ID, 1000);
    player.onAddUnit(1, createUnit(1));
    passedMessages = [];
  });

  const prepare = () => player.onPrepareFight(1, field as unknown as FightField, MAIN_STAGE_ID);

  it.each([
    ["a win", [1, MAIN_STAGE_ID, MAIN_STAGE_ID + 1, undefined], EndReason.Win, ["Move"], 0],
    ["a win before a boss", [1, STAGE_BEFORE_BOSS_ID, BOSS_STAGE_ID, undefined], EndReason.Win, ["Move"], 1],
    ["a defeat", [2, MAIN_STAGE_ID, MAIN_STAGE_ID, undefined], EndReason.Lose, ["Clear"], 0],
    ["a defeat by a boss", [2, BOSS_STAGE_ID, STAGE_BEFORE_BOSS_ID, undefined], EndReason.Lose, [], 1],
    ["a break", [2, MAIN_STAGE_ID, MAIN_STAGE_ID, EndReason.Break], EndReason.Break, ["Clear"], 0],
    ["a break in a boss fight", [2, BOSS_STAGE_ID, BOSS_STAGE_ID, EndReason.Break], EndReason.Break, [], 1],
  ] as const)(
    "begins after %s, but only once the field is cleared if a boss is involved",
    (_, [winner, from, to, reason], told, shown, wait) => {
      listen("END");
      player.onEnterNext(1, winner, createUnit(1), from, to, reason);
      expect(events.get("END")?.[0][0]).toEqual(told);
      expect(getMessageKinds()).toEqual(shown);
      prepare();
      for (const done of ready) done();
      play(0.9);
      expect(field.nextFight).toHaveBeenCalledTimes(wait ? 0 : 1);
      play(0.3);
      expect(field.nextFight).toHaveBeenCalledTimes(1);
      expect(getMessageKinds()).toEqual(wait ? [...shown, "Clear"] : shown);
    },
  );

  it("also shows a pet that was sent in while the boss's field was being cleared", () => {
    const pet = createUnit(5, { _partner_id: 3, _partner_idx: 2 });
    player.onEnterNext(1, 1, createUnit(1), BOSS_STAGE_ID, MAIN_STAGE_ID);
    player.onAddPartnerUnit(1, pet);
    play(1.1);
    player.onBegin(1, 1, MAIN_STAGE_ID, 1000);
    player.onAddUnit(1, pet);
    expect(getMessageKinds().slice(-2)).toEqual(["Clear", "RoleEnter"]);
  });

  it("shows a mount that was changed while the guide paused the fight", () => {
    field.nextFight.mockImplementationOnce(() => player.onBegin(1, 1, MAIN_STAGE_ID, 1000));
    prepare();
    for (const done of ready) done();
    player.pause();
    player.onFightUnitChangeMount(1, 1);
    player.resume();
    play(0.1);
    expect(field.nextFight).toHaveBeenCalledTimes(1);
    expect(getMessageKinds()).toEqual(["Mount"]);
  });

  it("starts only if it is still the next one", () => {
    prepare();
    prepare();
    const first = ready.slice(0, 4);
    const second = ready.slice(4);
    for (const done of first) done();
    for (const done of second.slice(1)) done();
    play(1);
    expect(field.nextFight).not.toHaveBeenCalled();
    second[0]();
    play(0.1);
    expect(field.nextFight).toHaveBeenCalledOnce();
  });
});

it("doesn't run a timer that another one has canceled in the same step", () => {
  const { timer } = player;
  const second = vi.fn();
  timer.setTimeout(() => timer.clearTimeout(second), 10);
  timer.setTimeout(second, 20);
  play(0.1);
  expect(second).not.toHaveBeenCalled();
});
