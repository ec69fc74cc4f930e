import type { Node } from "#engine/node";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { createEventNames, type EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { FightMessage } from "./fight_messages";

/** Damage dealt, damage taken or healing of a gloop. */
export interface GloopAmount {
  teamId: number;
  gloopId: number;
  value: number;
}

interface Health {
  hp: number;
  maxHp: number;
}

/** Events on the common bus between the fight, its HUD and the hall. */
export const FightEventType = createEventNames(
  class {
    Notice_startMoveBg: EventName<[value?: unknown]>;
    Notice_stopMoveBg: EventName;
    Notice_startShark: EventName<[id: number]>;
    Notice_loadBgSkin: EventName<[skin: string, keep: number, done: () => void]>;
    Notice_removeBgSkin: EventName<[skin: string]>;
    Notice_setBgSkin: EventName<[skin: string]>;
    Notice_setRate: EventName<[rate: number]>;
    Notice_moveBgBy: EventName<[distance: number]>;
    FIGHT_DEBUG_RES_LOADED: EventName<[percent: number]>;
    BEGIN: EventName<[stage: FieldStateConfig, duration: number]> = "FIGHT_BEGIIN";
    USE_SKILL: EventName<[skillId: number]> = "FIGHT_USE_SKILL";
    SKILL_USED: EventName<[team: number, unitSid: number, skillId: number]> = "FIGHT_SKILL_USED";
    ADD_SKILL: EventName<[skillId: number]> = "FIGHT_ADD_SKILL";
    REMOVE_SKILL: EventName<[skillId: number]> = "FIGHT_REMOVE_SKILL";
    EQUIP_MOUNT: EventName<[seniorMountId: number]> = "FIGHT_EQUIP_MOUNT";
    ADD_PARTNER: EventName<[partnerId: number]> = "FIGHT_ADD_PARTNER";
    REMOVE_PARTNER: EventName<[partnerId: number]> = "FIGHT_REMOVE_PARTNER";
    SKILL_COOLDOWN: EventName<
      [skillId: number, cooldown: number, duration: number, team: number, unitId: number]
    > = "FIGHT_SKILL_COOLDOWN";
    CHANGE_SKILL_CD: EventName<[skillId: number, change: number, team: number, unitId: number]> =
      "FIGHT_CHANGE_CD";
    AUTO_SKILL: EventName<[on: boolean]> = "FIGHT_AUTO_SKILL";
    END: EventName<
      [reason: number, next: FieldStateConfig | undefined, heroSkin?: number, bossSkin?: number | ""]
    > = "FIGHT_END";
    ADD_PLAYER: EventName<[x: number, speed: number, fieldX?: number]> = "FIGHT_ADD_PLAYER";
    PLAYER_MOVE: EventName = "FIGHT_PLAYER_MOVE";
    PLAYER_MOVE_IN_FIGHT: EventName<[speed: number]> = "FIGHT_PLAYER_MOVE2";
    PLAYER_NODE: EventName<[node: Node | null]> = "FIGHT_PLAYER_NODE";
    REFRESH_CD: EventName = "FIGHT_REFRESH_CD";
    PREPARE: EventName<[ready: (index: number) => void, index: number, stage: FieldStateConfig | undefined]> =
      "FIGHT_PREPARE";
    ASSETS_RELEASED: EventName<[paths: string[]]> = "FIGHT_ASSETS_RELEASED";
    ASSET_LOADED: EventName<[path: string, type: string]> = "FIGHT_ASSET_LOADED";
    ADD_ROLE: EventName;
    ENEMY_DEAD: EventName;
    ROLE_DEAD: EventName<[unitSid: number, team?: number]>;
    FLY_COIN: EventName<[coins: { num?: number; pos: unknown }]>;
    COIN_BOSS_HP_CHANGE: EventName<[health: Health]>;
    LAMP_BOSS_HP_CHANGE: EventName<[health: Health & { fightLv: number }]>;
    TOURNAMENT_HP_CHANGE: EventName<[health: Health]>;
    GUILD_BOSS_DAMAGED: EventName<[damage: number]>;
    ARENA_PVP_HP_CHANGE: EventName<[health: Health & { teamId?: number; fightLv?: number }]>;
    WEST_JOURNEY_HP_CHANGE: EventName<[health: Health & { id: number }]>;
    WEST_JOURNEY_FIGHT_ROUND: EventName;
    ARENA_PVP_DAMAGE: EventName<[figure: GloopAmount]>;
    ARENA_PVP_BEAR_DMG: EventName<[figure: GloopAmount]>;
    ARENA_PVP_RECOVER_HP: EventName<[figure: GloopAmount]>;
    DEBUG_FIGHT_DAMAGE: EventName<
      [figure: { gloopId: number; value: number; fightType?: number; skillId?: number }]
    >;
    DEBUG_FIGHT_BEAR_DMG: EventName<[figure: { gloopId: number; value: number; fightType?: number }]>;
    DEBUG_FIGHT_RECOVER_HP: EventName<[figure: { gloopId: number; value: number }]>;
    DEBUG_FIGHT_RESET: EventName;
    DEBUG_FIGHT_CLOSE: EventName;
    DEBUG_REFRESH_VIEW: EventName;
    FIGHT_PLAY_DATA_END: EventName<[fightType: number | undefined]>;
    FIGHT_PLAY_ROUND_END: EventName<[value: unknown]>;
    MOUNT_FIGHT_ROUND: EventName;
  },
);

/** Events on the bus between a `FightPlayerClass` and its view. */
export const FightClientEvent = createEventNames(
  class {
    FightMessage: EventName<[message: FightMessage]>;
    /** Sent on the common bus, because the HUD doesn't know the fight player. */
    PauseStateChange: EventName<[paused: boolean]>;
  },
);

// Never merge these events: tasks count every defeated enemy, and the screen of a duel every unit that
// enters.
Notifier.setThrottlesFilter(FightEventType.ENEMY_DEAD, true);
Notifier.setThrottlesFilter(FightEventType.ADD_ROLE, true);
