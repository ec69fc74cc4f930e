import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { DrawMode, PoolName } from "./draw_const";
import { DrawMessage } from "./draw_message";
import { getPoolRecord } from "./gamedata_draw";

/** Button that uses one of the free draws of the day. */
@component("draw_privilege_button")
export class DrawPrivilegeButton extends BaseComponent {
  @ncg({ path: "face.label:lab", type: "Label" }) countLabel: Label;
  @ncg({ path: "face.left", type: "Label" }) leftLabel: Label;
  private drawType = "1";
  private drawMode: DrawMode = "privilege_draw";

  init(drawType: string, _name: PoolName, drawMode: DrawMode, drawCnt: number) {
    this.drawType = drawType;
    this.drawMode = drawMode;
    this.countLabel.text = `i18n_11735(${drawCnt})`;
    const maxCount = GameDataPlayer.getGamePlayer().OtherPropMgr.FreeCallProp.Value;
    this.leftLabel.text = `${maxCount - (getPoolRecord(drawType)?.FreeCallCount ?? 0)}/${maxCount}`;
  }

  @ccg("")
  onClickFree() {
    DrawMessage.reqDrawCard(this.drawType, this.drawMode);
  }
}
