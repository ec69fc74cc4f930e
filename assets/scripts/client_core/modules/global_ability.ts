import { CoreModuleGenerate } from "./module_generate";

/** A holder without operations of its own. */
class AbilityLibClass extends CoreModuleGenerate("AbilityLib") {}

export const AbilityLib = AbilityLibClass.initInstance(AbilityLibClass);

declare module "./core_module" {
  interface CoreServices {
    AbilityLib: AbilityLibClass;
  }
}
