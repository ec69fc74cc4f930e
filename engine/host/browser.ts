import { vault } from "../storage";
import { CacheShelf } from "../update/cache_shelf";
import { written } from "../update/written_files";
import { host, hostEvents } from "./host";
import { askOnSheet } from "./sheet";
import { StandInApp } from "./stand_in_app";

/** Connects the game with the browser around it. The game starts when this is done. */
export async function startHost() {
  document.addEventListener("visibilitychange", () => hostEvents.emit(document.hidden ? "hide" : "show"));
  window.addEventListener("error", ({ error, message }) => tellError(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => tellError(reason));
  const app = new StandInApp(askOnSheet);
  host.call = app.call;
  await Promise.all([vault.open(), openWrittenFiles(), app.whenWanted()]);
}

async function openWrittenFiles() {
  const shelf = await CacheShelf.open();
  // Whatever is wrong with the files of an update, the game has its own.
  if (shelf) await written.open(shelf).catch((error) => console.warn("written files", error));
}

/** Anything can be thrown; those who listen get a message and, where there is one, a stack. */
function tellError(error: unknown) {
  hostEvents.emit("error", error instanceof Error ? error : { message: String(error) });
}
