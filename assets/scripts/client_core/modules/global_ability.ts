import { CoreModuleGenerate } from "./module_generate";

/** An empty module, to which other modules can be added. */
class AbilityLibClass extends CoreModuleGenerate("AbilityLib") {}

export const AbilityLib = AbilityLibClass.initInstance(AbilityLibClass);

declare module "./core_module" {
  interface CoreServices {
    AbilityLib: AbilityLibClass;
  }
}
