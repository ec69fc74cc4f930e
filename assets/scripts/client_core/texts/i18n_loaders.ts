import { assets } from "#engine/assets/assets";
import type { Bundle } from "#engine/assets/bundle";
import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { Log } from "#scripts/client_core/reports/log";
import type { I18NClass } from "./i18n";
import { i18BundleNameOnfLan } from "./i18n_const";
import { i18n_local_const } from "./i18n_local_const";
import { useLanguageFont } from "./i18n_ttf";

/*
 * The game's loaders for a language: `I18N.setConfigLoader(loadLanguageTexts)` and
 * `I18N.setBundleLoader(loadLanguageBundle)`.
 */

const TAG = "I18N";
const ENGLISH_TABLE = "ClientConfig/i18enConfigData";
const IMAGE_TABLE = "ClientConfig/i18ResConfigData";
const ATTEMPTS_BEFORE_DIALOG = 3;

const readTexts = (table: unknown) =>
  covertJson<{ KeyID: string; Desc: string }[]>(table).map(({ KeyID, Desc }) => [KeyID, Desc] as const);

/**
 * Loads the texts of a language. Until then, the current texts stay, with the built-in ones in the new
 * language.
 */
export function loadLanguageTexts(i18n: I18NClass, mainLanguage: string, subLanguage: string) {
  const language =
    subLanguage && subLanguage !== mainLanguage ? `${mainLanguage}_${subLanguage}` : mainLanguage;
  const local = i18n_local_const[`str_${language}`] ?? i18n_local_const[`str_${mainLanguage}`];
  // Keep the current texts as well, otherwise a screen that opens in the meantime would show bare keys.
  if (local) i18n.langCfg = new Map([...(i18n.langCfg ?? []), ...readTexts(local)]);
  const tablePath = `ClientConfig/i18${language}ConfigData`;
  loadWithRetry("texts", async () => {
    const resources = await assets.loadBundle("resources");
    const table = resources.find(tablePath, "json") ? tablePath : ENGLISH_TABLE;
    const [texts, pictures] = await assets.loadAll([table, IMAGE_TABLE], "json");
    return () => {
      i18n.langCfg = new Map(readTexts(texts.json));
      i18n.setLanLoaded(mainLanguage);
      i18n.langResCfg.setConfig(pictures.json as Record<string, string>);
      Notifier.trigger(FrameEvent.SYS_LAN_CONFIG_LOADED);
    };
  });
}

/** Loads the images of a language. They replace the images at the same paths. */
export function loadLanguageBundle(i18n: I18NClass, mainLanguage: string, subLanguage: string) {
  const name = i18BundleNameOnfLan[mainLanguage] ?? `i18n_${mainLanguage}`;
  loadWithRetry("pictures", async () => {
    const bundle = await assets.loadBundle(name);
    const resources = await assets.loadBundle("resources");
    return () => {
      i18n.lanBundleName = name;
      if (name !== "resources") overrideAssets(bundle, resources);
      useLanguageFont(i18n, bundle, resources, mainLanguage, subLanguage);
      Notifier.trigger(FrameEvent.SYS_LAN_BUNDLE_LOADED);
    };
  });
}

function overrideAssets(bundle: Bundle, resources: Bundle) {
  const begun = clock.steady();
  for (const { path, type, id } of bundle.list()) {
    const fallback = resources.find(path.replace(/^\.?\//, ""), type);
    if (fallback) assets.override(fallback.id, id);
  }
  Log.e(TAG, "replace i18 uuid map cost time : ", Math.round(clock.steady() - begun));
}

/** Latest load of each kind, so that an earlier language which arrives late doesn't replace it. */
const latestLoadByKind = new Map<string, object>();

/**
 * Retries every second until the load succeeds, or until a later load of the same kind replaces it. After
 * every third failure, the player chooses between another attempt and a restart. `load` returns a function
 * that applies the result.
 */
function loadWithRetry(kind: string, load: () => Promise<() => void>) {
  const token = {};
  latestLoadByKind.set(kind, token);
  let attemptsLeft = ATTEMPTS_BEFORE_DIALOG;
  const attempt = async () => {
    try {
      const apply = await load();
      if (latestLoadByKind.get(kind) === token) apply();
    } catch (error) {
      if (latestLoadByKind.get(kind) !== token) return;
      Log.e(TAG, `loading the ${kind} of the language failed:`, error);
      attemptsLeft--;
      if (attemptsLeft > 0) return tryLater();
      attemptsLeft = ATTEMPTS_BEFORE_DIALOG;
      askToReload(tryLater);
    }
  };
  const tryLater = () => scheduler.once(token, attempt, 1);
  attempt();
}

function askToReload(retry: () => void) {
  core.UIUtils.showModal({
    title: "i18n_3",
    content: "i18n_689",
    showCancel: true,
    btns: [
      { content: "i18n_690", callback: () => core.Device.restartMiniProgram() },
      { content: "i18n_691", callback: retry },
    ],
  });
}
