import { getFeature } from "#scripts/client_core/modules/business";
import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/** `GlobalConfigData` row that lets players choose their language. */
const LANGUAGE_CHOICE_ROW = 8000022;

/** Settings without a default value. Only the phone client's settings or the server provide them. */
interface ClientSpecificSettings {
  decorateOpen?: number;
  showBindAccount?: number;
  showChangeAccount?: number;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ClientSpecificSettings {}
}

/** Settings of the operators that decide which controls are visible. */
export const controlSwitches = [
  "areaOpen",
  "cdKey",
  "changeName",
  "gameClubOpen",
  "iosCompliance",
  "logoutSwitch",
  "multiServerOpen",
  "overSeaServe",
  "policy_18",
  "serverOpen",
  "setShowPrivacy",
  "showBindAccount",
  "showChangeAccount",
  "showIndividuation",
  "showLogoff",
  "subOpen",
] as const;

/** Whether each optional control is visible, by its path on the panel. */
export function getControlVisibility(): Record<string, unknown> {
  const settings = SystemInfo;
  const vipService = getFeature("gamedata_vip");
  const isMember = vipService.isOpen() && vipService.isVip;
  const mayRename = UserInfo.userInfoScopeState && SystemLock.isUnlock(SystemTargetType.UGC_NAME_EDIT);
  return {
    "top_content.rename": settings.changeName && mayRename,
    "top_content.place.server:lab": settings.multiServerOpen,
    "top_content.place.region:lab": settings.areaOpen,
    "btn_content.individuation": settings.showIndividuation,
    "btn_content.vip": getFeature("VipData"),
    "menu.community": settings.iosCompliance && settings.gameClubOpen,
    "menu.service": settings.iosCompliance && settings.serverOpen && !isMember,
    "menu.vip_service": settings.iosCompliance && isMember,
    "menu.notifications": settings.subOpen,
    "menu.cdkey": settings.cdKey,
    "menu.language": Number(getGlobalSetting(LANGUAGE_CHOICE_ROW)),
    "menu.oversea_service": settings.overSeaServe,
    "menu.bind": settings.showBindAccount && !UserInfo.snsId,
    "menu.change": settings.showChangeAccount,
    "menu.logout": settings.logoutSwitch,
    "menu.logoff": settings.showLogoff,
    "privacy.terms": settings.setShowPrivacy,
    "privacy.privacy": settings.setShowPrivacy,
    "privacy.children": settings.setShowPrivacy && settings.policy_18,
  };
}
