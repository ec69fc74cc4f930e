import { CoreModuleGenerate, Generate } from "./module_generate";

/** The business modules on `bus`; each adds its line in its own file, as services do on `core`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface BusinessModules {}

class BusinessClass extends CoreModuleGenerate<BusinessModules>("Business") {
  /** A module without its line in `BusinessModules` would be there, and nobody could ask for it. */
  override setModule(name: keyof BusinessModules, module: object) {
    super.setModule(name, module);
  }
}

/** Feature modules that others reach by name. */
export const bus = BusinessClass.initInstance(BusinessClass) as BusinessClass & BusinessModules;

/**
 * A feature that loads later, looked up when it is needed. Its type is the feature's own, so whoever asks declares
 * nothing. All of them are there before the hall opens: one that is missing was never imported. Folders before `commons/`
 * have `answers` instead.
 */
export function neighbour<Name extends keyof BusinessModules & string>(name: Name): BusinessModules[Name] {
  const module = bus.getModule(name, false) as BusinessModules[Name] | undefined;
  if (!module) throw new Error(`Nothing has brought ${name}: is its file imported in load_list.ts?`);
  return module;
}

export const BusinessModuleCreate = (name: string) => Generate(name, undefined, bus);

declare module "./core_module" {
  interface CoreServices {
    Business: typeof bus;
  }
}
