import { createEventNames, type EventName } from "#scripts/client_core/events/event";
import type { RoleUpdate } from "./fight_messages";

type Health = Pick<RoleUpdate, "dhp" | "dmaxHp" | "ddmg" | "dmg" | "maxDmg">;

/** Events of a role, on its own bus. */
export const RoleEvent = createEventNames(
  class {
    RoleHp: EventName<[health: Health]>;
    RoleHitted: EventName<[role: unknown]>;
    RolePox: EventName<[place: { x?: number; y?: number }]>;
    RoleMove: EventName<[move: { x: number; time: number }]>;
    RoleStopMove: EventName<[place: { x: number }]>;
    RoleSkill: EventName<[skill: { type: string; time: number }]>;
    RoleTrans: EventName<[change: RoleUpdate]>;
    RoleFly: EventName<[flight: RoleUpdate]>;
    RoleBack: EventName<[push: RoleUpdate]>;
    RoleShowWords: EventName<[words: RoleUpdate]>;
    RoleWingChange: EventName;
    RoleMountChange: EventName;
    RoleDmgHandler: EventName<[shield: Health]>;
    /** The role's figure has loaded. */
    RoleCompLoaded: EventName;
  },
);
