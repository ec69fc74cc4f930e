import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataWing } from "./gamedata_wing";
import { WingBoard, type WingChoice } from "./wing_board";

/** The wing window of a game without senior wings. */
@component("personal_wing_window")
export class PersonalWingWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/wing/personal_wing_window";

  override displayType = DisplayType.FullCover;
  override mask = 204;
  override autoRelease = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.board", comp: WingBoard, type: WingBoard }) board: WingBoard;

  override onShow(choice: WingChoice) {
    const { list } = this.board;
    this.board.initData(choice, () =>
      list.scrollToQuality(GameDataWing.getWingQuality(choice.groupId), GameDataWing.getShowData()),
    );
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }
}
