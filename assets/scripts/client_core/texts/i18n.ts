import type { FontAsset } from "#engine/assets/kinds";
import { host } from "#engine/host";
import { Debug } from "#scripts/client_core/debug/debug";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { HandlerAbility } from "#scripts/client_core/modules/handler_ability";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { LogLevel } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { getDeviceLanguage } from "./device_language";
import { I18N_LANGUAGE } from "./i18n_const";
import { i18nResConfigClass } from "./i18n_res_config";
import { fillPlaceholders, readKey, TEXT_KEYS, unescapeText } from "./i18n_text";

type Loader = (i18n: I18NClass, mainLanguage: string, subLanguage: string) => void;

/** Maximum number of keys replaced in a text, because texts that contain each other would never end. */
const MAX_KEYS = 100;

const LANGUAGE_CODES: readonly string[] = Object.values(I18N_LANGUAGE);
const isCode = (language: string) => LANGUAGE_CODES.includes(language);

const reportedKeys = new Set<string>();

/** Reports a faulty text only once, because it may be drawn repeatedly. */
function report(text: string) {
  if (reportedKeys.has(text)) return;
  reportedKeys.add(text);
  core.getModule("GALog", false)?.uploadLogTimely(text, "err_i18n_analytic");
}

/** Prints a line on the testers' console. */
const printToConsole = (key: string, text: string) =>
  Notifier.trigger(FrameEvent.CONSOLE_TOOL_PRINT, [key, text, LogLevel.Error]);

/**
 * The language of the game. Texts are referred to by keys: "i18n_12", or with values "i18n_12(i18n_3,5)". The
 * main language decides about images; an additional one may replace it for texts.
 */
export class I18NClass extends mixins(HandlerAbility)(CoreModuleGenerate("I18N")) {
  readonly LocalLangKey = "I18NLocalLangKey";
  readonly LocalLangSubKey = "I18NLocalLangSubKey";
  /** Current texts by key. Undefined until the first language is set. */
  langCfg: ReadonlyMap<string, string> | undefined = undefined;
  langResCfg = new i18nResConfigClass();
  langTTF: FontAsset | undefined = undefined;
  lang = "en";
  subLang = "en";
  /** Name of the current image bundle, once it has loaded. */
  lanBundleName = "";
  lanLoadedMap: Record<string, boolean | undefined> = {};
  /** For testers: whether touching a label copies its path. */
  autoCopyLabelPath = false;
  /** Number of keys replaced so far in the current text. */
  private replaceCount = 0;
  /** The current text, for error reports. */
  private showStr = "";

  constructor() {
    super();
    Notifier.listen(FrameEvent.SYS_INIT_CONFIG, this.init, this, true);
  }

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    const title = () => `当前语言:${this.lang}`;
    Debug.regDebugList([{ title, callfunc: () => this.setNextLang() }], "I18N");
  }

  /** Chooses the language. It isn't stored, because the device's language may change. */
  init() {
    this.logE("setLocalLan:");
    const mainLanguage = core.Storage.getItem(this.LocalLangKey) || SystemInfo.i18nLanguage;
    const device = getDeviceLanguage();
    let subLanguage = device.language || SystemInfo.i18nSubLanguage;
    if (subLanguage === "zh" && device.code.includes("zh_tw")) subLanguage = "zh_tw";
    // Also use a stored "", which stands for the main language alone.
    subLanguage = core.Storage.getItem(this.LocalLangSubKey) ?? subLanguage;
    this.logE("get sys language : ", device.language);
    this.logE("get sys languageCode : ", device.code);
    this.logE("finale sublanguage : ", subLanguage);
    this.logE("finale i18n_language : ", mainLanguage);
    if (isCode(mainLanguage)) return this.setLang(mainLanguage, isCode(subLanguage) ? subLanguage : "");
    this.logE("未识别的多语言配置==>", mainLanguage);
    this.setLang(I18N_LANGUAGE.EN);
  }

  /** Switches the language. Visible labels change as soon as the texts have loaded. */
  setLang(mainLanguage: string, subLanguage = "", savesChoice = false) {
    this.lang = mainLanguage;
    this.subLang = subLanguage;
    host.language = subLanguage || mainLanguage;
    if (savesChoice) {
      core.Storage.setItem(this.LocalLangKey, mainLanguage);
      core.Storage.setItem(this.LocalLangSubKey, subLanguage);
    }
    this.loadConfig(mainLanguage, subLanguage);
  }

  loadConfig(mainLanguage = this.lang, subLanguage = this.subLang) {
    this.callHandler([this, mainLanguage, subLanguage], "config");
    this.callHandler([this, mainLanguage, subLanguage], "bundle");
  }

  setConfigLoader(loader: Loader) {
    this.regHandler(loader, "config");
  }

  setBundleLoader(loader: Loader) {
    this.regHandler(loader, "bundle");
  }

  setLanLoaded(mainLanguage: string) {
    this.lanLoadedMap[mainLanguage] = true;
  }

  checkLanLoaded(mainLanguage: string) {
    return this.lanLoadedMap[mainLanguage] === true;
  }

  /** Returns the text with its keys replaced. Unknown keys stay. Returns "" while no texts have loaded. */
  getCfgString(text: string): string {
    if (!this.langCfg) {
      printToConsole("多语言配置表还未初始化完成！", text);
      return "";
    }
    this.replaceCount = 0;
    this.showStr = text;
    const shown = this.replaceText(text);
    if (shown === "") this.logE("多语言配置", text, "为空");
    return shown;
  }

  private replaceText(text: string): string {
    if (typeof text === "string") return text.replace(TEXT_KEYS, (piece) => this.translateKey(piece));
    this.logE("replaceText fail , showStr is not string:", text);
    return text;
  }

  private translateKey(piece: string): string {
    const { key, values } = readKey(piece);
    // If the first value is 1, prefer the singular form that some texts have: "1 Day 8 h".
    const text = (values[0] === "1" && this.langCfg?.get(`${key}_one`)) || this.langCfg?.get(key);
    if (text === undefined) {
      printToConsole("未找到多语言配置：", key);
      // Don't report keys before the texts have loaded, because nearly all are missing then.
      if (this.checkLanLoaded(this.lang)) report(key);
      return key;
    }
    if (++this.replaceCount > MAX_KEYS) return this.giveUp(key);
    const filled = values.map((value) => (value.includes("i18n") ? this.replaceText(value) : value));
    return unescapeText(fillPlaceholders(text.includes("i18n") ? this.replaceText(text) : text, filled));
  }

  private giveUp(key: string) {
    if (this.showStr) {
      this.logE("lang Analytic over limit", this.showStr);
      report(this.showStr);
      this.showStr = "";
    }
    return key;
  }

  private setNextLang() {
    this.setLang(LANGUAGE_CODES[(LANGUAGE_CODES.indexOf(this.lang) + 1) % LANGUAGE_CODES.length], "", true);
  }
}

export const I18N = I18NClass.initInstance(I18NClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    I18N: I18NClass;
  }
}
