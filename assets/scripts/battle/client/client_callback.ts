import type { FightField, FightUnit } from "#scripts/battle/definitions/battle_types";
import type { ESkillResult } from "#scripts/battle/definitions/skill_enum";

/**
 * Events that a fight reports to its presentation or log, by name. Times are in milliseconds, positions in
 * field units. `field` is missing in replays.
 */
type FightEvents = {
  PrepareFight: [field: FightField, stageId: number];
  fightBegin: [fightId: number, stageId: number, duration: number];
  EnterNextFight: [
    winner: number,
    lead: FightUnit | null,
    stageId: number,
    nextStageId: number,
    reason?: number,
  ];
  fightEnd: [winner: number];
  /**
   * Whether the tables' checksums still match. If the listener doesn't return true, the victory counts as a
   * defeat.
   */
  CheckMd5: [];
  Cheat: [kind: string, value: number];

  AddUnit: [unit: FightUnit];
  AddPartnerUnit: [partner: FightUnit];
  RemoveUnit: [partner: FightUnit];
  UnitDead: [unit: FightUnit];
  ChangeRole: [unit: FightUnit, isFree: boolean];
  UnitChangeProp: [unit: FightUnit, name: string, value: number];
  fightUnitChangeWing: [
    unitId: number,
    gloopId: number,
    wingGroup: number,
    seniorWingId: number,
    field?: FightField,
  ];
  fightUnitChangeMount: [unitId: number, gloopId: number];
  EquipMount: [seniorMountId: number];

  fightUnitMove: [
    fightId: number | undefined,
    unitId: number,
    direction: number,
    elapsed: number,
    from: number,
    to: number,
    speed: number,
    field?: FightField,
  ];
  fightUnitStopMove: [unitId: number, stop: number, position: number, field?: FightField];
  BeatBack: [unitId: number, stateId: number, distance: number, time: number, field?: FightField];
  RoleRun: [speed: number];

  AttackBegin: [
    unitId: number,
    unitSid: number,
    attackId: number,
    skillId: number,
    targetId: number,
    targetPosition: number,
    travelTime: number,
    count: number,
    area: number,
    skin?: number,
  ];
  AttackDamage: [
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
  AttackClose: [attackId: number, unitId: number, skillId: number];
  AttackFailed: [unitId: number, contextId: number, code: number];
  AddHPValue: [unit: FightUnit, amount: number, source?: FightUnit];
  HpChange: [unit: FightUnit, hp: number, field: Pick<FightField, "_fight_level">];
  BossDamaged: [unit: FightUnit, damage: number];
  ShowWords: [unitId: number, text: string, field?: FightField];
  ShowDmgHandler: [unitId: number, isShown: boolean, field?: FightField];
  DmgHandlerChange: [
    unitId: number,
    sourceId: number,
    left: number,
    max: number,
    change: number,
    field?: FightField,
  ];

  LearnSkill: [skillId: number];
  RemoveSkill: [skillId: number];
  AddState: [
    unitId: number,
    stateId: number,
    stateSid: number,
    timeLeft: number,
    sourceId: number,
    skillId: number,
    overlap: number,
  ];
  DelState: [unitId: number, stateId: number, stateSid: number, skillId: number];
  /** The cooldown lasts for `busy`, which is the duration of the attack itself, plus `rest`. */
  SkillCooldown: [unitId: number, skillId: number, rest: number, busy: number, field?: FightField];
  ChangeSkillCooldown: [unitId: number, skillId: number, change: number, field?: FightField];
  ClearSkillCooldown: [unitId: number, skillId: number];
  RefreshCD: [unit: FightUnit];
};

/** ID of the app's only client. */
export const APP_CLIENT_ID = 1;

/** Events that listeners receive without the client's ID as the first argument. */
const EVENTS_WITHOUT_CLIENT = ["ChangeRole", "RoleRun", "Cheat"] as const satisfies (keyof FightEvents)[];

/** Events of a fight, with the arguments that listeners receive. */
export type ListenerEvents = {
  [Name in keyof FightEvents]: Name extends (typeof EVENTS_WITHOUT_CLIENT)[number]
    ? FightEvents[Name]
    : [client: number, ...FightEvents[Name]];
};

/** Further events, for the program that runs headless clients. */
type HostEvents = {
  onStart: [];
  onClose: [];
  onConnect: [client: number];
  onDisconnect: [client: number];
  onReconnect: [client: number];
  onGvGConnect: [client: number, host: unknown];
  gvg_connect: [client: number, state: number, code: unknown];
  onTaskCountChange: [client: number | undefined, taskId: number, count: number];
};

/** Returns a listener that handles only the given events, each with its own function. */
export const createListener = (
  listeners: { [Name in keyof ListenerEvents]?: (...details: ListenerEvents[Name]) => unknown },
) => {
  const byName = listeners as Readonly<Record<string, ((...details: unknown[]) => unknown) | undefined>>;
  return (name: string, ...details: unknown[]) => byName[name]?.(...details);
};

/** The listener for events of fights. Replace `client_recall`, for example with one from `createListener`. */
export const ClientCallBack: { client_recall(name: string, ...details: unknown[]): unknown } = {
  client_recall: () => undefined,
};

/** Reports an event to the listener and returns the listener's result. */
export function notifyView<Name extends keyof FightEvents>(name: Name, ...details: FightEvents[Name]) {
  const omitsClient = (EVENTS_WITHOUT_CLIENT as readonly string[]).includes(name);
  if (omitsClient) return ClientCallBack.client_recall(name, ...details);
  return ClientCallBack.client_recall(name, APP_CLIENT_ID, ...details);
}

export function notifyHost<Name extends keyof HostEvents>(name: Name, ...details: HostEvents[Name]) {
  ClientCallBack.client_recall(name, ...details);
}
