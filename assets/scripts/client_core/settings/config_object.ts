import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

type Fields = Record<string, unknown>;

/** Names of the settings that a configuration update changed, each with its "$". */
export type ConfigUpdateType = readonly string[];

const toFieldName = (key: string) => (key.startsWith("$") ? key : `$${key}`);

/**
 * An object with settings: its fields that begin with "$". Their values come from the record under
 * `_sysConfigKey` in the operator's configuration, where `{ open: 0 }` sets `$open`.
 */
export class ConfigObject {
  /** The operator's configuration. It sets itself here when it loads, because it imports this class. */
  static source: Fields = {};

  declare _sysConfigKey: string;
  /** Values that the fields had before the configuration changed them. */
  private readonly originalValues = new Map<string, unknown>();
  private isConfigured = false;

  constructor() {
    Notifier.listen(FrameEvent.SYS_INIT_CONFIG, this.refreshConfig, this);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, this.refreshConfig, this);
  }

  /**
   * Sets the settings key and defaults of an object that isn't a module: `{ FightLowConfig: { open: 1 } }`.
   */
  initConfig(defaults: Record<string, Fields>) {
    const [[key, values]] = Object.entries(defaults);
    this._sysConfigKey = key;
    for (const [name, value] of Object.entries(values)) this.fields[toFieldName(name)] = value;
    this.fillFields();
  }

  isChanged(name: string, changed: ConfigUpdateType) {
    return changed.includes(toFieldName(name));
  }

  /** Hook for the first configuration update. Called after the settings have been filled. */
  onFirstUpdateConfig(_changed: ConfigUpdateType) {}

  /** Hook for every configuration update. Overrides have to call this method first. */
  onConfigUpdate(_changed: ConfigUpdateType) {}

  private get fields() {
    return this as unknown as Fields;
  }

  private refreshConfig() {
    const changedNames = this.fillFields();
    if (!this.isConfigured) {
      this.isConfigured = true;
      this.onFirstUpdateConfig(changedNames);
    }
    this.onConfigUpdate(changedNames);
  }

  private fillFields() {
    const record = ConfigObject.source[this._sysConfigKey];
    const valuesByName = new Map(
      Object.entries(record ?? {}).map(([key, value]) => [toFieldName(key), value]),
    );
    const changedNames: string[] = [];
    const fill = (name: string, value: unknown) => {
      if (this.fields[name] === value) return;
      this.fields[name] = value;
      changedNames.push(name);
    };
    // Restore the fields that a later layer doesn't contain, because it replaces the whole record.
    for (const [name, value] of this.originalValues) {
      if (valuesByName.has(name)) continue;
      this.originalValues.delete(name);
      fill(name, value);
    }
    for (const [name, value] of valuesByName) {
      if (!this.originalValues.has(name)) this.originalValues.set(name, this.fields[name]);
      fill(name, value);
    }
    return changedNames;
  }
}
