import { CoreModuleGenerate, Generate } from "./module_generate";

/** The business modules on `bus`; each adds its line in its own file, as services do on `core`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface BusinessModules {}

class BusinessClass extends CoreModuleGenerate<BusinessModules>("Business") {}

/** Feature modules that others reach by name. */
export const bus = BusinessClass.initInstance(BusinessClass) as BusinessClass & BusinessModules;

/**
 * A feature that loads later, or not at all: looked up when it is needed, and nothing while it is missing. Its type is
 * the feature's own, so whoever asks declares nothing.
 */
export const neighbour = <Name extends keyof BusinessModules & string>(name: Name) =>
  bus.getModule(name, false) as BusinessModules[Name] | undefined;

export const BusinessModuleCreate = (name: string) => Generate(name, undefined, bus);

declare module "./core_module" {
  interface CoreServices {
    Business: typeof bus;
  }
}
