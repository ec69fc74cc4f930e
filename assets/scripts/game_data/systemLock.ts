import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { I18N_LANGUAGE } from "#scripts/client_core/texts/i18n_const";
import "#scripts/client_core/time/time_scheduler";
import { playerProp } from "#scripts/entity/player_props";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ConfigLoad } from "./config_load";
import { gamePlayer } from "./own_record";
import { areConditionsMet, FIRST_GATED_SERVER, isServerOldEnough } from "./rules/unlocks";
import { type Keyed, keyRows } from "./tables/config_data";
import type { LoadedTables, TableRow } from "./tables/table_rows";
import { ownCase } from "./unlock_conditions";

type Rule = TableRow<"UnlockSystemData">;

export interface PropUpgradeLock {
  lock: boolean;
  /** The property that must reach `level` first. */
  needProp?: string;
  level?: number;
}

/** "Unlock", which Chinese texts end with. */
const UNLOCK = "i18n_18";
const SAYS_UNLOCK = /解锁|解鎖/;

/** Days that the player's server must have been open. */
const daysOf = ({ UnlockServerOpen }: Rule) => Number.parseInt(UnlockServerOpen || "1", 10);

const saysUnlock = (text: string) => text !== "" && SAYS_UNLOCK.test(I18N.getCfgString(text));

/**
 * Which features are open, and how to open the others. Every answer is worked out from the player's record when it
 * is asked for; `SYSTEM_UNLOCK` tells when it is worth asking again.
 */
export class SystemLockClass {
  /** The rules by unlock key. Without them everything is locked. */
  cfgs: Keyed<Rule> = keyRows<Rule>([], "TargetType");

  constructor() {
    Notifier.listen(GameEventType.CONFIG_LOADED, this.onTablesLoaded, this);
    Notifier.listen(GameEventType.UPDATE_MAX_PROGRESS, this.onProgress, this);
    // Some features wait for a day, and not every player gets on with the story meanwhile.
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onProgress, this);
  }

  isUnlock(key: string) {
    // Operators close a feature with a setting of its name, which beats the testers' switch.
    if ((SystemInfo as unknown as Record<string, unknown>)[key] === 0) return false;
    if (SystemInfo.unLockAll) return true;
    const rule = this.getLockInfo(key);
    return rule !== undefined && this.isUnlockServerTime(key) && areConditionsMet(ownCase, rule);
  }

  getLockInfo(key: string): Rule | undefined {
    return this.cfgs[key];
  }

  /** Whether the player's server has been open for long enough. */
  isUnlockServerTime(key: string) {
    const firstGated = ConfigLoad.GlobalConfigData?.getInt(FIRST_GATED_SERVER) ?? 0;
    if (gamePlayer().ServerId < firstGated) return true;
    const rule = this.getLockInfo(key);
    return rule !== undefined && isServerOldEnough(ownCase, rule, firstGated);
  }

  /** Tells the player how to open a feature, as a text of keys. */
  getDesc(key: string) {
    const rule = this.getLockInfo(key);
    if (!rule) return "";
    const texts = [rule.Desc];
    const isOpen = this.isUnlockServerTime(key);
    // The first day is that of the server's opening.
    if (!isOpen) texts.push(`i18n_9990(${daysOf(rule) + 1})`);
    const isComplete = () => isOpen && !rule.UnlockServerOpen && saysUnlock(rule.Desc);
    if (I18N.subLang === I18N_LANGUAGE.ZH && !isComplete()) texts.push(UNLOCK);
    return texts.filter(Boolean).join(":");
  }

  /** Some properties wait for the level of another one: "DoubleShotsProp:1000". */
  getPropUpgradeLock(prop: string): PropUpgradeLock {
    const [needProp, wanted] = this.getLockInfo(prop)?.UnlockCondition?.split(":") ?? [];
    const level = Number.parseInt(wanted, 10);
    const needed = needProp && playerProp(gamePlayer(), needProp);
    return needed && needed.Level < level ? { lock: true, needProp, level } : { lock: false };
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.cfgs = keyRows(tables.UnlockSystemData ?? [], "TargetType");
  }

  private onProgress() {
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  }
}

export const SystemLock = new SystemLockClass();

core.setModule("SystemLock", SystemLock);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SystemLock: SystemLockClass;
  }
}
