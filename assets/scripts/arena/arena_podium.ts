import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ArenaEntry } from "#scripts/commons/fights/arena_lists";
import { showFighterName } from "#scripts/commons/fights/arena_players";
import { ArenaFigure } from "./arena_figure";

/** One of the three places on the podium. */
@component("ArenaPodiumPlace")
export class ArenaPodiumPlace extends BaseComponent {
  @ncg({ path: "figure", comp: ArenaFigure, type: ArenaFigure }) figure: ArenaFigure;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("none") none: Node;

  show(entry: ArenaEntry | undefined) {
    this.none.active = !entry;
    void this.figure.show(entry);
    this.scoreLabel.text = entry ? `${entry.Score}` : "";
    if (entry) showFighterName(this.nameLabel, entry);
    else this.nameLabel.text = "";
  }
}

/** The top three players, on a podium. */
@component("ArenaPodium")
export class ArenaPodium extends BaseComponent {
  @ncg({ list: "place[1-3]", comp: ArenaPodiumPlace, type: ArenaPodiumPlace }) places: ArenaPodiumPlace[];

  show(entries: readonly ArenaEntry[]) {
    for (const [i, place] of this.places.entries()) place.show(entries[i]);
  }
}
