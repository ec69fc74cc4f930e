import type { AnyEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { LogAbility } from "#scripts/client_core/reports/log";
import { ConfigObject, type ConfigUpdateType } from "#scripts/client_core/settings/config_object";
import { mixins } from "./ts_utils";

export interface ModuleConfig {
  /** Name of the module, also the key of its settings and its log tag. */
  name: string;
  /** Event that starts the module. */
  initStartEvent?: AnyEvent;
}

/** Methods that the boot calls if a module has them. */
export interface ModuleLike {
  onModuleInitStart?(): void;
  onModuleInitEnd?(): void;
}

/** Names of missing modules that were looked up. Each only causes one warning. */
const missedNames = new Set<string>();

/**
 * A service of the framework, which can also hold further services. `Members` declares their names and types.
 */
export class ModuleBaseClass<Members extends object = object> extends mixins(LogAbility)(
  class extends ConfigObject {},
) {
  $open = true;
  override $openLog = true;
  config: ModuleConfig;
  subModules = new Map<string, ModuleLike>();
  override _sysConfigKey: string;
  override _TAG: string;

  constructor(config: ModuleConfig) {
    super();
    this.config = config;
    this._sysConfigKey = config.name;
    this._TAG = config.name;
    if (config.initStartEvent) Notifier.listen(config.initStartEvent, this.onModuleInitStart, this, true);
  }

  /** Lets the holder mute this module's log together with its own. */
  initModuleTag(holder: LogAbility) {
    if (this._TAG) holder.addIncludeTags(this._TAG);
  }

  override onConfigUpdate(changed: ConfigUpdateType) {
    super.onConfigUpdate(changed);
    if (this.isChanged("$openLog", changed)) this.updateLog();
  }

  getConfig() {
    return this.config;
  }

  onModuleInitStart() {
    this.callMembers("onModuleInitStart");
  }

  onModuleInitEnd() {
    this.callMembers("onModuleInitEnd");
  }

  /** Looks up a module that may be missing. Modules that always exist are read as properties instead. */
  getModule<Name extends keyof Members & string>(name: Name, warn?: boolean): Members[Name] | undefined;
  getModule(name: string, warn?: boolean): ModuleLike | undefined;
  getModule(name: string, warn = true) {
    const module = this.subModules.get(name);
    if (!module && warn && !missedNames.has(name)) {
      missedNames.add(name);
      this.logW("缺少弱依赖模块：", name);
    }
    return module;
  }

  setModule(name: string, module: object) {
    if (!module) return this.logE("setModule fail, mod is undefined", name);
    if (this.subModules.has(name)) return this.logE("setModule fail, already exist", name);
    this.subModules.set(name, module);
    if (module instanceof ModuleBaseClass) module.initModuleTag(this);
    Object.defineProperty(this, name, {
      enumerable: true,
      get: () => this.subModules.get(name) ?? this.logE("缺少强依赖模块：", name),
    });
  }

  getSubModules() {
    return this.subModules;
  }

  private callMembers(step: "onModuleInitStart" | "onModuleInitEnd") {
    for (const [name, module] of this.subModules) {
      try {
        module[step]?.();
      } catch (error) {
        reportException(this._TAG, `${step} of ${name} failed:`, error);
      }
    }
  }
}
