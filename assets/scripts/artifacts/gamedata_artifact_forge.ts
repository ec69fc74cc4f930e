import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { DRAWS_TO_EXTRA_ROW } from "#scripts/game_data/rules/draw_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { type JumpExtra, JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { watchWindow } from "#scripts/global/windows/watch_window";
import { sendRequest } from "#scripts/protocol/send_request";

const WINDOW_NAME = "artifact_forge_window";

/** Row of `GlobalConfigData`: number of senior draws that guarantee a legendary or better artifact. */
const SENIOR_GUARANTEE_ROW = 5022;
/** Row of `GlobalConfigData`: item ID of the ticket for a normal draw. */
const NORMAL_TICKET_ROW = 5024;
/** Row of `GlobalConfigData`: item ID of the ticket for a senior draw. */
const SENIOR_TICKET_ROW = 5025;

/** Safety margin, in milliseconds, that is added to the time of the next free draw. */
const SAFETY_MARGIN_MS = 100;

@regSysConfig("GamedataArtifactForge")
class ForgeSettings {
  /** 0 disables the forge. */
  showDrawArtifact = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ForgeSettings {}
}

const getSetting = (id: number) => ConfigLoad.GlobalConfigData.getInt(id);

/** The forge, where artifacts are drawn. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features know the forge by its class
export default class GamedataArtifactForge {
  static readonly norId = 1;
  static readonly senId = 2;
  /** Milliseconds until the badge is checked again; 0 if no check is scheduled. */
  static redTimeout = 0;
  static isFree = RedDotState.None;

  static init() {
    const refresh = () => GamedataArtifactForge.updateRedDotState();
    const notify = () => Notifier.trigger(GameEventType.ARTIFACT_DRAW_CNT);
    register_handler("GameArtifactManager", "ArtifactExtra", notify);
    register_handler("GameArtifactManager", "ArtifactDraw", () => {
      refresh();
      notify();
    });
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, refresh, GamedataArtifactForge);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, refresh, GamedataArtifactForge);
    JumpModule.registerTarget(JumpTarget.ArtifactForge, GamedataArtifactForge);
  }

  static getManager() {
    return GameDataPlayer.getGamePlayer().ArtifactManager;
  }

  static getArtifactDraw() {
    return GamedataArtifactForge.getManager().ArtifactDraw;
  }

  static getArtifactExtra() {
    return GamedataArtifactForge.getManager().ArtifactExtra;
  }

  static getDrawInfo(drawType: number) {
    return GamedataArtifactForge.getArtifactDraw().get(drawType);
  }

  /** Item ID of the ticket for a draw. */
  static getDrawCost(drawType: number) {
    return getSetting(drawType === GamedataArtifactForge.norId ? NORMAL_TICKET_ROW : SENIOR_TICKET_ROW);
  }

  /** Number of draws, normal or senior, that earn an extra draw. */
  static getNorMinimum() {
    return getSetting(DRAWS_TO_EXTRA_ROW);
  }

  /**
   * Number of senior draws without a legendary or better artifact, after which the next draw is guaranteed to
   * give one.
   */
  static getSenMinimum() {
    return getSetting(SENIOR_GUARANTEE_ROW);
  }

  static getArtifactOpen() {
    return SystemInfo.showDrawArtifact;
  }

  static drawArtifact(drawType: number, count = 1) {
    return holdPopupsDuring(sendRequest("ArtifactDraw", { DrawType: drawType, DrawCount: count }));
  }

  static getExtraReward() {
    return holdPopupsDuring(sendRequest("ArtifactExtraReward"));
  }

  // Badge

  static isRed() {
    return GamedataArtifactForge.isFree;
  }

  /** Checks whether the free draw is available, and schedules the next check. */
  static updateRedDotState() {
    const forge = GamedataArtifactForge;
    scheduler.unschedule(forge, forge.updateRedDotState);
    forge.redTimeout = 0;
    forge.isFree = RedDotState.None;
    const isOpen = SystemLock.isUnlock(SystemTargetType.ARTIFACT) && Boolean(forge.getArtifactOpen());
    const info = isOpen ? forge.getDrawInfo(forge.norId) : undefined;
    const secondsLeft = info ? (info.NextFreeTime || 0) - ServerTime.getServerTime() : 0;
    if (info && secondsLeft <= 0) forge.isFree = RedDotState.Red;
    Notifier.trigger(GameEventType.ARTIFACT_FORGE_FREE);
    if (secondsLeft <= 0) return;
    forge.redTimeout = Math.max(TIME_ONE_SEC * secondsLeft + SAFETY_MARGIN_MS, TIME_ONE_SEC);
    scheduler.once(forge, forge.updateRedDotState, forge.redTimeout / TIME_ONE_SEC);
  }

  // Opening the forge

  /** Whether the forge is open. If not, shows the reason. */
  static isCanOpenArtifactForgeWindow() {
    if (!GamedataArtifactForge.getArtifactOpen()) {
      GF.showTip("i18n_912");
      return false;
    }
    if (SystemLock.isUnlock(SystemTargetType.ARTIFACT)) return true;
    GF.showTip(SystemLock.getDesc(SystemTargetType.ARTIFACT));
    return false;
  }

  static tryOpenArtifactForgeWindow(page = 0) {
    if (GamedataArtifactForge.isCanOpenArtifactForgeWindow()) openWindow(WINDOW_NAME, { idx: page });
  }

  static onHandleJump(data: unknown, extra: JumpExtra = {}) {
    if (!GamedataArtifactForge.isCanOpenArtifactForgeWindow()) return extra.onJumpCheck?.(1);
    extra.onJumpCheck?.(0);
    watchWindow(WINDOW_NAME, extra);
    openWindow(WINDOW_NAME, { idx: (data as { pIndex?: number } | undefined)?.pIndex ?? 0 });
  }
}

bus.setModule("gamedata_artifact_forge", GamedataArtifactForge);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_artifact_forge: typeof GamedataArtifactForge;
  }
}
