import { host, hostEvents } from "#engine/host";
import { vault } from "#engine/storage";
import { CacheBackend } from "#engine/update/cache_backend";
import { fileStorage } from "#engine/update/file_storage";
import { codeLink } from "./code_link";
import { MockApp } from "./mock_app";
import { askForText, showNativeDialog } from "./native_dialog";

/** Connects the game to the browser. The game starts once this has resolved. */
export async function startHost() {
  document.addEventListener("visibilitychange", () => hostEvents.emit(document.hidden ? "hide" : "show"));
  window.addEventListener("error", ({ error, message }) => emitError(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => emitError(reason));
  // A player may open a link with a sign-in code in a tab that already has the game.
  window.addEventListener("hashchange", () => codeLink.read() !== undefined && location.reload());
  const app = new MockApp(showNativeDialog, askForText);
  host.call = app.call;
  await Promise.all([vault.open(), openFileStorage(), app.waitForRestart()]);
}

async function openFileStorage() {
  const backend = await CacheBackend.open();
  // Use the game's own files if those of an update are unusable.
  if (backend)
    await fileStorage.open(backend).catch((error) => console.warn("unusable update files:", error));
}

/**
 * Reports an error. Anything can be thrown, but listeners receive a message and, if there is one, a stack.
 */
function emitError(error: unknown) {
  hostEvents.emit("error", error instanceof Error ? error : { message: String(error) });
}
