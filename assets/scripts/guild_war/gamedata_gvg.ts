import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { WarRanking } from "./gvg_ranking";

/** The weekly war of the guilds, for everybody who asks. */
export class GameDataGVGClass extends WarRanking {
  init() {
    this.initSchedule();
    this.initMirror();
    this.initConnection();
  }

  isInGvgScene() {
    return ViewFactory.findWindow("gvg_window").length > 0;
  }
}

export const GameDataGVG = new GameDataGVGClass();

bus.setModule("GameDataGVG", GameDataGVG);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataGVG: GameDataGVGClass;
  }
}
