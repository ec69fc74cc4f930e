import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { maskSecret } from "#scripts/client_core/modules/secrets";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigObject } from "./config_object";
import { CoreConfig } from "./default_config";
import { FrameConfigInterface } from "./frame_config";

/** A layer of settings, such as the client's own or a remote one. */
export type ConfigLayer = Record<string, unknown>;

/** Switches that features declare with `regSysConfig`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the features
export interface SysConfig {}

/** Keys that no layer may set, to prevent prototype pollution. */
const UNSAFE_KEYS = ["__proto__", "constructor", "prototype"];

const isRecord = (value: unknown): value is ConfigLayer =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/**
 * The operator's configuration: the defaults, overridden by the values of the page, the client and the remote
 * configuration. A later layer replaces the whole value of a key, unless `MergeIncrKeys` contains the key.
 */
export class SystemInfoClass extends FrameConfigInterface {
  override _TAG = "SystemInfo";
  /** Keys whose records are merged instead of replaced. */
  MergeIncrKeys: string[] = [];
  /** Keys that no layer may set in debug mode, since the tester chooses the login address. */
  DebugConstKeys = ["loginUrl"];
  /** Keys that `loadJson` skips with `protect`, because they identify the app. */
  ConstKeys = [
    "appId",
    "cloudId",
    "gameId",
    "hallId",
    "intClientId",
    "clientId",
    "snsAppId",
    "version",
    "svnVersion",
  ];
  isInit = false;

  /** Keys that were set by a layer. A default that is declared later must not overwrite them. */
  readonly #layerKeys = new Set<string>();

  constructor() {
    super();
    // Remove these defaults, because they would be mistaken for the client's own values.
    for (const key of ["useCdnConfig", "svnVersion", "version"]) this.values[key] = undefined;
  }

  private get values() {
    return this as unknown as ConfigLayer;
  }

  onModuleInitStart() {
    Log.d(this._TAG, "init", this.isInit);
    if (this.isInit) return;
    this.isInit = true;
    if ($Global.PlatformConfig) this.loadJson($Global.PlatformConfig);
    const clientSettings = CoreConfig.SYS[$platform];
    if (clientSettings) this.loadJson(clientSettings);
    this.onConfigUpdate();
    Notifier.trigger(FrameEvent.SYS_INIT_CONFIG);
  }

  loadJson(layer: ConfigLayer, protect = false) {
    // Apply the rules first, because a layer may change them for its own keys.
    for (const rules of ["MergeIncrKeys", "DebugConstKeys", "ConstKeys"] as const) {
      if (Array.isArray(layer[rules])) this[rules] = layer[rules];
    }
    for (const [key, value] of Object.entries(layer)) {
      if (!this.canSet(this.values, key, protect)) continue;
      this.#layerKeys.add(key);
      if (this.MergeIncrKeys.includes(key) && isRecord(value)) {
        Log.d(this._TAG, "mergeIncr key ==>", key);
        this.values[key] = this.mergeIncrData(this.values[key], value, protect);
      } else {
        this.values[key] = value;
      }
    }
  }

  /** Merges nested records. Anything else in `source` replaces the value in `target`. */
  mergeIncrData(target: unknown, source: ConfigLayer, protect = false): ConfigLayer {
    // Create a new object, because observers compare it with the old one.
    const mergedData = isRecord(target) ? { ...target } : {};
    for (const [key, value] of Object.entries(source)) {
      if (!this.canSet(mergedData, key, protect)) continue;
      mergedData[key] = isRecord(value) ? this.mergeIncrData(mergedData[key], value, protect) : value;
    }
    return mergedData;
  }

  /** Applies a layer that arrives at runtime, and notifies listeners. */
  loadConfig(layer: ConfigLayer) {
    this.loadJson(layer, true);
    this.onConfigUpdate();
    Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, layer);
  }

  /** Updates settings that depend on others and on the device. */
  onConfigUpdate() {
    Notifier.throttleEnable = this.notifierThrottle > 0;
    const user = core.getModule("UserInfo", false);
    if ($platform === PlatformEnum.Wechat && user?.platform === "windows") {
      this.releaseResOnDestroy = 0;
      this.spineDestroyRelease = 0;
      this.spriteDestroyRelease = 0;
    }
    this.spineFrameRate = this.getSpineFrameRate();
    this.spineCustomInterval = this.spineFrameRate > 0 ? 1 / this.spineFrameRate : 0.01;
  }

  /** Declares settings with their defaults. Values that a layer has already set are kept. */
  define(label: string, defaults: ConfigLayer) {
    for (const [key, value] of Object.entries(defaults)) {
      if (this.#layerKeys.has(key)) continue;
      if (key in this) Log.e(this._TAG, "DefineConfig", key, "已存在", this.values[key]);
      this.values[key] = value;
    }
    Log.d("regSysConfig", label, defaults);
  }

  getVersionInfo() {
    return this.svnVersion ? `${this.version}_${this.svnVersion}` : this.version;
  }

  setCDNUrl(url: string) {
    this.cdnRoot = url;
  }

  isOnline() {
    return this.loginUrl.indexOf("online") > 0;
  }

  isSim() {
    return this.loginUrl.indexOf("sim") > 0;
  }

  /** Returns all settings as text, for testers. Without the long privacy texts, and with secrets masked. */
  dump() {
    const shownSettings: ConfigLayer = {};
    for (const [key, value] of Object.entries(this)) {
      if (typeof value === "function" || key === "privacyContent") continue;
      shownSettings[key] = toSerializable(value);
    }
    return JSON.stringify(shownSettings, maskSecret);
  }

  private getSpineFrameRate() {
    if (Engine.isIOS()) return this.spineFrameRateIOS ?? 20;
    const high = core.getModule("Device", false)?.highBenchMarkLevel() ?? true;
    return high ? this.spineFrameRateAndHigh : this.spineFrameRateAndLow;
  }

  private canSet(holder: ConfigLayer, key: string, protect: boolean) {
    if (UNSAFE_KEYS.includes(key) || typeof holder[key] === "function") {
      Log.e(this._TAG, "can not merge function！", key);
      return false;
    }
    if (protect && this.ConstKeys.includes(key)) {
      Log.e(this._TAG, "not allow parse const key :", key);
      return false;
    }
    if (DEBUG_MODEL && this.DebugConstKeys.includes(key)) {
      Log.w(this._TAG, "DEBUG_MODEL not need parse const key :", key);
      return false;
    }
    return true;
  }
}

function toSerializable(value: unknown) {
  try {
    JSON.stringify(value);
    return value;
  } catch {
    return "[Object]";
  }
}

export const SystemInfo = new SystemInfoClass() as SystemInfoClass & SysConfig;

ConfigObject.source = SystemInfo as unknown as ConfigLayer;
core.setModule("SystemInfo", SystemInfo);

/**
 * Declares the switches of a feature: the fields of the class, with their defaults. Read them as fields of
 * `SystemInfo`. The remote configuration can change them.
 *
 *     @regSysConfig("GameDataMount")
 *     class MountSwitches {
 *       Mount = true;
 *     }
 *     declare module "./system_info" {
 *       interface SysConfig extends MountSwitches {}
 *     }
 */
export function regSysConfig(label: string) {
  return (group: new () => object) => SystemInfo.define(label, { ...new group() });
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SystemInfo: typeof SystemInfo;
  }
}
