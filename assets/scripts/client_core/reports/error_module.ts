import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { Debug } from "#scripts/client_core/debug/debug";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { CoreModuleGenerate, Generate } from "#scripts/client_core/modules/module_generate";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** Types of the modules in this group. Each module adds its own in its file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the members
export interface ErrorMembers {}

/**
 * Provides the last script errors and their number. If the settings allow it, opens the debug console for
 * testers when an error occurs.
 */
class ErrorModuleClass extends CoreModuleGenerate<ErrorMembers>("ErrorModule") {
  /** Whether the debug console opens automatically when an error occurs. */
  $cnOpen = 0;
  /** Whether the console only opens automatically in the offices' networks. */
  $cnIp = 1;
  /** Whether the console never opens automatically on the live service. */
  $cnServer = 1;
  /** Highest user ID for which the console opens automatically; 0 for no limit. */
  $cnMaxUserId = 10100;

  override onModuleInitStart() {
    super.onModuleInitStart();
    const titleColor = () => (this.getErrorCount() > 0 ? "#ff0000" : "#ffffff");
    const callfunc = () =>
      Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "debug_error_window" });
    Debug.regDebugList([
      { title: "Error", titleColor, list: [{ title: "显示异常信息", titleColor, callfunc }] },
    ]);
  }

  getErrorCount() {
    return this.exceptionHandler?.errorCount ?? 0;
  }

  getErrors() {
    return this.exceptionHandler?.exceptions ?? [];
  }

  checkErrorNotice() {
    if (!this.$cnOpen || DEBUG_MODEL) return;
    if (this.$cnServer && SystemInfo.loginUrl === SystemInfo.loginOnline) return;
    if (this.$cnIp && !this.isInOffice()) return;
    if (this.$cnMaxUserId > 0 && (this.userId < 1 || this.userId > this.$cnMaxUserId)) return;
    this.openDebug();
  }

  openDebug() {
    if (!this.userId) return;
    this.logE("开启调试提示！！！！！");
    ConsoleTool.$debugWinUID = [...new Set([...ConsoleTool.$debugWinUID, this.userId])];
    ConsoleTool.updateShowDebug(true);
  }

  private get exceptionHandler() {
    return this.getModule("ExceptionHandler", false);
  }

  private get userId() {
    return Number(core.getModule("UserInfo", false)?.userId) || 0;
  }

  private isInOffice() {
    const ip = core.getModule("SDK", false)?.ipLocInfo.ip;
    return ip !== undefined && Debug.$debugIPs.includes(ip);
  }
}

export const ErrorModules = ErrorModuleClass.initInstance(ErrorModuleClass) as ErrorModuleClass &
  ErrorMembers;

export const ErrorModuleCreate = (name: string) => Generate(name, undefined, ErrorModules);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    ErrorModule: typeof ErrorModules;
  }
}
