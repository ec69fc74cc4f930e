import { PlatformEnum } from "./enums";

/** Values that parts of the program share by name. The page may set some before the program starts. */
export interface GlobalValues {
  [name: string]: unknown;
  /**
   * Settings that override the defaults: those of the platform, and those of the page that contains the game.
   */
  PlatformConfig?: Record<string, unknown>;
}

declare global {
  /** Stands for the decorated component itself in a data binding. */
  var $this: "$this";
  var $platform: `${PlatformEnum}`;
  /** Debug mode: everything is logged, and the testers' tools are available. */
  var DEBUG_MODEL: boolean;
  var $Global: GlobalValues;
}

globalThis.$this = "$this";
globalThis.$platform ??= PlatformEnum.And;
globalThis.DEBUG_MODEL ??= $platform === PlatformEnum.WebTest;
globalThis.$Global ??= {};

// Use the console, because the logger hasn't loaded yet. Only in debug mode, like the logger's info lines.
if (DEBUG_MODEL) {
  const line = `[FrameWork] ############ run frame:${$platform}`;
  if ($platform === PlatformEnum.WebTest) console.info(`%c${line}`, "color: #2a9d4a");
  else console.info(line);
}
