import type { EventName } from "#scripts/client_core/events/event";
import type { Change, RoleUpdate } from "./fight_messages";

interface Health {
  dhp?: Change;
  dmaxHp?: Change;
  ddmg?: Change;
  dmg?: number;
  maxDmg?: number;
}

/** What a role tells those who show it, on its own bus. */
export const RoleEvent = {
  RoleHp: "RoleHp" as EventName<[health: Health]>,
  RoleHitted: "RoleHitted" as EventName<[role: unknown]>,
  RolePox: "RolePox" as EventName<[place: { x?: number; y?: number }]>,
  RoleMove: "RoleMove" as EventName<[move: { x: number; time: number }]>,
  RoleStopMove: "RoleStopMove" as EventName<[place: { x: number }]>,
  RoleSkill: "RoleSkill" as EventName<[skill: { type: string; time: number }]>,
  RoleTrans: "RoleTrans" as EventName<[change: RoleUpdate]>,
  RoleFly: "RoleFly" as EventName<[flight: RoleUpdate]>,
  RoleBack: "RoleBack" as EventName<[push: RoleUpdate]>,
  RoleShowWords: "RoleShowWords" as EventName<[words: RoleUpdate]>,
  RoleWingChange: "RoleWingChange" as EventName<[]>,
  RoleMountChange: "RoleMountChange" as EventName<[]>,
  RoleDmgHandler: "RoleDmgHandler" as EventName<[shield: Health]>,
  /** The role's figure is there. */
  RoleCompLoaded: "RoleCompLoaded" as EventName<[]>,
} as const;
