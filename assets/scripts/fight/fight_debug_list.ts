import { FightLog } from "#scripts/battle/field/fight_log";
import { type DebugEntry, regDebugList } from "#scripts/client_core/debug/debug_list";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GlobalDeviceAdapter } from "#scripts/global/definitions/global_device_adapter";
import { FDAdapter, FightEffectLevel } from "./fight_device_adapter";
import { FightManager } from "./fight_manager";
import { FightRealtimePlayer } from "./fight_realtime_player";
import { FightUtil } from "./fight_util";

const PLAYING = 1;
const PAUSED = 2;

/** Text "Close", which stands for "off" in the testers' menu. */
const CLOSE_TEXT = "i18n_699";

/** Creates an entry that toggles a setting. Its title says what a tap does. */
function toggle(
  subject: string,
  isOn: () => boolean,
  set: (on: boolean) => void,
  [off, on] = [CLOSE_TEXT, "开启"],
): DebugEntry {
  // The menu shows titles as they are, so translate the text key here.
  return { title: () => core.I18N.getCfgString((isOn() ? off : on) + subject), callfunc: () => set(!isOn()) };
}

/** Creates an entry for a setting that disables something, so its value is inverted. */
const createDisablingToggle = (subject: string, key: string) =>
  toggle(
    subject,
    () => !FDAdapter.curConfig.values[`$${key}`],
    (on) => FDAdapter.setConfig(key, !on),
  );

const SLOW_FRAME_RATE = 20;
const DEFAULT_FRAME_RATE = 60;

function setFrameRate(rate: number) {
  SystemInfo.spineFrameRate = rate;
  SystemInfo.spineCustomInterval = 1 / rate;
}

const LEVEL_TEXTS = ["低", "中", "高"];

/** Returns the device level chosen by a tester, otherwise the detected one. */
function getDeviceLevel() {
  const { testBenchMarkLevel } = core.Device;
  return testBenchMarkLevel >= 0 ? testBenchMarkLevel : FDAdapter.level;
}

regDebugList(
  [
    {
      title: () => `设备性能-${LEVEL_TEXTS[getDeviceLevel()]}`,
      callfunc() {
        core.Device.testBenchMarkLevel = (core.Device.testBenchMarkLevel + 1) % LEVEL_TEXTS.length;
        FDAdapter.updateLevel();
        GlobalDeviceAdapter.updateLevel();
      },
    },
  ],
  "设备性能",
);

core.ConsoleTool.addInfoAssembler((status) => {
  status.info += ` Lv:${FDAdapter.curLevel}`;
});

regDebugList(
  [
    toggle(
      "战斗日志",
      () => FightLog.enableFLog,
      (on) => {
        FightLog.enableLog(on);
        FightUtil.setLog(on);
      },
    ),
    toggle(
      "战斗逻辑",
      () => FightRealtimePlayer.instance.state !== PAUSED,
      () => {
        const { state } = FightRealtimePlayer.instance;
        if (state === PAUSED) FightManager.resume();
        else if (state === PLAYING) FightManager.pause();
      },
      ["关闭", "开启"],
    ),
    toggle(
      "自适应",
      () => SystemInfo.fightAutoAdapter,
      (on) => {
        SystemInfo.fightAutoAdapter = on;
        FDAdapter.autoLevel = FightEffectLevel.Default;
      },
      ["关闭", "开启"],
    ),
    { title: "显示当前适配配置", callfunc: () => FDAdapter.dump(FDAdapter.level) },
    { title: "显示低配置", callfunc: () => FDAdapter.dump(FightEffectLevel.Low) },
    { title: "显示中配置", callfunc: () => FDAdapter.dump(FightEffectLevel.Mid) },
    { title: "显示高配置", callfunc: () => FDAdapter.dump(FightEffectLevel.High) },
    createDisablingToggle("显示层消息", "closeModelMsg"),
    createDisablingToggle("受击特效", "closeEffect"),
    createDisablingToggle("伤害飘字", "closeDamage"),
    createDisablingToggle("死亡特效", "closeDeadEffect"),
    createDisablingToggle("金币特效", "closeCoinEffect"),
    toggle(
      "spine 20帧",
      () => SystemInfo.spineFrameRate === SLOW_FRAME_RATE,
      (on) => setFrameRate(on ? SLOW_FRAME_RATE : DEFAULT_FRAME_RATE),
      ["关闭", "开启"],
    ),
    toggle(
      "强制战场被遮盖",
      () => ViewManager.testCoverFight,
      (on) => {
        ViewManager.testCoverFight = on;
      },
      ["关闭", " 打开"],
    ),
    { title: "打印obj缓存池长度", callfunc: () => FightUtil.printObjPool() },
    { title: "打印缓存池长度", callfunc: () => FightUtil.printPool() },
    { title: "打印节点层节点数量", callfunc: () => FightUtil.printFightLaye() },
    { title: "打印Counter数量", callfunc: () => FightUtil.printFightCounter() },
  ],
  "战斗性能调试",
);
