import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { WingBoard, type WingChoice } from "./wing_board";

/** Page with the normal wings. */
@component("personal_wing_view")
export class PersonalWingView extends BaseView {
  static readonly resPath = "prefab/hall/wing/personal_wing_view";

  @ncg({ path: "board", comp: WingBoard, type: WingBoard }) board: WingBoard;

  initData(choice: WingChoice) {
    this.board.initData(choice);
  }
}
