import { CoreModuleGenerate } from "./module_generate";

/** Module that only holds other modules. */
class AbilityLibClass extends CoreModuleGenerate("AbilityLib") {}

export const AbilityLib = AbilityLibClass.initInstance(AbilityLibClass);

declare module "./core_module" {
  interface CoreServices {
    AbilityLib: AbilityLibClass;
  }
}
