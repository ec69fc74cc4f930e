import type { FightField, FightUnit } from "#scripts/battle/facts/battle_types";
import type { ESkillResult } from "#scripts/battle/facts/skill_enum";

/**
 * What a fight tells whoever shows it or writes it down, by name. In the app the client is always 1. Times are
 * milliseconds, places are those of the field. A replayed report has no field.
 */
export type FightNews = {
  PrepareFight: [client: number, field: FightField, stageId: number];
  fightBegin: [client: number, fightId: number, stageId: number, duration: number];
  EnterNextFight: [
    client: number,
    winner: number,
    lead: FightUnit | null,
    stageId: number,
    nextStageId: number,
    reason?: number,
  ];
  fightEnd: [client: number, winner: number];
  /** Anything but true turns a victory into a defeat. */
  CheckMd5: [client: number];
  Cheat: [kind: string, value: number];

  AddUnit: [client: number, unit: FightUnit];
  AddPartnerUnit: [client: number, partner: FightUnit];
  RemoveUnit: [client: number, partner: FightUnit];
  UnitDead: [client: number, unit: FightUnit];
  ChangeRole: [unit: FightUnit, isFree: boolean];
  UnitChangeProp: [client: number, unit: FightUnit, name: string, value: number];
  fightUnitChangeWing: [
    client: number,
    unitId: number,
    gloopId: number,
    wingGroup: number,
    seniorWingId: number,
    field?: FightField,
  ];
  fightUnitChangeMount: [client: number, unitId: number, gloopId: number];
  EquipMount: [client: number, seniorMountId: number];

  fightUnitMove: [
    client: number,
    fightId: number | undefined,
    unitId: number,
    direction: number,
    elapsed: number,
    from: number,
    to: number,
    speed: number,
    field?: FightField,
  ];
  fightUnitStopMove: [client: number, unitId: number, stop: number, place: number, field?: FightField];
  BeatBack: [
    client: number,
    unitId: number,
    stateId: number,
    distance: number,
    time: number,
    field?: FightField,
  ];
  RoleRun: [speed: number];

  AttackBegin: [
    client: number,
    unitId: number,
    unitSid: number,
    attackId: number,
    skillId: number,
    targetId: number,
    targetPlace: number,
    travelTime: number,
    count: number,
    area: number,
    skin?: number,
  ];
  AttackDamage: [
    client: number,
    attackId: number,
    skillId: number,
    attackerId: number,
    contextId: number,
    targetId: number,
    stageId: number,
    amount: number,
    result: ESkillResult,
    skin?: number,
  ];
  AttackClose: [client: number, attackId: number, unitId: number, skillId: number];
  AttackFailed: [client: number, unitId: number, contextId: number, code: number];
  AddHPValue: [client: number, unit: FightUnit, amount: number, source?: FightUnit];
  HpChange: [client: number, unit: FightUnit, hp: number, field: Pick<FightField, "_fight_level">];
  BossDamaged: [client: number, unit: FightUnit, damage: number];
  ShowWords: [client: number, unitId: number, text: string];
  ShowDmgHandler: [client: number, unitId: number, isShown: boolean, field?: FightField];
  DmgHandlerChange: [
    client: number,
    unitId: number,
    sourceId: number,
    left: number,
    most: number,
    change: number,
    field?: FightField,
  ];

  LearnSkill: [client: number, skillId: number];
  RemoveSkill: [client: number, skillId: number];
  AddState: [
    client: number,
    unitId: number,
    stateId: number,
    stateSid: number,
    timeLeft: number,
    sourceId: number,
    skillId: number,
    overlap: number,
  ];
  DelState: [client: number, unitId: number, stateId: number, stateSid: number, skillId: number];
  /** `busy` is what the attack itself takes of it. */
  SkillCooldown: [
    client: number,
    unitId: number,
    skillId: number,
    rest: number,
    busy: number,
    field?: FightField,
  ];
  ChangeSkillCooldown: [client: number, unitId: number, skillId: number, change: number, field?: FightField];
  ClearSkillCooldown: [client: number, unitId: number, skillId: number];
  RefreshCD: [client: number, unit: FightUnit];
};

/** What hosts of clients without a picture hear besides. */
type ClientNews = {
  onStart: [];
  onClose: [];
  onConnect: [client: number];
  onDisconnect: [client: number];
  onReconnect: [client: number];
  onGvGConnect: [client: number, host: unknown];
  gvg_connect: [client: number, state: number, code: unknown];
  onTaskCountChange: [client: number | undefined, taskId: number, count: number];
};

type News = FightNews & ClientNews;

/** Whoever wants to hear of the fights puts a function here. */
export const ClientCallBack: { client_recall(name: string, ...details: unknown[]): unknown } = {
  client_recall: () => undefined,
};

/** Tells whoever listens, and brings back what he answers. */
export function tell<Name extends keyof News>(name: Name, ...details: News[Name]) {
  return ClientCallBack.client_recall(name, ...details);
}
