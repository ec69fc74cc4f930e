import { hostEvents } from "#engine/host/host";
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
   * The phone app and the engine hand over here what went wrong outside of the game's own guards. Each has a
   * setting that switches it on.
   */
  var NativeJsErrorCallback: (location: unknown, message: string, stack: string) => void;
  var InputJsErrorCallback: (error: unknown, event?: { target?: unknown; currentTarget?: unknown }) => void;
  var ThrowJsErrorCallback: (error: unknown) => void;
}

const whereIs = (target: unknown) => (target instanceof Node ? target.path : String(target));

function tell(isOpen: number, describe: () => ExceptionInfo) {
  try {
    if (isOpen) Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, describe());
  } catch {
    // Whoever reports an error must not get another one for it.
  }
}

globalThis.NativeJsErrorCallback = (_location, message, stack) =>
  tell(SystemInfo.nativeJsErrorOpen, () => ({
    message: `tag:${Engine.getOS()}\n message:${message}\n stack:${stack}\n`,
    stack,
  }));

globalThis.InputJsErrorCallback = (error, event) =>
  tell(SystemInfo.inputJsErrorOpen, () => {
    const { message, stack = "" } = asError(error);
    const targets = event
      ? `target:${whereIs(event.target)}\n currentTarget:${whereIs(event.currentTarget)}`
      : "";
    return { message: `tag:input\n message:${message}\n stack:${stack}\n ${targets}\n`, stack };
  });

globalThis.ThrowJsErrorCallback = (error) =>
  tell(SystemInfo.throwJsErrorOpen, () => ({ message: `tag:throw\n message:${error}\n`, stack: "" }));

const asError = (error: unknown): ExceptionInfo =>
  error instanceof Error ? error : { message: String(error), stack: "" };

function onScriptError({ message, stack = "" }: ExceptionInfo) {
  globalThis.NativeJsErrorCallback(undefined, message, stack);
}

// The engine goes on when a timer, a touch or a component breaks.
setErrorHandler((error) => {
  Log.e(TAG, error);
  onScriptError(asError(error));
});

// In debug mode the platform follows these by itself.
if (!DEBUG_MODEL) hostEvents.on("error", onScriptError);
