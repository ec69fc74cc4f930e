import { assets } from "#engine/assets/assets";
import type { ComponentName } from "#engine/component";
import { game } from "#engine/game";
import { instantiate } from "#engine/prefab";
import { type AnyEvent, FrameEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { LoadtaskLocalConfig } from "#scripts/launch/loadtask_local_config";
import { loadHallScreens, loadScreens } from "#scripts/load_list";

/** Calls `start`, and resolves once the event has occurred. */
function waitForEvent(event: AnyEvent, start: () => void) {
  return new Promise<void>((resolve) => {
    Notifier.listen(event, () => resolve(), {}, true);
    start();
  });
}

/** Starts the framework as the launch scene does, but without a login. */
async function boot(language: string) {
  hallScripts.load([loadHallScreens, loadScreens]);
  const [mainLanguage, subLanguage] = language.split("_");
  await waitForEvent(FrameEvent.SYS_LAN_CONFIG_LOADED, () => {
    Notifier.trigger(FrameEvent.SYS_START_BOOT);
    I18N.setLang(mainLanguage, subLanguage);
  });
  await new Promise<void>((resolve) => hallScripts.whenLoaded(resolve));
}

/** Shows a single prefab, or a scene with prefabs in it. */
async function showPrefabs(paths: string) {
  const [scenePath, ...prefabs] = paths.startsWith("prefab") ? ["", paths] : paths.split(",");
  const scene = instantiate(
    scenePath ? await assets.load(scenePath, "scene") : { name: "Canvas", components: [{ type: "Canvas" }] },
  );
  for (const prefab of prefabs)
    (scene.getChildByName("main") ?? scene).addChild(instantiate(await assets.load(prefab, "prefab")));
  game.runScene(scene);
}

/** Opens a window as the game does. Loads the data tables first, because the window may read them. */
async function openWindow(name: string, param: unknown) {
  await waitForEvent(GameEventType.CONFIG_LOADED, () => new LoadtaskLocalConfig().onStart());
  await waitForEvent(UIEvents.VIEW_SHOW_FINISH, () => ViewFactory.popWindow(name as ComponentName, param));
}

/**
 * Shows a screen to its developers. "?show=" takes the path of a prefab, or of a scene followed by prefabs in
 * it, separated by commas. "&window=mail_window&param={}" opens a window over that, "&language=zh" selects
 * the texts.
 */
export async function show(query: URLSearchParams) {
  await boot(query.get("language") ?? "en");
  try {
    await showPrefabs(query.get("show") ?? "");
  } catch (error) {
    // Replace the loading screen, which would never end.
    document.body.textContent = (error as Error).message;
    throw error;
  }
  const name = query.get("window");
  if (name) await openWindow(name, JSON.parse(query.get("param") ?? "{}"));
  Object.assign(globalThis, { shown: true });
}
