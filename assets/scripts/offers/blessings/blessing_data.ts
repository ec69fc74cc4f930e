import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";

/** The blessings in the order of their cells, with their ad placements and icons. */
export const blessings = [
  { id: 2, placement: FUNCID.BLESSING_ATTACK, icon: "images/hall/upgrade/attack" },
  { id: 3, placement: FUNCID.BLESSING_CHILL_DOWN, icon: "images/hall/upgrade/skill_cd" },
  { id: 1, placement: FUNCID.BLESSING_RICHES, icon: "images/hall/upgrade/coin_addition" },
];

export const findBlessing = (id: number) => GameDataPlayer.getGamePlayer().BlessMgr.CurrBless.get(id);
export const isBlessingActive = (id: number) =>
  (findBlessing(id)?.ExpireTime ?? 0) > ServerTime.getServerTime();
/** Whether the player owns the permanent blessings. */
export const hasPermanentBlessings = () => GameDataPlayer.getItem(Const.ITEMS.AUTO_BLESSING) !== undefined;

/**
 * Whether the player hasn't claimed the blessing yet today. The first claim of a day needs no ad. Days begin
 * at the daily reset, not at midnight.
 */
export function isFreeToday(id: number) {
  const dayStart = TimeUtils.getResetTimeStamp() - TIME_ONE_DAY_MSEC;
  return (findBlessing(id)?.GetTime ?? 0) * 1000 < dayStart;
}

class BlessingDataClass {
  constructor() {
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  /** Whether a free blessing can be claimed. */
  isBlessingRed() {
    if (!SystemLock.isUnlock(SystemTargetType.BLESSING_ICON) || hasPermanentBlessings()) return false;
    return blessings.some(({ id }) => !isBlessingActive(id) && isFreeToday(id));
  }

  /** Whether no blessing is active although the player could get one without watching an ad. */
  isBlessingAvailable() {
    if (!SystemLock.isUnlock(SystemTargetType.BLESSING_ICON) || hasPermanentBlessings()) return false;
    if (blessings.some(({ id }) => isBlessingActive(id))) return false;
    return ButtonEventInterface.bActivitedFreeAD() || this.isBlessingRed();
  }

  collectWindow() {
    registerLoginPopup(
      "blessing",
      () => this.isBlessingRed(),
      () => openWindow("blessing_window"),
    );
  }
}

export const BlessingData = new BlessingDataClass();

bus.setModule("GameDataBlessing", BlessingData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataBlessing: BlessingDataClass;
  }
}
