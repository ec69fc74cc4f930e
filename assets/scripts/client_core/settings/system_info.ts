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

/** One layer of settings, such as the edition's or a remote one. */
export type ConfigLayer = Record<string, unknown>;

/** The switches that features declare for themselves, see `regSysConfig`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the features
export interface SysConfig {}

/** Names that lead out of the plain data of a record. */
const UNSAFE_KEYS = ["__proto__", "constructor", "prototype"];

const isRecord = (value: unknown): value is ConfigLayer =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/**
 * The operations configuration: the defaults, with the page's, the edition's and the remote values over
 * them. A later layer replaces a key of an earlier one as a whole.
 */
export class SystemInfoClass extends FrameConfigInterface {
  override _TAG = "SystemInfo";
  /** Keys whose records are merged instead. */
  MergeIncrKeys: string[] = [];
  /** Keys that no layer sets in debug mode: the tester chooses the login address. */
  DebugConstKeys = ["loginUrl"];
  /** Keys that a protected layer may not set: who the app is. */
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

  /** Keys that hold a layer's value, which a default declared later must not undo. */
  readonly #layerKeys = new Set<string>();

  constructor() {
    super();
    // These come from the layers only: a default would pass for the edition's value.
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
    const edition = CoreConfig.SYS[$platform];
    if (edition) this.loadJson(edition);
    this.onConfigUpdate();
    Notifier.trigger(FrameEvent.SYS_INIT_CONFIG);
  }

  loadJson(layer: ConfigLayer, protect = false) {
    // First, since a layer may change the rules for its own keys.
    for (const rules of ["MergeIncrKeys", "DebugConstKeys", "ConstKeys"] as const) {
      if (Array.isArray(layer[rules])) this[rules] = layer[rules];
    }
    for (const [key, value] of Object.entries(layer)) {
      if (!this.maySet(this.values, key, protect)) continue;
      this.#layerKeys.add(key);
      if (this.MergeIncrKeys.includes(key) && isRecord(value)) {
        Log.d(this._TAG, "mergeIncr key ==>", key);
        this.values[key] = this.mergeIncrData(this.values[key], value, protect);
      } else {
        this.values[key] = value;
      }
    }
  }

  /** Merges records at every depth; anything else in `source` replaces what `target` holds. */
  mergeIncrData(target: unknown, source: ConfigLayer, protect = false): ConfigLayer {
    // A new record, since whoever follows the old one compares the two.
    const merged = isRecord(target) ? { ...target } : {};
    for (const [key, value] of Object.entries(source)) {
      if (!this.maySet(merged, key, protect)) continue;
      merged[key] = isRecord(value) ? this.mergeIncrData(merged[key], value, protect) : value;
    }
    return merged;
  }

  /** Applies a layer that arrives while the app runs, and tells everybody. */
  loadConfig(layer: ConfigLayer) {
    this.loadJson(layer, true);
    this.onConfigUpdate();
    Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, layer);
  }

  /** Settings that follow from others and from the device. */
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

  /** Declares settings with their defaults. What a layer already says about one of them stays. */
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

  /** All settings as text, for testers: without the long privacy texts, and with secrets masked. */
  dump() {
    const shown: ConfigLayer = {};
    for (const [key, value] of Object.entries(this)) {
      if (typeof value === "function" || key === "privacyContent") continue;
      shown[key] = writable(value);
    }
    return JSON.stringify(shown, maskSecret);
  }

  private getSpineFrameRate() {
    if (Engine.isIOS()) return this.spineFrameRateIOS ?? 20;
    const high = core.getModule("Device", false)?.highBenchMarkLevel() ?? true;
    return high ? this.spineFrameRateAndHigh : this.spineFrameRateAndLow;
  }

  private maySet(holder: ConfigLayer, key: string, protect: boolean) {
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

function writable(value: unknown) {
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
 * Declares a feature's switches: the fields of the class, with their defaults. They are read as fields of
 * `SystemInfo`, and the remote configuration can change them.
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
