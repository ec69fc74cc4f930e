import type { Node } from "#engine/node";
import type { FieldStateConfig } from "#scripts/battle/facts/battle_rows";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

interface PvpFigure {
  teamId: number;
  gloopId: number;
  value: number;
}

interface Health {
  hp: number;
  maxHp: number;
}

/** What each event of the fight carries. */
interface FightEventArgs {
  Notice_startMoveBg: [value?: unknown];
  Notice_stopMoveBg: [];
  Notice_startShark: [id: number];
  Notice_loadBgSkin: [skin: string, keep: number, done: () => void];
  Notice_removeBgSkin: [skin: string];
  Notice_setBgSkin: [skin: string];
  Notice_setRate: [rate: number];
  Notice_moveBgBy: [distance: number];
  FIGHT_DEBUG_RES_LOADED: [percent: number];
  BEGIN: [stage: FieldStateConfig, duration: number];
  USE_SKILL: [skillId: number];
  SKILL_USED: [team: number, unitSid: number, skillId: number];
  ADD_SKILL: [skillId: number];
  REMOVE_SKILL: [skillId: number];
  EQUIP_MOUNT: [seniorMountId: number];
  ADD_PARTNER: [partnerId: number];
  REMOVE_PARTNER: [partnerId: number];
  SKILL_COOLDOWN: [skillId: number, cooldown: number, duration: number, team: number, unitId: number];
  CHANGE_SKILL_CD: [skillId: number, change: number, team: number, unitId: number];
  AUTO_SKILL: [on: boolean];
  END: [reason: number, next: FieldStateConfig | undefined, heroSkin?: number, bossSkin?: number | ""];
  ADD_PLAYER: [x: number, speed: number, fieldX?: number];
  PLAYER_MOVE: [];
  PLAYER_MOVE_IN_FIGHT: [speed: number];
  PLAYER_NODE: [node: Node | null];
  REFRESH_CD: [];
  PREPARE: [ready: (index: number) => void, index: number, stage: FieldStateConfig | undefined];
  ASSETS_RELEASED: [paths: string[]];
  ASSET_LOADED: [path: string, type: string];
  ADD_ROLE: [];
  ENEMY_DEAD: [];
  ROLE_DEAD: [unitSid: number, team?: number];
  FLY_COIN: [coins: { num?: number; pos: unknown }];
  COIN_BOSS_HP_CHANGE: [health: Health];
  LAMP_BOSS_HP_CHANGE: [health: Health & { fightLv: number }];
  TOURNAMENT_HP_CHANGE: [health: Health];
  GUILD_BOSS_DAMAGED: [damage: number];
  ARENA_PVP_HP_CHANGE: [health: Health & { teamId?: number; fightLv?: number }];
  WEST_JOURNEY_HP_CHANGE: [health: Health & { id: number }];
  WEST_JOURNEY_FIGHT_ROUND: [];
  ARENA_PVP_DAMAGE: [figure: PvpFigure];
  ARENA_PVP_BEAR_DMG: [figure: PvpFigure];
  ARENA_PVP_RECOVER_HP: [figure: PvpFigure];
  DEBUG_FIGHT_DAMAGE: [figure: { gloopId: number; value: number; fightType?: number; skillId?: number }];
  DEBUG_FIGHT_BEAR_DMG: [figure: { gloopId: number; value: number; fightType?: number }];
  DEBUG_FIGHT_RECOVER_HP: [figure: { gloopId: number; value: number }];
  DEBUG_FIGHT_RESET: [];
  DEBUG_FIGHT_CLOSE: [];
  DEBUG_REFRESH_VIEW: [];
  FIGHT_PLAY_DATA_END: [fightType: number | undefined];
  FIGHT_PLAY_ROUND_END: [value: unknown];
  MOUNT_FIGHT_ROUND: [];
}

/** Those that do not travel under their own name. */
const otherNames: Partial<Record<keyof FightEventArgs, string>> = {
  BEGIN: "FIGHT_BEGIIN",
  USE_SKILL: "FIGHT_USE_SKILL",
  SKILL_USED: "FIGHT_SKILL_USED",
  ADD_SKILL: "FIGHT_ADD_SKILL",
  REMOVE_SKILL: "FIGHT_REMOVE_SKILL",
  EQUIP_MOUNT: "FIGHT_EQUIP_MOUNT",
  ADD_PARTNER: "FIGHT_ADD_PARTNER",
  REMOVE_PARTNER: "FIGHT_REMOVE_PARTNER",
  SKILL_COOLDOWN: "FIGHT_SKILL_COOLDOWN",
  CHANGE_SKILL_CD: "FIGHT_CHANGE_CD",
  AUTO_SKILL: "FIGHT_AUTO_SKILL",
  END: "FIGHT_END",
  ADD_PLAYER: "FIGHT_ADD_PLAYER",
  PLAYER_MOVE: "FIGHT_PLAYER_MOVE",
  PLAYER_MOVE_IN_FIGHT: "FIGHT_PLAYER_MOVE2",
  PLAYER_NODE: "FIGHT_PLAYER_NODE",
  REFRESH_CD: "FIGHT_REFRESH_CD",
  PREPARE: "FIGHT_PREPARE",
  ASSETS_RELEASED: "FIGHT_ASSETS_RELEASED",
  ASSET_LOADED: "FIGHT_ASSET_LOADED",
};

const names: readonly (keyof FightEventArgs)[] = [
  "Notice_startMoveBg",
  "Notice_stopMoveBg",
  "Notice_startShark",
  "Notice_loadBgSkin",
  "Notice_removeBgSkin",
  "Notice_setBgSkin",
  "Notice_setRate",
  "Notice_moveBgBy",
  "FIGHT_DEBUG_RES_LOADED",
  "BEGIN",
  "USE_SKILL",
  "SKILL_USED",
  "ADD_SKILL",
  "REMOVE_SKILL",
  "EQUIP_MOUNT",
  "ADD_PARTNER",
  "REMOVE_PARTNER",
  "SKILL_COOLDOWN",
  "CHANGE_SKILL_CD",
  "AUTO_SKILL",
  "END",
  "ADD_PLAYER",
  "PLAYER_MOVE",
  "PLAYER_MOVE_IN_FIGHT",
  "PLAYER_NODE",
  "REFRESH_CD",
  "PREPARE",
  "ASSETS_RELEASED",
  "ASSET_LOADED",
  "ADD_ROLE",
  "ENEMY_DEAD",
  "ROLE_DEAD",
  "FLY_COIN",
  "COIN_BOSS_HP_CHANGE",
  "LAMP_BOSS_HP_CHANGE",
  "TOURNAMENT_HP_CHANGE",
  "GUILD_BOSS_DAMAGED",
  "ARENA_PVP_HP_CHANGE",
  "WEST_JOURNEY_HP_CHANGE",
  "WEST_JOURNEY_FIGHT_ROUND",
  "ARENA_PVP_DAMAGE",
  "ARENA_PVP_BEAR_DMG",
  "ARENA_PVP_RECOVER_HP",
  "DEBUG_FIGHT_DAMAGE",
  "DEBUG_FIGHT_BEAR_DMG",
  "DEBUG_FIGHT_RECOVER_HP",
  "DEBUG_FIGHT_RESET",
  "DEBUG_FIGHT_CLOSE",
  "DEBUG_REFRESH_VIEW",
  "FIGHT_PLAY_DATA_END",
  "FIGHT_PLAY_ROUND_END",
  "MOUNT_FIGHT_ROUND",
];

/** Names on the bus for everything that the fight, its HUD and the hall tell each other. */
export const FightEventType = Object.fromEntries(names.map((name) => [name, otherNames[name] ?? name])) as {
  readonly [Name in keyof FightEventArgs]: EventName<FightEventArgs[Name]>;
};

/** On the bus of a fight's player and its view. */
export const FightClientEvent = {
  FightMessage: "FightMessage" as EventName<[message: import("./fight_messages").FightMessage]>,
  /** Travels on the common bus: the HUD has no player of its own. */
  PauseStateChange: "PauseStateChange" as EventName<[paused: boolean]>,
} as const;

// Each single one counts: tasks are done by counting the fallen.
Notifier.setThrottlesFilter(FightEventType.ENEMY_DEAD, true);
Notifier.setThrottlesFilter(FightEventType.ADD_ROLE, true);
