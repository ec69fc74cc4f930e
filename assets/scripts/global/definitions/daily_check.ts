import { core } from "#scripts/client_core/modules/core_module";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";

const FIRST_LOGIN_KEY = "myFirstLoginToday";

/**
 * Checks for things that happen once a day, such as badges that stay until the player has opened the feature.
 */
export class DailyCheckAbility {
  /**
   * Whether a daily check is due. It becomes due at this hour of the server's clock, and stays so until
   * `setTodayCheck` is called with the same key.
   */
  isTodayCheck(key: string, hour = 0) {
    if (hour < 0 || hour > 24) return false;
    const lastCheck = Timestamp.createWithMS(Number(core.Storage.getItem(key, 0)));
    if (ServerTime.getServerTimeMS() - lastCheck.msec > TIME_ONE_DAY_MSEC) return true;
    const isHourReached = ServerTime.getHours() >= hour;
    const isToday = ServerTime.getDiffDays(lastCheck) === 0;
    return isToday ? isHourReached && ServerTime.getHours(lastCheck) < hour : isHourReached;
  }

  setTodayCheck(key: string) {
    core.Storage.setItem(key, ServerTime.getServerTimeMS());
  }

  /** Returns true once per calendar day of the device. */
  isFirstLoginToday() {
    const today = LocalTime.getCurDayStartTime().sec;
    if (today <= Number(core.Storage.getItem(FIRST_LOGIN_KEY, -1))) return false;
    core.Storage.setItem(FIRST_LOGIN_KEY, today);
    return true;
  }

  /** Returns a stored string as a list with one entry, or `unset` if nothing is stored. */
  readValueFromLocalStorage<Default>(key: string, unset: Default): [string] | Default {
    const text = core.Storage?.getItem?.(key);
    return text ? [text] : unset;
  }
}
