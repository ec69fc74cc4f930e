import { component } from "#engine/component";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { LineupWindow } from "#scripts/commons/heroes/lineup_window";
import { AppConst } from "#scripts/protocol/app_const";

interface MainLineParam {
  fieldType?: number;
}

/** Who fights the main line. Its places open one after the other. */
@component("select_heroes_window")
export class SelectHeroesWindow extends LineupWindow<MainLineParam | undefined> {
  static readonly resPath = "prefab/hall/lineup/select_heroes_window";

  protected override fightTypeOf(param: MainLineParam | undefined) {
    return param?.fieldType ?? AppConst.MainFieldType;
  }

  protected override rulesOf(param: MainLineParam | undefined) {
    const length = GameDataLineup.getSlotCount(this.fightTypeOf(param));
    return { places: Array.from({ length }, (_, place) => place), closesGaps: true };
  }

  /** Each row opens the place of its number, counted from 1. */
  protected override lockText(place: number) {
    return GameDataLineup.getLockText(place);
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    select_heroes_window: MainLineParam | undefined;
  }
}
