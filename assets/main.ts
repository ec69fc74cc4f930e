import { assets } from "#engine/assets/assets";
import { isNetworkError, WebFiles } from "#engine/assets/files";
import { setSpeaker, WebSpeaker } from "#engine/audio";
import { downloadQueue } from "#engine/download_queue";
import { game } from "#engine/game";
import { startRenderer } from "#engine/render/renderer";
import { screenReveal } from "#engine/screen_reveal";
import { startHost } from "#phone_app/browser";
import { waitForDialogs } from "#phone_app/native_dialog";
import { PageReloader } from "#phone_app/page_reloader";
import "#engine/widgets/all";
import "#scripts/client_core/main";
import { FrameEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { gameScripts, hallScripts, screenScripts } from "#scripts/client_core/modules/chunks";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { waitForFightEnd } from "#scripts/fight/current_fight";
import { Const } from "#scripts/global/definitions/const2";
import { saveDrafts } from "#scripts/global/windows/drafts";
import { waitForNotices } from "#scripts/global/windows/pending_notices";
import "#scripts/launch/native_loading";
import { whenTextsLoaded } from "#scripts/launch/when_texts_loaded";
import { openResources } from "./resources/bundle";

declare global {
  /**
   * Shows a notice, then reloads the page once it can be reached. Defined in the page itself, in case nothing
   * else has loaded.
   */
  function reloadWhenOnline(notice: "line" | "version"): void;
  /** Shows a notice. Defined in the page itself, like its text. */
  function showNotice(notice: "start"): void;
}

// Reloads the page when the server has a newer version, or when a script keeps failing to load. Vite triggers
// an event for each failure.
const pageReloader = new PageReloader(
  (reason) => {
    // Save drafts only when the page closes, because the player can go on typing until then.
    window.addEventListener("pagehide", saveDrafts);
    reloadWhenOnline(reason);
  },
  () => waitForNotices().then(waitForFightEnd).then(waitForDialogs),
);
window.addEventListener("vite:preloadError", ({ payload }) => pageReloader.onScriptFailed(payload.message));
Notifier.listen(FrameEvent.TCP_OPENED, () => pageReloader.onConnected());

const canvas = document.body.appendChild(document.createElement("canvas"));
await Promise.all([
  startRenderer(canvas, { background: "#92daf5" }),
  openResources(new WebFiles("resources/")).then(() => assets.preload("native_loading", "scene")),
  startHost(),
]).catch((error) => {
  if (isNetworkError(error)) reloadWhenOnline("line");
  throw error;
});
setSpeaker(new WebSpeaker((path) => assets.load(path, "audio")));
// Make these available in the browser's console, and to tests in the browser.
Object.assign(globalThis, { game, screenReveal });
// Remove a notice about a failed start, because the game has started by now.
document.getElementById("notice")?.remove();

const removeWaitingNotice = () => document.getElementById("waiting")?.remove();
const query = new URLSearchParams(location.search);
if (import.meta.env.DEV && query.has("show")) {
  const { show } = await import("./show");
  await show(query);
  removeWaitingNotice();
} else {
  const textsLoaded = new Promise<void>((resolve) => whenTextsLoaded(resolve, {}));
  const hallShown = new Promise<void>((resolve) => {
    const onSceneChange = () =>
      game.scene.name === Const.SCENE_NAME.HALL && screenReveal.whenShown(game.scene, resolve);
    Notifier.listen(UIEvents.VIEW_SCENE_CHANGE, onSceneChange);
  });
  const loadGame = async () => {
    const { loadHallScreens, loadScreens } = await import("#scripts/load_list").catch((error) => {
      if (!isNetworkError(error)) showNotice("start");
      throw error;
    });
    hallScripts.load([() => textsLoaded.then(loadHallScreens)]);
    // Load the hall first if the connection is slow.
    screenScripts.load([() => (downloadQueue.isSlow ? hallShown : textsLoaded).then(loadScreens)]);
  };
  const onFirstScene = () => {
    // Load the game only now, so that it doesn't delay the first frame. Its screens must not delay the texts
    // of the first dialog either.
    gameScripts.load([loadGame]);
    // Remove the notice in the same frame in which the scene becomes visible.
    screenReveal.whenShown(game.scene, removeWaitingNotice);
  };
  // Mark each scene, so that the browser's tools and `npm run bench` show the steps up to the hall.
  Notifier.listen(UIEvents.VIEW_SCENE_CHANGE, () => performance.mark(game.scene.name));
  Notifier.listen(UIEvents.VIEW_SCENE_CHANGE, onFirstScene, undefined, true);
  SceneManager.run("nativeLoading");
}
