import { core } from "#scripts/client_core/modules/core_module";
import { ModuleBaseClass, type ModuleLike } from "#scripts/client_core/modules/module_base";
import { maskSecret } from "#scripts/client_core/modules/secrets";
import { Log, LogLevel } from "#scripts/client_core/reports/log";
import type { DebugEntry } from "./debug_list";

/*
 * Pages of the debug menu about the framework itself. The services that they use load later, so each is
 * looked up when its entry is tapped.
 */

/** First two entries of the menu: debug mode, and the box with the console. */
export const debugSwitches: DebugEntry[] = [
  {
    title: [[globalThis, "DEBUG_MODEL"], "关闭debug", "开启debug"],
    callfunc: () => core.ConsoleTool.updateDebug(!DEBUG_MODEL),
  },
  {
    title: () => `${isConsoleShown() ? "关闭" : "开启"}小黑块`,
    callfunc() {
      core.ConsoleTool.$debugWinUID = isConsoleShown() ? [] : [getUserId()];
      core.ConsoleTool.updateShowDebug();
    },
  },
];

const getUserId = () => Number(core.UserInfo.userId);
const isConsoleShown = () => core.ConsoleTool.$debugWinUID.includes(getUserId());

/** Returns the log settings: the level for everything, and a switch for each tag. */
export function createLogEntries(rebuild: () => void): DebugEntry[] {
  const tags = [Log.specialTagLevels, Log.tagLevels].flatMap((levels) =>
    [...levels.keys()].map((tag) => createTagSwitch(levels, tag)),
  );
  return [
    { title: () => `日志级别:${Log.getLevelText()}`, callfunc: () => void Log.promote() },
    { title: "控制台日志", callfunc: () => `显示控制台日志\n${core.ConsoleTool.getLogTest()}` },
    { title: "刷新日志菜单", callfunc: rebuild },
    ...tags,
  ];
}

/** Cycles a tag through on, off, and forced, which logs all of its lines as errors. */
function createTagSwitch(levels: Map<string, LogLevel>, tag: string): DebugEntry {
  const showText = (text: string) => core.Device.showToast(text);
  return {
    title: () => (levels.get(tag) === LogLevel.Error ? "开" : "关") + tag,
    callfunc() {
      if (Log.tagForceLevelMap.has(tag)) {
        levels.set(tag, LogLevel.Debug);
        Log.setTagForceLevel(tag, -1);
        showText(`已恢复${tag}日志`);
      } else if (levels.get(tag) === LogLevel.Debug) {
        levels.set(tag, LogLevel.Error);
        showText(`已关闭${tag}日志`);
      } else {
        levels.set(tag, LogLevel.Debug);
        Log.setTagForceLevel(tag, LogLevel.Error);
        showText(`已强制打开并且Error级别输出${tag}日志`);
      }
    },
  };
}

/** A service with settings: its fields that begin with "$". */
interface Configured {
  _sysConfigKey?: string;
  _TAG: string;
}

/** Returns entries that show the settings of each service, sorted by name. */
export function createSettingsEntries(): DebugEntry[] {
  const found = new Set<object>();
  const collect = (module: ModuleLike) => {
    if (found.has(module)) return;
    found.add(module);
    if (module instanceof ModuleBaseClass)
      for (const member of module.getSubModules().values()) collect(member);
  };
  for (const module of core.getSubModules().values()) collect(module);
  return ([...found] as Configured[])
    .filter(({ _sysConfigKey, _TAG }) => _sysConfigKey && _TAG)
    .map((module) => ({ title: module._TAG, callfunc: () => formatSettings(module) }))
    .sort((a, b) => a.title.localeCompare(b.title));
}

function formatSettings(module: Configured) {
  const settings = Object.entries(module).filter(([name]) => name.startsWith("$"));
  const lines = settings.map(([name, value]) => {
    const shown = typeof value === "object" ? JSON.stringify(value, maskSecret) : maskSecret(name, value);
    return `${name} : ${shown}\n \n`;
  });
  const rule = "===============";
  return `模块 : \n\n${module._TAG} \n \n配置如下：\n\n${rule}\n\n${lines.join("")}${rule}`;
}
