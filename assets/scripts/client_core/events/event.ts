import type { ComponentName } from "#engine/component";
import { Log } from "#scripts/client_core/reports/log";

/** Key of an event on a bus. `Args` are the arguments that it is triggered with, by default none. */
export type EventName<Args extends unknown[] = []> = string & { readonly __args?: Args };

/** Any event, whatever its arguments, or a plain string such as a message name. */
// biome-ignore lint/suspicious/noExplicitAny: accepts every event
export type AnyEvent = EventName<any[]>;

/** Arguments that a listener of the event receives. They are unchecked for a plain string. */
// biome-ignore-start lint/suspicious/noExplicitAny: accepts every event
export type EventArgs<Event> = [Event] extends [{ readonly __args?: infer Args extends any[] }]
  ? Args
  : any[];
// biome-ignore-end lint/suspicious/noExplicitAny: accepts every event

/** All declared event names. Each group adds its own, see `regEvent`. */
export interface FrameEvents extends SystemEvents {}

export const FrameEvent = {} as FrameEvents;
export { FrameEvent as UIEvents };

/**
 * Declares a group of event names: the fields of the class. The interface makes them known to the compiler.
 *
 *     @regEvent("MiningEvent")
 *     class MiningEvents {
 *       MINING_START: EventName;
 *       MINING_FOUND: EventName<[itemId: number, count: number]>;
 *     }
 *     declare module "./event" {
 *       interface FrameEvents extends MiningEvents {}
 *     }
 *
 * The names can be used as soon as the module that declares them has loaded.
 */
export function regEvent(label: string) {
  return (group: new () => object) => {
    const names = FrameEvent as unknown as Record<string, string>;
    for (const name of Object.keys(new group())) {
      if (name in names) Log.e("FrameEvent", `${label}.${name} is already declared as`, names[name]);
      // The dot keeps these keys apart from message names, which use the same bus.
      else names[name] = `${label}.${name}`;
    }
  };
}

/**
 * Returns event names to export, from the fields of a class. A field without a value is named after itself.
 */
export function createEventNames<Group extends object>(group: new () => Group): Readonly<Group> {
  const names = new group() as Record<string, string>;
  for (const name of Object.keys(names)) names[name] ??= name;
  return names as Group;
}

/** Request to open or close a screen by name, or to close all screens. */
export interface ViewRequest {
  action: "show" | "hide" | "hideAll";
  name?: ComponentName;
  param?: unknown;
}

/**
 * Describes how the game returned to the foreground. `query` has the values of the shared link that opened
 * it.
 */
export interface ShowEvent {
  query?: Record<string, unknown> | null;
  [detail: string]: unknown;
}

/** A caught error, or what is known about it. */
export interface ExceptionInfo {
  message: string;
  stack?: string;
}

@regEvent("系统默认")
class SystemEvents {
  SYS_START_BOOT: EventName;
  SYS_ENGINE_INIT: EventName;
  SYS_BOOT_SUCCESS: EventName;
  FRAME_ON_SHOW: EventName<[event?: ShowEvent]>;
  FRAME_ON_HIDE: EventName<[event?: unknown]>;
  SYS_ON_SHOW: EventName<[event?: ShowEvent]>;
  SYS_ON_HIDE: EventName;
  SYS_INIT_CONFIG: EventName;
  SYS_UPDATE_CONFIG: EventName<[changed: Record<string, unknown>]>;
  VIEW_EVENT: EventName<[request: ViewRequest]>;
  ON_REG_EXCEPTION: EventName<
    [info: { message: string | Record<string, string>; errReport?: number; err_type?: string }]
  >;
  ON_PAY_EXCEPTION: EventName<[info: { errInfo: unknown; orderInfo: unknown }]>;
  ON_ORDER_EXCEPTION: EventName<[info: { errInfo: string; orderInfo: unknown }]>;
  ON_GAME_EXCEPTION: EventName<[error: ExceptionInfo]>;
  NETWORK_CONNECT_CHANGED: EventName;
  CONSOLE_TOOL_PRINT: EventName<[line: [key: string, value: unknown, level: number]]>;
  PLATFORM_BRIDGES_MSG: EventName<[message: unknown]>;
  OUTOF_STORAGE: EventName;
  ON_GAME_FRAMERATE: EventName;
  ON_DEBUG_LOAD_ASSET: EventName;
}
