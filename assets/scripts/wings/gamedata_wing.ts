import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { type JumpExtra, JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { watchWindow } from "#scripts/global/windows/watch_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { WingFigures } from "./wing_figures";

@regSysConfig("GameDataWing")
class WingSettings {
  /** Whether gloops have a slot for wings. */
  Wing = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends WingSettings {}
}

/** Row of `GlobalConfigData` that enables the window with senior wings. */
const SENIOR_WINDOW_ROW = 12086;
const DRAW_WINDOW_NAME = "wing_draw_window";
/** ID of the wing draw among the shop's special offers. */
const DRAW_ID = 4;

/** Wings, of which each gloop can wear one pair. A senior wing can be attached to them. */
export class GameDataWingClass extends WingFigures {
  /** ID of the wing that is selected in the open list of wings. */
  private showingGroupId = 0;

  override init() {
    super.init();
    const sortAndNotify = () => {
      this.sortData();
      Notifier.trigger(GameEventType.ROLE_WING_UPDATE);
    };
    const notifySeniorWingsChanged = () => Notifier.trigger(GameEventType.WING_SENNIOR_DATA_UPDATE);
    register_handler("GameWingsManager", "Wings", sortAndNotify);
    register_handler("GameWingsManager", "WingToGloop", sortAndNotify);
    register_handler("GameWingsManager", "WingsDraw", () => Notifier.trigger(GameEventType.WING_DRAW_UPDATE));
    register_handler("GameWingsManager", "SeniorWings", notifySeniorWingsChanged);
    register_handler("GameWingsManager", "SeniorWingToWing", notifySeniorWingsChanged);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    // Check the badges again, because the player may have fragments long before gloops can wear wings.
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.checkBadges, this);
    JumpModule.registerTarget(JumpTarget.WingDraw, this);
  }

  private checkBadges() {
    RedDotSystem.getInstance().checkJuniorWing();
    RedDotSystem.getInstance().checkSeniorWing();
  }

  /** Reads the wings again, because the tables can load after the player's record. */
  override onConfigLoaded(tables: LoadedTables) {
    super.onConfigLoaded(tables);
    this.initData();
  }

  getShowingGroupId() {
    return this.showingGroupId;
  }

  setShowingGroupId(group: number) {
    this.showingGroupId = group;
  }

  // Requests, which return whether they succeeded. `wingId` is the ID of the table row for the wing's level.

  wear(wingId: number, gloopId: number) {
    return confirmSuccess(
      sendRequestOnce("WingWear", { WingId: wingId, GloopId: gloopId }),
      () => "i18n_1018",
    );
  }

  unwear(wingId: number) {
    return confirmSuccess(sendRequestOnce("WingUnwear", { WingId: wingId }), () => "i18n_1019");
  }

  /**
   * Gives a gloop this wing. Takes off the gloop's own wing, if any. `oldGloopId` is the gloop that still
   * wears this wing, or 0.
   */
  replace(wingId: number, targetGloopId: number, oldGloopId: number) {
    const gloops = { TargetGloopId: targetGloopId, OldGloopId: oldGloopId };
    return confirmSuccess(
      sendRequestOnce("WingReplace", { WingId: wingId, ...gloops }),
      () => "i18n_833i18n_12058",
    );
  }

  /** Unlocks the wing, or raises its level. */
  upgrade(wingId: number) {
    return confirmSuccess(
      sendRequestOnce("WingUpgrade", { WingId: wingId }),
      ({ IsUpgrade }) => `${IsUpgrade === 1 ? "i18n_10420" : "i18n_18"}i18n_12058`,
    );
  }

  // Windows

  openWingWindow(gloopId: number) {
    const groupId = this.WingsManager.GloopToWing.get(gloopId) || this.getFirstWingId();
    this.setShowingGroupId(groupId);
    const isNew = ConfigLoad.GlobalConfigData.getInt(SENIOR_WINDOW_ROW) === 1;
    openWindow(isNew ? "personal_wing_new_window" : "personal_wing_window", { gloopId, groupId });
  }

  /** Whether the draw window can be opened. If not, shows the reason. */
  isCanOpenDrawWindow() {
    const isEnabled = GF.bFuncOpen(GlobalCfgId.WINGS);
    if (isEnabled && SystemLock.isUnlock(SystemTargetType.Wing)) return true;
    GF.showTip(isEnabled ? SystemLock.getDesc(SystemTargetType.Wing) : "i18n_912");
    return false;
  }

  tryOpenDrawWindow(drawId = DRAW_ID) {
    if (this.isCanOpenDrawWindow()) openWindow(DRAW_WINDOW_NAME, drawId);
  }

  onHandleJump(data: unknown, extra: JumpExtra = {}) {
    if (!this.isCanOpenDrawWindow()) return extra.onJumpCheck?.(1);
    extra.onJumpCheck?.(0);
    watchWindow(DRAW_WINDOW_NAME, extra);
    openWindow(DRAW_WINDOW_NAME, (data as { drawId?: number } | undefined)?.drawId ?? DRAW_ID);
  }
}

async function confirmSuccess<WingResponse extends { Code?: number }>(
  request: Promise<WingResponse | undefined>,
  tip: (response: WingResponse) => string,
) {
  const response = await request;
  if (!response || response.Code) return false;
  GF.showTip(tip(response));
  return true;
}

export const GameDataWing = new GameDataWingClass();

bus.setModule("GameDataWing", GameDataWing);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataWing: GameDataWingClass;
  }
}
