import { clock } from "#engine/clock";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { HandlerAbility } from "#scripts/client_core/modules/handler_ability";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { HTTP } from "#scripts/client_core/network/http";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { BIEventType, GAEvent, type GAEventName, typeRewardEvent } from "./ga_event";

type Properties = Record<string, unknown>;

/** An event as sent to the analytics service or the phone app. */
export interface GARecord {
  event: string;
  properties: Properties;
  [field: string]: unknown;
}

const PROPERTIES_KEY = "GAProperties";
/** Prefix of properties that only this game has. The others are the same in every game. */
const GAME_PREFIX = "proj_";

/** Number of values that a numbered event has before the three about the player. */
const EVENT_VALUE_COUNT = 7;
const VALUE_COUNT = EVENT_VALUE_COUNT + 3;

/** Reports what players do and what goes wrong. Each record is sent immediately, and only once. */
export class GALogClass extends mixins(HandlerAbility)(CoreModuleGenerate("GALog")) {
  /**
   * Registers a handler that adds or changes properties of every event that `ga` reports. The event's own
   * properties are set afterwards.
   */
  regGAProperties(handler: (record: { data: Properties }) => void) {
    this.regHandler(handler, PROPERTIES_KEY);
  }

  /**
   * Reports an event. The properties are passed without `GAME_PREFIX`; those that already have it are
   * ignored.
   */
  ga(event: GAEventName, properties: Properties = {}) {
    if (!this.$open) return this.logD("ga is closed", event);
    if (SystemInfo.closeGA) return;
    const data = this.getCommonProperties();
    this.callHandler([{ data }], PROPERTIES_KEY);
    for (const [key, value] of Object.entries(properties)) {
      if (!key.startsWith(GAME_PREFIX)) data[GAME_PREFIX + key] = value;
    }
    const record: GARecord = {
      type: "track",
      event,
      event_time: clock.now(),
      project_id: SystemInfo.gameId,
      client_id: SystemInfo.clientId,
      device_id: core.Storage.getLocalUUID(),
      user_id: UserInfo.userId || 0,
      properties: SystemInfo.nativeGA ? removePrefix(data) : data,
      lib: {},
    };
    if (SystemInfo.nativeGA) core.getModule("SDK", false)?.nativeGA(record);
    else send(SystemInfo.gaServer, JSON.stringify(record));
  }

  /** Reports a numbered event. Its values can be passed as a list or one by one. */
  stat(eventId: BIEventType, ...values: unknown[]) {
    if (!eventId) return;
    if (!this.$open) {
      if (!DEBUG_MODEL) return;
      this.logW("stat is closed", eventId);
      return this.closeLog();
    }
    if (SystemInfo.closeBI) return;
    const [first] = values;
    const eventValues = Array.isArray(first) ? first : first === undefined ? [] : values;
    const fields = [
      SystemInfo.cloudId,
      "1",
      clock.now(),
      "0",
      "0",
      eventId,
      UserInfo.userId || 0,
      SystemInfo.gameId,
      SystemInfo.clientId,
      core.Storage.getLocalUUID(),
      // The analytics service replaces this with the IP address.
      "#IP",
      0,
      UserInfo.brand || "0",
      UserInfo.model,
      "0",
      ...(eventValues.length < VALUE_COUNT ? appendPlayer(eventValues) : eventValues),
      "0",
    ];
    const line = fields
      .map(toField)
      .join("\t")
      .replace(/(\t0)+$/, "");
    send(SystemInfo.biLogServer, `${line}\n`);
  }

  /** Reports a problem. Without a network, the report is dropped. */
  uploadLogTimely(message: unknown, type = "err_unknow", extra?: Properties) {
    if (!core.Device.networkConnected()) return this.logW("net error!");
    if (typeof message !== "string" || !message) return;
    const time = core.Time.Local.formatTime("YYYY-MM-DD hh:mm:ss:SS");
    const record = {
      cloud_id: SystemInfo.cloudId,
      log_time: time,
      upload_time: time,
      client_zone: "-8",
      client_lang: "zh-cn",
      client_id: SystemInfo.clientId,
      user_id: UserInfo.userId || Number(core.Storage.getItem(Const.KEY_USER_ID, 0)),
      sys_ver: UserInfo.system,
      mobile_ver: UserInfo.model,
      base_ver: "V0",
      client_ver: SystemInfo.version,
      net_type: "0",
      client_ip: getIP(),
      err_type: type,
      log_msg: message,
      extra_info: { wxVersion: UserInfo.snsAppVer, appVersion: SystemInfo.appVersion, ...extra },
    };
    send(SystemInfo.errorLogServer, JSON.stringify(record));
  }

  /** Reports an event of a rewarded video from the phone app. */
  adRewardEvent({ event, info }: { event: number | string; info?: unknown }) {
    const stage = typeRewardEvent[Number(event)] ?? "unknown";
    if (stage === "ad_fail") this.uploadLogTimely(info, "err_ad");
    this.ga(GAEvent.c_native_ad_reward, { stage, info });
  }

  uploadUserInfo(info: Properties) {
    const texts = ["province", "nickName", "avatarUrl"].map((name) => info[name] ?? "");
    const regionInfo = ["city", "country", "language"].map((name) => info[name] ?? "");
    const user = [info.platform ?? "unknown", String(UserInfo.userId)];
    this.stat(BIEventType.UploadUserInfo, [...user, ...texts, info.gender ?? 0, ...regionInfo]);
  }

  private getCommonProperties(): Properties {
    return {
      game_id: SystemInfo.gameId,
      ip_address: getIP() ?? "0",
      phone_maker: UserInfo.brand || "0",
      phone_model: UserInfo.model || "0",
      proj_cloud_id: SystemInfo.cloudId,
      proj_role_id: UserInfo.roleId || 0,
      proj_server_id: UserInfo.serverId || 0,
      proj_fp: 0,
      proj_chapter_level: 0,
      proj_vip_level: UserInfo.vipLevel || 0,
      proj_new_vip_level: UserInfo.vipLevel || 0,
      proj_ver: SystemInfo.version,
    };
  }
}

const getIP = () => core.getModule("SDK", false)?.ipLocInfo.ip;

const removePrefix = (data: Properties): Properties =>
  Object.fromEntries(Object.entries(data).map(([key, value]) => [key.replace(GAME_PREFIX, ""), value]));

/** Returns the first values of an event, followed by the three about the player. */
function appendPlayer(values: unknown[]) {
  const first = Array.from({ length: EVENT_VALUE_COUNT }, (_, index) => values[index] ?? 0);
  return [...first, UserInfo.roleId || 0, UserInfo.serverId || 0, SystemInfo.version];
}

/** Returns a value as text without tabs and line breaks, because these separate the fields and the events. */
const toField = (value: unknown) => String(value ?? "").replace(/[\t\r\n]+/g, " ");

function send(address: string, text: string) {
  if (address) HTTP.post(address, { headers: "text/plain" }, text);
}

export const GALog = GALogClass.initInstance(GALogClass);
export { GALog as BIlog };

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    GALog: GALogClass;
  }
}
