import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const, regConst } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { TSUtils } from "#scripts/client_core/modules/ts_utils";
import { HTTP } from "#scripts/client_core/network/http";
import { Log } from "#scripts/client_core/reports/log";
import { type ConfigLayer, SystemInfo, SystemInfoClass } from "./system_info";

/** Storage key of the mark that an installed update sets before it restarts the game. */
regConst({ NATIVE_FIX_RESTART: "NATIVE_FIX_RESTART" });

/**
 * Key under which the configuration service keeps the `Route` and the server configurations of all clients.
 */
const ROUTE_KEY = "gloops.framework";
const ROUTE_VERSION = "v.route";
const SERVICE_PATH = "api/storage5/conf/get/ver";
const CDN_PATH = "config/";

/** Number of retries, both of a single step and of the whole download. */
const MAX_RETRIES = 5;
const RETRY_DELAY_SECONDS = 0.1;

/** For each client ID, the name of the server configuration by client version. */
type Route = Record<string, Record<string, string> | undefined>;

interface ConfigResponse {
  status: number;
  text: string;
}

const fetchLayer = (address: string, params: { key: string; ver: string }) =>
  new Promise<ConfigResponse>((resolve) =>
    HTTP.getClientConfig(address, (status, text) => resolve({ status, text }), params),
  );

/**
 * Parses a configuration, which the service sends as a string inside JSON. An empty string is an empty
 * configuration.
 */
const parseLayer = (text: string): ConfigLayer => JSON.parse(JSON.parse(text).val || "{}");

const isAfterFix = () => Number(core.Storage.getItem(Const.NATIVE_FIX_RESTART, "0")) !== 0;

/**
 * Downloads the operator's settings in three steps: which server configuration applies, that configuration,
 * and the client's own.
 */
export class RemoteConfigAbility {
  /** Number of retries of the current step. */
  declare reconnectTime: number;
  /** Whether a client configuration was downloaded. */
  declare configState: boolean;
  declare remotePath: string;
  declare serverConfigKey: string | undefined;
  declare serverConfig: ConfigLayer | undefined;
  /** Name of a server configuration that a tester has chosen. It overrides the route. */
  declare forceRouteKey: string | undefined;
  /** Platform that a tester has entered together with an account, such as "wx". No code reads this field. */
  declare loginTestPlatform: string | undefined;
  /**
   * Client version whose configuration the web-test platform downloads. Without one, it downloads nothing.
   */
  declare testVersion: string | undefined;
  /** Configuration that the web-test platform uses instead of downloading one. */
  declare testConfig: ConfigLayer | undefined;

  setForceRouteConfig(this: SystemInfoClass, version: string) {
    this.forceRouteKey = version;
  }

  /**
   * Downloads the configuration, and triggers `SYS_UPDATE_CONFIG` at the end, even after a failure. After a
   * success, it only downloads again with `force`. The web-test platform uses `useTestConfig` instead.
   */
  async getRemoteConfig(this: SystemInfoClass, force = false) {
    if ($platform === PlatformEnum.WebTest) return useTestConfig(this);
    for (let restarts = 0; ; restarts++) {
      if (this.configState && !force) return Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
      const event = isAfterFix() ? "c_fix_load_config" : "c_load_config";
      core.GALog.ga(event, { stage: "start" });
      const isRouted = await fetchServerLayer(this);
      const client = await fetchClientLayer(this);
      // Only the client's configuration is retried here, because the first two steps have retries of their
      // own.
      if (!client && !this.configState && isRouted && restarts < MAX_RETRIES) {
        Log.d(this._TAG, "getRemoteConfig retry !");
        await scheduler.wait(RETRY_DELAY_SECONDS);
        continue;
      }
      this.onConfigUpdate();
      // On failure, the game continues with the settings that it has.
      const changed = client || !this.configState ? this.getChangedConfig(client) : {};
      Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, changed);
      core.Storage.setItem(Const.NATIVE_FIX_RESTART, "0");
      core.GALog.ga(event, { stage: client ? "success" : "failed" });
      this.configState ||= client !== undefined;
      return;
    }
  }

  getChangedConfig(this: SystemInfoClass, client?: ConfigLayer): ConfigLayer {
    return { ...this.serverConfig, ...client };
  }

  /** Determines which server configuration applies to this client. */
  async requestRoute(this: SystemInfoClass) {
    if (this.forceRouteKey) {
      this.serverConfigKey = this.forceRouteKey;
      return;
    }
    const route = (await requestLayer(this, ROUTE_VERSION, "reGetRoute retry !")) as Route;
    const entry = route[this.intClientId] ?? route.default;
    const version = this.appVersion ? `${this.appVersion}_${this.version}` : this.version;
    this.serverConfigKey = entry?.[version] ?? entry?.default;
    if (!this.serverConfigKey) throw new Error("i18n_685");
  }

  async requestServerConfig(this: SystemInfoClass) {
    this.serverConfig = undefined;
    const layer = await requestLayer(this, String(this.serverConfigKey), "getRemoteConfig retry !");
    this.loadJson(layer);
    this.serverConfig = layer;
  }

  /**
   * Requests the client's own configuration. Calls `done` with whether this succeeded, and the configuration.
   */
  async requestClientConfig(
    this: SystemInfoClass,
    done: (success: boolean, layer?: ConfigLayer) => void,
    version = this.version,
  ) {
    const folder = this.useCdnConfig ? `intClientId/${this.intClientId}/` : "";
    const { status, text } = await fetchLayer(getServiceUrl(this) + folder, {
      key: this.clientId,
      ver: version,
    });
    // The CDN has no file for clients without settings of their own.
    if (this.useCdnConfig && (status === 403 || status === 404)) {
      Log.w(this._TAG, "requestCdnClientConfig w :", "no version config");
      return done(true, {});
    }
    if (status !== 200 || !text) {
      Log.w(this._TAG, "requestClientConfig success :", status, " response:", `${text.length} characters`);
      return done(false);
    }
    let layer: ConfigLayer;
    try {
      layer = parseLayer(text);
      this.loadJson(layer, true);
    } catch (error) {
      // Only log the error's name, because its message quotes the downloaded configuration.
      Log.w(this._TAG, "requestClientConfig error :", (error as Error).name);
      return done(false);
    }
    done(true, layer);
  }

  /** Downloads only the client configuration, for a given version. */
  testGetConfig(this: SystemInfoClass, version: string) {
    return this.requestClientConfig((success, layer = {}) => {
      if (!success) return;
      this.onConfigUpdate();
      Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, layer);
    }, version);
  }
}

function useTestConfig(info: SystemInfoClass) {
  if (info.testConfig) {
    Log.d(info._TAG, "使用指定的测试配置启动游戏：", info.testConfig);
    return info.loadConfig(info.testConfig);
  }
  if (info.testVersion) {
    Log.d(info._TAG, "使用指定的测试配置版本号启动游戏：", info.testVersion);
    return info.testGetConfig(info.testVersion);
  }
  Log.d(info._TAG, "web测试端，跳过远程配置拉取");
  return Notifier.trigger(FrameEvent.SYS_UPDATE_CONFIG, {});
}

/** Loads the route and its server configuration. Returns false if that fails. */
async function fetchServerLayer(info: SystemInfoClass) {
  try {
    await info.requestRoute();
    await info.requestServerConfig();
    return true;
  } catch {
    Log.e(info._TAG, "获取路由或服务器配置异常 !");
    return false;
  }
}

function fetchClientLayer(info: SystemInfoClass) {
  return new Promise<ConfigLayer | undefined>((resolve) => {
    const done = (success: boolean, layer?: ConfigLayer) => resolve(success ? layer : undefined);
    info.requestClientConfig(done).catch(() => done(false));
  });
}

/** Requests the configuration for one of the first two steps, with a few retries. */
async function requestLayer(info: SystemInfoClass, version: string, retryText: string): Promise<ConfigLayer> {
  for (info.reconnectTime = 0; ; info.reconnectTime++) {
    const { status, text } = await fetchLayer(getServiceUrl(info), { key: ROUTE_KEY, ver: version });
    if (status === 200 && text) return info.useCdnConfig ? JSON.parse(text) : parseLayer(text);
    if (info.reconnectTime >= MAX_RETRIES) throw new Error("i18n_685");
    Log.d(info._TAG, retryText);
    await scheduler.wait(RETRY_DELAY_SECONDS);
  }
}

function getServiceUrl(info: SystemInfoClass) {
  info.remotePath = info.useCdnConfig ? CDN_PATH : SERVICE_PATH;
  return info.storage5 + info.remotePath;
}

TSUtils.applyMixins(SystemInfoClass, [RemoteConfigAbility]);
Object.assign(SystemInfo, { reconnectTime: 0, configState: false });

declare module "./system_info" {
  interface SystemInfoClass extends RemoteConfigAbility {}
}

declare module "#scripts/client_core/modules/const" {
  interface Constants {
    NATIVE_FIX_RESTART: string;
  }
}
