import "#scripts/client_core/main";
import "#scripts/battle/definitions/fight_tables";
import { beforeEach, expect, it, vi } from "vitest";
import { FightManager, fightPlayers } from "#scripts/fight/fight_manager";
import type { RoleEnter, RoleUpdate } from "#scripts/fight/fight_messages";
import { FightRoleModel } from "#scripts/fight/fight_role_model";
import "#scripts/fight/fight_report_player";
import { RoleEvent } from "#scripts/fight/role_events";
import { publishTables } from "../game_data/feature_managers";

publishTables();

const owner = { onMsgRoleOut: vi.fn(), onMsgEffectEnter: vi.fn() };
const getEffects = () => owner.onMsgEffectEnter.mock.calls.map(([{ effectId, time }]) => [effectId, time]);
const player = fightPlayers.report;
let role: FightRoleModel;
let notifications: string[];

function enter(changes: Partial<RoleEnter> & { lifeTime?: number } = {}) {
  role = new FightRoleModel();
  role.setFightModel(owner);
  role.enter({ id: 1, sid: 19010001, teamId: 0, dir: 1, x: 0, y: 0, ...changes } as RoleEnter);
  notifications = [];
  for (const name of Object.values(RoleEvent))
    role.notifier.listen(name, () => void notifications.push(name), notifications);
}

const update = (evt: RoleUpdate["evt"], changes: Partial<RoleUpdate> = {}) =>
  role.update({ id: 1, evt, ...changes });

beforeEach(() => {
  vi.clearAllMocks();
  FightManager._fieldPlayer = player;
  player?.play();
  enter();
  return () => {
    role.reset();
    player?.clear?.();
    FightManager._fieldPlayer = undefined;
  };
});

it("performs each attack after its wind-up, even if the next one has begun, but none after it was removed", () => {
  const attack = (skinId: string) => update("Attack", { skinId, target: 2, time: 0.5, interval: 0.2 });
  attack("attack_slash");
  player?.onUpdate(0.1);
  attack("attack_bite");
  expect(notifications).toEqual(["RoleSkill", "RoleSkill"]);
  expect(getEffects()).toEqual([]);
  player?.onUpdate(0.15);
  player?.onUpdate(0.1);
  expect(getEffects()).toEqual([
    ["slash", 0.3],
    ["bite", 0.3],
  ]);
  attack("attack_slash");
  role.reset();
  role.id = 7;
  player?.onUpdate(1);
  expect(getEffects()).toHaveLength(2);
});

it("plays its attack for a skill, but not when a state begins", () => {
  update("Skill", { skinId: "skill_fire", target: 2, time: 0.5, interval: 0.05 });
  update("Skill", { skinId: "buff_fire", target: 1, time: 5, uniqueID: "1&4" });
  expect(notifications).toEqual(["RoleSkill"]);
  expect(getEffects().length).toBe(2);
});

it("doesn't move if it only supports others", () => {
  enter({ isAssistor: true });
  const zero = { value: 0, info: "" } as const;
  update("Prop", { x: 5, dhp: zero, dmaxHp: zero });
  for (const evt of ["Move", "StopMove", "Fly", "Back", "Words"] as const) update(evt, { x: 5, time: 1 });
  expect(notifications).toEqual([]);
  update("Wing");
  expect(notifications).toEqual(["RoleWingChange"]);
});

it("leaves by itself after its lifetime, which stops while the fight is paused", () => {
  enter({ lifeTime: 3 });
  player?.onUpdate(2);
  player?.pause();
  player?.onUpdate(5);
  expect(owner.onMsgRoleOut).not.toHaveBeenCalled();
  player?.resume();
  player?.onUpdate(1.1);
  expect(owner.onMsgRoleOut).toHaveBeenCalledWith({ id: 1, hp: 0, isAssistor: false });
});
