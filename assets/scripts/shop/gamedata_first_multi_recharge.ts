import { ServerTime } from "#scripts/client_core/server_time";
import { UserInfo } from "#scripts/client_core/user_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** Two groups each, joined by ";": when accounts were made, and on which digits their ids end. */
const WINDOWS = 12046;
const DIGITS = 12045;

function groupOf(row: number, group: number) {
  const text = ConfigLoad.GlobalConfigData?.getString(row).split(";")[group];
  return text?.split(",") ?? [];
}

function isMadeIn(group: number) {
  const [start, end] = groupOf(WINDOWS, group);
  if (!start || !end) return false;
  const made = Number(GameDataPlayer.getGamePlayer().timeManger?.CreateTime ?? 0);
  return made >= ServerTime.getTimeStampByDate(start) && made <= ServerTime.getTimeStampByDate(end);
}

const endsOn = (group: number, roleId: string) => groupOf(DIGITS, group).includes(roleId.slice(-1));

/** Which accounts are offered the first recharge in tiers; all others get a single pack. */
// biome-ignore lint/complexity/noStaticOnlyClass: others find it as a class
export class gamedata_first_multi_recharge {
  static checkNewABTime() {
    return isMadeIn(0);
  }

  static checkNewRoleId() {
    return endsOn(0, String(UserInfo.roleId ?? ""));
  }

  static checkABTime() {
    return isMadeIn(1);
  }

  static checkRoleId() {
    return endsOn(1, String(UserInfo.roleId ?? 0));
  }

  static isMultiRechargeOpen() {
    const { checkNewABTime, checkNewRoleId, checkABTime, checkRoleId } = gamedata_first_multi_recharge;
    return (checkNewABTime() && checkNewRoleId()) || (checkABTime() && checkRoleId());
  }
}
