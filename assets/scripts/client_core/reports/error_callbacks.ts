import { hostEvents } from "#engine/host";
import { Node } from "#engine/node";
import { setErrorHandler } from "#engine/scheduler";
import { type ExceptionInfo, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Engine } from "#scripts/client_core/modules/engine";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Log } from "./log";

const TAG = "ExceptionHandler";

declare global {
  /*
   * The phone app and the engine report errors here that happened outside of the game's own error handling.
   * Each callback has a setting that enables it.
   */
  var NativeJsErrorCallback: (location: unknown, message: string, stack: string) => void;
  var InputJsErrorCallback: (error: unknown, event?: { target?: unknown; currentTarget?: unknown }) => void;
  var ThrowJsErrorCallback: (error: unknown) => void;
}

const describeTarget = (target: unknown) => (target instanceof Node ? target.path : String(target));

function reportIfEnabled(isEnabled: number, describe: () => ExceptionInfo) {
  try {
    if (isEnabled) Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, describe());
  } catch {
    // Reporting an error must not cause another one.
  }
}

globalThis.NativeJsErrorCallback = (_location, message, stack) =>
  reportIfEnabled(SystemInfo.nativeJsErrorOpen, () => ({
    message: `tag:${Engine.getOS()}\n message:${message}\n stack:${stack}\n`,
    stack,
  }));

globalThis.InputJsErrorCallback = (error, event) =>
  reportIfEnabled(SystemInfo.inputJsErrorOpen, () => {
    const { message, stack = "" } = toExceptionInfo(error);
    const targets = event
      ? `target:${describeTarget(event.target)}\n currentTarget:${describeTarget(event.currentTarget)}`
      : "";
    return { message: `tag:input\n message:${message}\n stack:${stack}\n ${targets}\n`, stack };
  });

globalThis.ThrowJsErrorCallback = (error) =>
  reportIfEnabled(SystemInfo.throwJsErrorOpen, () => ({
    message: `tag:throw\n message:${error}\n`,
    stack: "",
  }));

const toExceptionInfo = (error: unknown): ExceptionInfo =>
  error instanceof Error ? error : { message: String(error), stack: "" };

function onScriptError({ message, stack = "" }: ExceptionInfo) {
  globalThis.NativeJsErrorCallback(undefined, message, stack);
}

// Report errors in timers, touch handlers and components. The engine keeps running after them.
setErrorHandler((error) => {
  Log.e(TAG, error);
  onScriptError(toExceptionInfo(error));
});

// In debug mode, `AndFrame` already reports these errors.
if (!DEBUG_MODEL) hostEvents.on("error", onScriptError);
