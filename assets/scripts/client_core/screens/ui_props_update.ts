import { type ComponentClass, findComponentClass } from "#engine/component";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { findDescriptor } from "#scripts/client_core/binding/obs_agency_defprop";
import type { BindingConfig } from "#scripts/client_core/binding/obs_config";
import type { ConfigUpdateType } from "#scripts/client_core/settings/config_object";
import { UIModuleCreate } from "./ui";
import { type ScreenStatics, StaticPropKeys } from "./ui_type";

/** A screen class, with the number of the remote change that was last applied to it. */
type ScreenClass = ScreenStatics & { updateId?: number };

/** Whether a remote value may be assigned to a field. It must not replace a method. */
function isAssignable(type: ScreenClass, field: string) {
  if (field === "__proto__") return false;
  const { value, get, set } = findDescriptor((type as ComponentClass).prototype, field) ?? {};
  return typeof value !== "function" && (!get || set !== undefined);
}

/** Applies changes from the remote configuration to the static fields of screen classes. */
export class UIPropsUpdaterClass extends UIModuleCreate("UIPropsUpdater") {
  $updateConfig: Record<string, ScreenStatics> = {};
  /** Number of the latest remote change, by class name. */
  updateIds: Record<string, number> = {};
  private readonly addedConfigs = new Map<string, ScreenStatics>();
  private lastId = 0;

  override onConfigUpdate(changed: ConfigUpdateType) {
    super.onConfigUpdate(changed);
    if (!this.isChanged("updateConfig", changed)) return;
    for (const className of Object.keys(this.$updateConfig ?? {})) {
      this.addedConfigs.delete(className);
      this.updateIds[className] = ++this.lastId;
    }
  }

  addConfig(className: string, record: ScreenStatics) {
    this.addedConfigs.set(className, record);
    this.updateIds[className] = ++this.lastId;
  }

  getUpdateConfig(className: string) {
    return this.addedConfigs.get(className) ?? this.$updateConfig?.[className];
  }

  /** Applies the latest remote change of a class, once. Existing instances aren't affected. */
  activeConfig(type: ComponentClass, className: string) {
    const record = this.getUpdateConfig(className);
    const screen = type as ScreenClass;
    const updateId = this.updateIds[className];
    if (!record || (Object.hasOwn(screen, "updateId") && screen.updateId === updateId)) return;
    screen.updateId = updateId;
    this.logI("activeConfig ", className, record);
    for (const key of StaticPropKeys) {
      const value = record[key];
      if (value === undefined || value === null) continue;
      if (key === "nodeConfig") this.mergeNodes(screen, value as NodeConfig);
      else if (key === "obsConfig") this.mergeObs(screen, value as BindingConfig);
      else if (key === "uiProps") this.mergeProps(screen, value as Record<string, unknown>);
      else Object.assign(screen, { [key]: value });
    }
  }

  /** Logs the static fields of a class for testers. */
  printUIProps(className: string) {
    const screen = findComponentClass(className) as ScreenStatics | undefined;
    if (!screen) this.logE("printUIProps ", className);
    else this.logD(`【${className}】\n`, Object.fromEntries(StaticPropKeys.map((key) => [key, screen[key]])));
  }

  private mergeNodes(screen: ScreenClass, nodes: NodeConfig) {
    const allowed: NodeConfig = this.filterAssignable(screen, nodes);
    if (allowed.params) allowed.params = this.filterAssignable(screen, allowed.params);
    screen.nodeConfig = { ...readOwnStatic(screen, "nodeConfig"), ...allowed };
    this.logI("parseNodeConfig ", Object.keys(nodes));
  }

  private mergeObs(screen: ScreenClass, { config }: BindingConfig) {
    const entries = [...(readOwnStatic(screen, "obsConfig")?.config ?? [])];
    for (const entry of config) {
      if (entry.replaceIdx !== undefined && entry.replaceIdx >= 0) entries[entry.replaceIdx] = entry;
      else entries.push(entry);
    }
    // Remove gaps, which an index beyond the end leaves.
    screen.obsConfig = { config: entries.filter(Boolean) };
    this.logI(
      "parseObsConfig ",
      config.map((entry) => entry.name),
    );
  }

  private mergeProps(screen: ScreenClass, props: Record<string, unknown>) {
    screen.uiProps = { ...readOwnStatic(screen, "uiProps"), ...this.filterAssignable(screen, props) };
    this.logI("parseUIProps ", props);
  }

  private filterAssignable(screen: ScreenClass, fields: Record<string, unknown>) {
    const entries = Object.entries(fields).filter(([field]) => {
      const isAllowed = isAssignable(screen, field);
      if (!isAllowed) this.logE("can not merge function！", field);
      return isAllowed;
    });
    return Object.fromEntries(entries);
  }
}

/**
 * Returns the value that the class itself sets; undefined if it only inherits one, which its instances get
 * anyway.
 */
function readOwnStatic<Key extends keyof ScreenStatics>(screen: ScreenClass, key: Key) {
  return Object.hasOwn(screen, key) ? screen[key] : undefined;
}

export const UIPropsUpdater = UIPropsUpdaterClass.initInstance(UIPropsUpdaterClass);

declare module "./ui" {
  interface UIServices {
    UIPropsUpdater: UIPropsUpdaterClass;
  }
}
