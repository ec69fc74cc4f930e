import { vault } from "../storage";
import { CacheShelf } from "../update/cache_shelf";
import { written } from "../update/written_files";
import { host, hostEvents } from "./host";
import { askOnSheet } from "./sheet";
import { StandInApp } from "./stand_in_app";

/** Connects the game to the browser. The game starts once this has resolved. */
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
  // If an update's files are unusable, the game falls back to its own.
  if (shelf) await written.open(shelf).catch((error) => console.warn("unusable update files:", error));
}

/** Anything can be thrown, but listeners get a message and, if there is one, a stack. */
function tellError(error: unknown) {
  hostEvents.emit("error", error instanceof Error ? error : { message: String(error) });
}
