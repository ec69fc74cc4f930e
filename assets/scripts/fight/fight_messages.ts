/** How a number over a role came about. */
export type ChangeKind = "" | "luckyCrit" | "crit" | "bleed" | "block" | "heal" | "dmgHandler";

export interface Change {
  value: number;
  info: ChangeKind;
}

export const NO_CHANGE: Change = { value: 0, info: "" };

/** A unit's id in the view. A partner keeps its own when the logic replaces its unit. */
export type ViewId = number | string;

export interface RoleEnter {
  id: ViewId;
  sid: number;
  skinId: number;
  fashionId: number;
  /** 0 the own side, 1 the other one. */
  teamId: number;
  /** 1 looks to the right. */
  dir: number;
  hero: boolean;
  hp: number;
  maxHp: number;
  x: number;
  y: number;
  modelScale: number;
  hideHp: boolean;
  hpBarType: number;
  /** Gloops that still wait behind this one. */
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
  /** The logic's own number of a unit, never its id in the view. */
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
  /** No fight stands behind this: the blow takes the health by itself. */
  _test?: boolean;
}

export interface RoleOut {
  id: ViewId;
  hp: 0;
  isAssistor?: boolean;
  /** Coins that a fallen enemy drops. */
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

/** What a fight's player tells the view. */
export type FightMessage = {
  [Kind in keyof Payloads]: {
    m: Kind;
    a: Payloads[Kind];
    /** The player's frame at which it is due. */
    f?: number;
    /** Delivered and applied at once, whatever waits before it. */
    imd?: boolean;
  };
}[keyof Payloads];
