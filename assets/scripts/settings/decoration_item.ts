import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataDecorate } from "#scripts/commons/ranks/gamedata_decorate";
import { GF } from "#scripts/global/definitions/global_functions";

/** The screen in which decorations are selected. */
export interface DecorationBoard {
  readonly chosenId: number;
  choose(id: number): void;
}

export interface DecorationChoice {
  id: number;
  board: DecorationBoard;
}

/** A decoration in the list: owned, worn, or locked. */
export abstract class DecorationItem extends BaseComponent {
  @ncg({ path: "picture", type: "Sprite" }) picture: Sprite;
  @ncg("lock") lock: Node;
  @ncg("redpoint") redpoint: Node;
  @ncg("using") using: Node;
  @ncg("chosen") chosenMark: Node;
  private choice: DecorationChoice;

  initData(choice: DecorationChoice) {
    this.choice = choice;
    const { id, board } = choice;
    this.draw(id);
    this.lock.active = !GameDataDecorate.isOwned(id);
    this.redpoint.active = GameDataDecorate.isNew(id);
    this.using.active = GameDataDecorate.getUsedId(GameDataDecorate.getType(id)) === id;
    this.chosenMark.active = board.chosenId === id;
  }

  @ccg("btn")
  onClickItem() {
    this.choice.board.choose(this.choice.id);
  }

  protected draw(id: number) {
    GF.setTexture(this.picture, GameDataDecorate.getImagePath(id));
  }
}
