import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";

type Fields = Record<string, unknown>;

/** Names of the settings that a configuration pass changed, each with its "$". */
export type ConfigUpdateType = readonly string[];

const fieldName = (key: string) => (key.startsWith("$") ? key : `$${key}`);

/**
 * An object whose settings are its fields with a "$" in front. They are filled from the record that the
 * operations configuration holds under `_sysConfigKey`: `{ open: 0 }` there sets `$open` here.
 */
export class ConfigObject {
  /** The operations configuration; it puts itself here when it loads, since it stands on this class. */
  static source: Fields = {};

  declare _sysConfigKey: string;
  /** What the fields held before the configuration named them. */
  private readonly ownValues = new Map<string, unknown>();
  private configured = false;

  constructor() {
    Notifier.listen(FrameEvent.SYS_INIT_CONFIG, this.refreshConfig, this);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, this.refreshConfig, this);
  }

  /** For objects that are no modules: `{ FightLowConfig: { open: 1 } }` names the record and its defaults. */
  initConfig(defaults: Record<string, Fields>) {
    const [[key, values]] = Object.entries(defaults);
    this._sysConfigKey = key;
    for (const [name, value] of Object.entries(values)) this.fields[fieldName(name)] = value;
    this.fillFields();
  }

  isChanged(name: string, changed: ConfigUpdateType) {
    return changed.includes(fieldName(name));
  }

  /** The first configuration pass; the settings are filled. */
  onFirstUpdateConfig(_changed: ConfigUpdateType) {}

  /** Every configuration pass. Overrides call this one first. */
  onConfigUpdate(_changed: ConfigUpdateType) {}

  private get fields() {
    return this as unknown as Fields;
  }

  private refreshConfig() {
    const changed = this.fillFields();
    if (!this.configured) {
      this.configured = true;
      this.onFirstUpdateConfig(changed);
    }
    this.onConfigUpdate(changed);
  }

  private fillFields() {
    const record = ConfigObject.source[this._sysConfigKey];
    const named = new Map(Object.entries(record ?? {}).map(([key, value]) => [fieldName(key), value]));
    const changed: string[] = [];
    const fill = (name: string, value: unknown) => {
      if (this.fields[name] === value) return;
      this.fields[name] = value;
      changed.push(name);
    };
    // A later layer replaces the whole record: what it no longer names is again as it was without one.
    for (const [name, own] of this.ownValues) {
      if (named.has(name)) continue;
      this.ownValues.delete(name);
      fill(name, own);
    }
    for (const [name, value] of named) {
      if (!this.ownValues.has(name)) this.ownValues.set(name, this.fields[name]);
      fill(name, value);
    }
    return changed;
  }
}
