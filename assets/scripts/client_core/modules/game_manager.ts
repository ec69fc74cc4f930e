import { CoreModuleGenerate, Generate } from "./module_generate";

/** Types of the modules on `game`. Each module adds its own in its file. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface GameModules {}

class GameManagerClass extends CoreModuleGenerate<GameModules>("Game") {}

/** The game's own modules, which start together with those of the framework. */
export const GameManager = GameManagerClass.initInstance(GameManagerClass) as GameManagerClass & GameModules;
export { GameManager as game };

export const GameModuleCreate = (name: string) => Generate(name, undefined, GameManager);

declare module "./core_module" {
  interface CoreServices {
    Game: typeof GameManager;
  }
}
