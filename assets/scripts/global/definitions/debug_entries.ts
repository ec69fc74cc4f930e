/*
 * Builds the list of entries that the game contributes to the debug menu: reconnecting, unlocking
 * features, opening tools, showing settings and flipping switches. Entries hold titles and
 * callbacks, and the switches act directly on shared objects such as `SystemInfo`, `AssetsLoader`,
 * `I18N` and the scheduler. Only the choice to force debugging at the start goes to the device's
 * storage here.
 */
import { scheduler } from "#engine/scheduler";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import type { DebugEntry } from "#scripts/client_core/debug/debug_list";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { Timer } from "#scripts/client_core/time/timer";
import { GameEventType } from "./game_event";
import { GF } from "./global_functions";

@regSysConfig("DebugEntries")
class DebugAddresses {
  /** Address of the developers' tool for editing player data. */
  gmToolUrl = "";
}

/**
 * Types only: merges the class into `SysConfig`, so that `SystemInfo.gmToolUrl` compiles in
 * `openDataTool`.
 */
declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends DebugAddresses {}
}

/** Toggles the value behind a switch of the debug menu. */
function toggle<Holder extends object>(holder: Holder, name: keyof Holder) {
  // Negation yields a boolean whatever was there before, so pass only names of on/off values: a 1
  // would become false, not 0. The cast hides this from the compiler.
  holder[name] = !holder[name] as Holder[keyof Holder];
}

/**
 * The flag is stored as text, and `Boolean("0")` would be true. Converting to a number first makes
 * "0" false and "1" true.
 */
const isDebugForced = () => Boolean(Number(core.Storage.getItem(Const.KEY_OPEN_DEBUG, "0")));

/**
 * The title names what a tap will do, not the current state: a feature that is on gets "关闭" (turn
 * off).
 */
const getToggleTitle = (isOn: unknown, feature: string) => (isOn ? "关闭" : "开启") + feature;

/** Lets the debug menu pause all timers of the game. */
const timers = {
  // An accessor pair rather than a copied value, so `toggle` and the entry's title work on the
  // scheduler's real state.
  get isPauseAllTargets() {
    return scheduler.paused;
  },
  set isPauseAllTargets(paused: boolean) {
    scheduler.paused = paused;
  },
};

function openDataTool() {
  // `slice` drops the last character of the login URL whatever it is, so the URL has to end in one
  // that can go, such as a slash. `URLSearchParams` escapes the rest. Without a player ID, the
  // parameter is empty.
  const query = new URLSearchParams({
    serverUrl: SystemInfo.loginUrl.slice(0, -1),
    playerId: String(UserInfo.playerId ?? ""),
  });
  core.Device.openUrl({ url: `${SystemInfo.gmToolUrl}?${query}` });
}

function showFrameRates() {
  const rates = [
    ["highBenchMarkLevel", core.Device.highBenchMarkLevel()],
    ["lowFrameRate", SystemInfo.lowFrameRate],
    ["highFrameRate", SystemInfo.highFrameRate],
    ["iosLowFrameRate", SystemInfo.iosLowFrameRate],
    ["isoHighFrameRate", SystemInfo.iosHighFrameRate],
    ["designFrameRate", core.Device.getDesignFrameRate()],
  ];
  GF.msgBox({ title: "帧率", content: rates.map(([name, value]) => `${name}:${value}`).join("\n ") });
}

function toggleAssetCounting() {
  toggle(AssetsLoader, "$assetsRefrence");
  // Read after the toggle, so both settings follow the new state and lose any different values
  // they had.
  const on = AssetsLoader.$assetsRefrence ? 1 : 0;
  SystemInfo.releaseResOnDestroy = on;
  SystemInfo.spineDestroyRelease = on;
}

/** Entries that the game adds to the debug menu. */
export const debugEntries: DebugEntry[] = [
  {
    title: "手动断开TCP,并重新进行sdk登陆",
    callfunc() {
      core.TCP.close();
      core.LoginManager.onLogout({});
    },
  },
  {
    title: [[SystemInfo, "unLockAll"], "关闭功能全开", "开启功能全开"],
    callfunc() {
      toggle(SystemInfo, "unLockAll");
      // Triggered after the flip, so that listeners reading `unLockAll` get the new value.
      Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    },
  },
  { title: "前往GM调数据", callfunc: openDataTool },
  { title: "进入战斗测试场景", callfunc: () => SceneManager.run("fight_debug") },
  {
    title: "重启机制",
    list: [
      { title: "降低帧率", callfunc: () => DEBUG_MODEL && core.Device.setFrameRate(9) },
      { title: "报错", callfunc: () => DEBUG_MODEL && Timer.setTimer({}, failForTest, 0, 0) },
    ],
  },
  {
    // A function, so the stored flag is read whenever the title is requested, not once when the
    // list is built.
    title: () => `启动时强制开启debug：${isDebugForced() ? "已打开" : "已关闭"}`,
    callfunc: () => core.Storage.setItem(Const.KEY_OPEN_DEBUG, isDebugForced() ? "0" : "1"),
  },
  { title: "显示帧率信息", callfunc: showFrameRates },
  { title: "显示query信息", callfunc: () => `SNS信息\n${JSON.stringify(UserInfo.showQuery)}` },
  { title: "显示SystemInfo配置", callfunc: () => `SystemInfo配置\n${SystemInfo.dump()}` },
  {
    title: "卡顿分析",
    list: [
      // Browsers manage their cache themselves.
      { title: "web端cache无效！" },
      {
        title: [[timers, "isPauseAllTargets"], "恢复所有定时器", "暂停所有定时器"],
        callfunc: () => toggle(timers, "isPauseAllTargets"),
      },
    ],
  },
  {
    title: () => getToggleTitle(AssetsLoader.$assetsRefrence, "自动释放资源"),
    callfunc: toggleAssetCounting,
  },
  {
    title: () => getToggleTitle(I18N.autoCopyLabelPath, "点击复制文本路径"),
    callfunc: () => toggle(I18N, "autoCopyLabelPath"),
  },
];

function failForTest() {
  throw new Error("an error to test the restart");
}
