/** Cause of a change in health or shield. It determines the style of the number that shows the change. */
export type ChangeKind = "" | "luckyCrit" | "crit" | "bleed" | "block" | "heal" | "dmgHandler";

export interface Change {
  value: number;
  info: ChangeKind;
}

export const NO_CHANGE: Change = { value: 0, info: "" };

/** ID of a unit in the view. A pet keeps it when the battle logic replaces its unit. */
export type ViewId = number | string;

export interface RoleEnter {
  id: ViewId;
  sid: number;
  skinId: number;
  fashionId: number;
  /** 0: the player's own side, or the attacker's in a replay. 1: the opposite side. */
  teamId: number;
  /** 1: faces right. */
  dir: number;
  hero: boolean;
  hp: number;
  maxHp: number;
  x: number;
  y: number;
  modelScale: number;
  hideHp: boolean;
  hpBarType: number;
  /** Number of gloops that wait behind this one. */
  hpCount: number;
  isAssistor: boolean;
  isActor: boolean;
  wingGroupId: number;
  wingSeniorId: number;
  mountId: number;
}

export interface RoleUpdate {
  id: ViewId;
  evt:
    | "Prop"
    | "Move"
    | "StopMove"
    | "Attack"
    | "Skill"
    | "Hitted"
    | "Healed"
    | "Transfiguration"
    | "Fly"
    | "Back"
    | "Words"
    | "Wing"
    | "Mount";
  x?: number;
  time?: number;
  hp?: number;
  maxHp?: number;
  dhp?: Change;
  dmaxHp?: Change;
  dmg?: number;
  maxDmg?: number;
  ddmg?: Change;
  isAssistor?: boolean;
  skinId?: string;
  /** Unit ID of the battle logic, never the ID in the view. */
  target?: number;
  interval?: number;
  skillId?: string;
  skillIdx?: number;
  scale?: number;
  uniqueID?: string;
  repeatCnt?: number;
  isCall?: boolean;
  stageId?: number;
  height?: number;
  distance?: number;
  info?: { info: "words"; content: string; type: string };
  wingGroupId?: number;
  wingSeniorGroupId?: number;
  mountId?: number;
  /**
   * Whether a tester triggered the hit. There is no real fight then, so the hit itself has to reduce the
   * health.
   */
  _test?: boolean;
}

export interface RoleOut {
  id: ViewId;
  hp: 0;
  isAssistor?: boolean;
  /** Coins dropped by a defeated enemy. */
  coin?: number;
}

interface Payloads {
  RoleEnter: RoleEnter;
  RoleUpdate: RoleUpdate;
  RoleOut: RoleOut;
  EffectOut: { uniqueID: string; skinId: string };
  ShowDmgHandler: { id: ViewId; show: boolean };
  Clear: Record<string, never>;
}

/** Messages from a `FightPlayerClass` to its view. */
export type FightMessage = {
  [Kind in keyof Payloads]: {
    m: Kind;
    a: Payloads[Kind];
    /** Frame at which the message is due, as counted by `FightPlayerClass`. */
    f?: number;
    /** Whether `push` delivers the message even while the fight is paused or stopped. */
    imd?: boolean;
  };
}[keyof Payloads];
