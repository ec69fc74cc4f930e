import { core } from "./core_module";
import { ModuleBaseClass, type ModuleConfig } from "./module_base";

/**
 * Creates the base class of a module that registers itself on `parent`:
 *
 *     class MessageClass extends Generate("Message", undefined, game) {}
 *     export const Message = MessageClass.initInstance(MessageClass);
 */
export function Generate<Members extends object = object>(
  name: string,
  config: Partial<ModuleConfig> | undefined,
  parent: ModuleBaseClass,
) {
  return class extends ModuleBaseClass<Members> {
    /** Creates and registers the singleton; later calls return the same instance. */
    static initInstance<Instance extends object>(type: new () => Instance): Instance {
      const existing = parent.getModule(name, false);
      if (existing instanceof type) return existing;
      const instance = new type();
      parent.setModule(name, instance);
      return instance;
    }

    constructor() {
      super({ name, ...config });
    }
  };
}

/** Creates the base class of a service on `core`. */
export function CoreModuleGenerate<Members extends object = object>(
  name: string,
  config?: Partial<ModuleConfig>,
) {
  return Generate<Members>(name, config, core);
}
