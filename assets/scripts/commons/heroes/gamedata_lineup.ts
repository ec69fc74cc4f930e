import { GameClient } from "#scripts/battle/client/game_client";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { Key } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequest } from "#scripts/protocol/send_request";
import { GameDataRole } from "./gamedata_role";

const { MainFieldType, TournamentType, WestJourney, WorldBossType, MountType, SpecialAssistanceGloopId } =
  AppConst;
const { ArenaPVPType, DomainFight, GuildGVGType, FarmStealType } = AppConst;

/** Types of fights in which the whole line-up fights, not only its first gloop. */
const TROOP_FIGHTS: readonly number[] = [ArenaPVPType, DomainFight, GuildGVGType, FarmStealType];

/** Slots of fighters (`top`) and supporters (`aid`) in line-ups of six. */
const LINEUP_SLOTS = { top: [0, 1, 2], aid: [3, 4, 5] };
/** Slots of fighters and supporters in the line-up for the journey. */
const JOURNEY_SLOTS = { top: [0, 3, 5], aid: [1, 2, 4] };

/** Whether optimizing a line-up also adds gloops that the player hasn't chosen. */
export enum LineUpOperatingEnum {
  autoComplete = 0,
  noComplete = 1,
}

/** Reasons why `setHeroes` sent nothing. */
export enum LineUpRefusal {
  Empty = 1,
  Unchanged = 2,
}

const getRunners = () => getFeature("run_championship_rank_data").upRunRoles;

/** Line-ups by type of fight. Each lists gloop IDs by slot, with 0 for an empty slot. */
export class GameDataLineupClass {
  /** Gloop IDs by slot in the open line-up window, with 0 for an empty slot. */
  selectList: number[] = [];
  selectedFightType = 0;
  operatingParam = LineUpOperatingEnum.autoComplete;

  init() {
    register_handler("GamePlayer", "LineupMgr", this.handleLineUpChange);
  }

  /** Returns the saved line-up, or a default one. The caller may change the array. */
  getLineByType(type: number): number[] {
    const saved = this.getSavedLineup(type);
    if (saved.length > 0) return saved;
    if (type === WestJourney) return [0, SpecialAssistanceGloopId, 0, 0, 0, 0];
    if (type === WorldBossType || type === MountType) return [];
    const mainLine = this.getSavedLineup(MainFieldType);
    return mainLine.length > 0 ? mainLine : [FIRST_GLOOP_ID];
  }

  /** Returns what the fight shows: the IDs of the gloops, or the `RoleID` of the fashions that they wear. */
  getArrayLineByType(type: number) {
    const gloops = type === TournamentType ? getRunners() : this.getLineByType(type);
    const fighting = type === TournamentType || this.isMultiTroop(type) ? gloops : gloops.slice(0, 1);
    return fighting.map((id) => GameDataRole.getSelfViewRoleId(id));
  }

  /**
   * Number of slots that the player has unlocked by progress in the main line, but at least the length of the
   * current line-up.
   */
  getSlotCount(type: number = MainFieldType) {
    const progress = GameDataPlayer.getGamePlayer().MaxProgress || 0;
    const rows = ConfigLoad.LineupConfigData.getArray();
    const lockedIndex = rows.findIndex((row) => progress <= Number(row.UnlockCondition.split(":")[1]));
    const unlockedCount = lockedIndex < 0 ? rows.length : lockedIndex;
    return Math.max(1 + unlockedCount, this.getLineByType(type).length);
  }

  /** Text that says what unlocks a slot of the main line. */
  getLockText(slot: number) {
    return ConfigLoad.LineupConfigData.getOne(slot + 1)?.Desc ?? "i18n_1004";
  }

  getLineUpTypeIdxByType(type: number, part: string): readonly number[] {
    const slots = type === WestJourney ? JOURNEY_SLOTS : LINEUP_SLOTS;
    return part === "top" ? slots.top : slots.aid;
  }

  isMultiTroop(type: number) {
    return type === MainFieldType ? Boolean(SystemInfo.openMainLineMultRole) : TROOP_FIGHTS.includes(type);
  }

  isInTroop(id: number, type: number = MainFieldType) {
    const lineup = this.getLineByType(type);
    return SystemInfo.openMainLineMultRole ? lineup.includes(id) : lineup[0] === id;
  }

  /** Saves a line-up. `GAME_DATA_ROLE_BATTLE` reports success; a return value says why nothing was sent. */
  setHeroes(ids: readonly number[], type: number): LineUpRefusal | undefined {
    if (ids.length === 0) return LineUpRefusal.Empty;
    const saved = this.getLineByType(type);
    if (ids.length === saved.length && ids.every((id, slot) => id === saved[slot]))
      return LineUpRefusal.Unchanged;
    void sendRequest("SetBattleLineup", { Type: type, BlopIds: ids.join(",") });
    return undefined;
  }

  /**
   * Reports that a line-up has changed, and restarts the fight if it is that of the main line. Also called
   * when one of the main line's gloops changes its fashion.
   */
  handleLineUpChange = (_holder: unknown, key: Key) => {
    const type = Number(key);
    if (type === MainFieldType) restartMainLine();
    Notifier.trigger(GameEventType.GAME_DATA_ROLE_BATTLE, type);
  };

  showSelectWindow(type: number = MainFieldType) {
    openWindow("select_heroes_window", { fieldType: type });
  }

  private getSavedLineup(type: number): number[] {
    return GameDataPlayer.getGamePlayer().LineupMgr.get(type)?.GloopIds.values().map(Number) ?? [];
  }
}

function restartMainLine() {
  const multiRole = SystemInfo.openMainLineMultRole;
  const command = multiRole
    ? ["main_fight_multiple_roles"]
    : ["switch_fight", MainFieldType, null, null, multiRole];
  GameClient.doConsoleCommand(command);
}

export const GameDataLineup = new GameDataLineupClass();

bus.setModule("gamedata_lineup", GameDataLineup);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_lineup: GameDataLineupClass;
  }
}
