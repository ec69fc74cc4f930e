import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { I18N_LANGUAGE } from "#scripts/client_core/texts/i18n_const";
import "#scripts/client_core/time/time_scheduler";
import { getPlayerProp } from "#scripts/entity/player_props";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ConfigLoad } from "./config_load";
import { getPlayerRecord } from "./own_record";
import { areConditionsMet, FIRST_GATED_SERVER_ROW, isServerOldEnough } from "./rules/unlocks";
import { type Keyed, keyRows } from "./tables/config_data";
import type { LoadedTables, TableRow } from "./tables/table_rows";
import { ownUnlockContext, system_unlock_cond_handlers } from "./unlock_conditions";

type Rule = TableRow<"UnlockSystemData">;

export interface PropUpgradeLock {
  lock: boolean;
  /** Property that must reach `level` first. */
  needProp?: string;
  level?: number;
}

/** Text "Unlock". In Chinese, descriptions of how to unlock a feature end with it. */
const UNLOCK_TEXT = "i18n_18";
const UNLOCK_WORD = /解锁|解鎖/;

/** Returns the number of days that the player's server must have been open. */
const getRequiredDays = ({ UnlockServerOpen }: Rule) => Number.parseInt(UnlockServerOpen || "1", 10);

const containsUnlockWord = (text: string) => text !== "" && UNLOCK_WORD.test(I18N.getCfgString(text));

/**
 * Determines which features are unlocked, and how to unlock the others. Always calculated from the current
 * record. `SYSTEM_UNLOCK` is triggered when results may have changed.
 */
export class SystemLockClass {
  /** Rules by unlock key. Everything is locked until they have loaded. */
  cfgs: Keyed<Rule> = keyRows<Rule>([], "TargetType");

  constructor() {
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onTablesLoaded, this);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.onProgress, this);
    // Check every hour, because some features unlock after some days, even if the player makes no progress.
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onProgress, this);
  }

  isUnlock(key: string) {
    // Operators can lock a feature with a setting of the same name, which also overrides `unLockAll`.
    if ((SystemInfo as unknown as Record<string, unknown>)[key] === 0) return false;
    if (SystemInfo.unLockAll) return true;
    const rule = this.getLockInfo(key);
    return rule !== undefined && this.isUnlockServerTime(key) && areConditionsMet(ownUnlockContext, rule);
  }

  getLockInfo(key: string): Rule | undefined {
    return this.cfgs[key];
  }

  /** Whether the player's server has been open long enough for a feature. */
  isUnlockServerTime(key: string) {
    const firstGated = ConfigLoad.GlobalConfigData?.getInt(FIRST_GATED_SERVER_ROW) ?? 0;
    if (getPlayerRecord().ServerId < firstGated) return true;
    const rule = this.getLockInfo(key);
    return rule !== undefined && isServerOldEnough(ownUnlockContext, rule, firstGated);
  }

  /** Describes how to unlock a feature, as text keys joined by ":". */
  getDesc(key: string) {
    const rule = this.getLockInfo(key);
    if (!rule) return "";
    const texts = [rule.Desc];
    const isOpen = this.isUnlockServerTime(key);
    // The day on which the server opened counts as day 1.
    if (!isOpen) texts.push(`i18n_9990(${getRequiredDays(rule) + 1})`);
    const endsWithUnlock = () => isOpen && !rule.UnlockServerOpen && containsUnlockWord(rule.Desc);
    if (I18N.subLang === I18N_LANGUAGE.ZH && !endsWithUnlock()) texts.push(UNLOCK_TEXT);
    return texts.filter(Boolean).join(":");
  }

  /**
   * Returns whether upgrades of a property are locked, and the level that another property must reach first.
   * The condition in the table looks like "DoubleShotsProp:1000".
   */
  getPropUpgradeLock(prop: string): PropUpgradeLock {
    const [needProp, wanted] = this.getLockInfo(prop)?.UnlockCondition?.split(":") ?? [];
    const level = Number.parseInt(wanted, 10);
    const requiredProp = needProp && getPlayerProp(getPlayerRecord(), needProp);
    return requiredProp && requiredProp.Level < level ? { lock: true, needProp, level } : { lock: false };
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.cfgs = keyRows(tables.UnlockSystemData ?? [], "TargetType");
  }

  private onProgress() {
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  }
}

export const SystemLock = new SystemLockClass();

export { system_unlock_cond_handlers };

core.setModule("SystemLock", SystemLock);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SystemLock: SystemLockClass;
  }
}
