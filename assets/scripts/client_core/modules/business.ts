import { CoreModuleGenerate, Generate } from "./module_generate";

/** Types of the modules on `bus`. Each module adds its own in its file, as services do on `core`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface BusinessModules {}

class BusinessClass extends CoreModuleGenerate<BusinessModules>("Business") {
  /** Only accepts names that are declared in `BusinessModules`, so that `getFeature` can find the module. */
  override setModule(name: keyof BusinessModules, module: object) {
    super.setModule(name, module);
  }
}

/** Feature modules, which others look up by name. */
export const bus = BusinessClass.initInstance(BusinessClass) as BusinessClass & BusinessModules;

/**
 * Returns the module of a feature that loads later. All features have loaded before the hall opens, so a
 * missing one was never imported. Folders that load before `commons/` use `providers` instead.
 */
export function getFeature<Name extends keyof BusinessModules & string>(name: Name): BusinessModules[Name] {
  const module = bus.getModule(name, false) as BusinessModules[Name] | undefined;
  if (!module) throw new Error(`${name} is not registered. Import its file in load_list.ts.`);
  return module;
}

export const BusinessModuleCreate = (name: string) => Generate(name, undefined, bus);

declare module "./core_module" {
  interface CoreServices {
    Business: typeof bus;
  }
}
