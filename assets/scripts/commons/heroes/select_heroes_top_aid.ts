import { component } from "#engine/component";
import { SelectHeroesTopCell } from "./select_heroes_top_cell";

/** A line-up slot for a supporter. */
@component("select_heroes_top_aid")
export class SelectHeroesTopAid extends SelectHeroesTopCell {
  static override readonly resPath = "prefab/hall/lineup/select_heroes_top_aid";
}
