import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regConst } from "#scripts/client_core/modules/const";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

/** Language codes in the tables and settings. */
export const I18N_LANGUAGE = { ZH: "zh", EN: "en", JA: "ja", PT: "pt" } as const;

/** Image bundle of each main language. */
export const i18BundleNameOnfLan: Record<string, string | undefined> = {
  zh: "resources",
  en: "i18n_en",
  ja: "i18n_ja",
};

/** The `type` with which `PersistClientSet` stores the player's language. */
regConst({ SERVER_I18N: 3002 });

@regSysConfig("I18N")
class LanguageSwitches {
  i18nLanguage = "en";
  /** Additional language on devices that don't report theirs. */
  i18nSubLanguage = "en";
}

@regEvent("I18NEvent")
class LanguageEvents {
  SYS_LAN_CONFIG_LOADED: EventName;
  SYS_LAN_RES_CONFIG_LOADED: EventName;
  SYS_LAN_BUNDLE_LOADED: EventName;
  SYS_LAN_TTF_LOADED: EventName;
}

declare module "#scripts/client_core/modules/const" {
  interface Constants {
    SERVER_I18N: number;
  }
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends LanguageSwitches {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LanguageEvents {}
}
