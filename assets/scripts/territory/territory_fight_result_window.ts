import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showRewards } from "#scripts/game_data/show_rewards";
import { TerritoryManager } from "./gamedata_territory";

/** How a fight for a land went, told by a picture of its own for each kind. */
@component("territory_fight_result_window")
export class TerritoryFightResultWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_fight_result_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("win") win: Node;
  @ncg("lose") lose: Node;
  @ncg({ list: "win.win[1-4]" }) wins: Node[];
  @ncg({ list: "lose.lose[1-4]" }) losses: Node[];

  override onShow() {
    const { fightWin = false, fightType } = TerritoryManager.fight ?? {};
    this.win.active = fightWin;
    this.lose.active = !fightWin;
    for (const pictures of [this.wins, this.losses])
      for (const [kind, picture] of pictures.entries()) picture.active = kind === fightType;
  }

  @ccg("close")
  onClickClose() {
    const { fight } = TerritoryManager;
    if (fight?.RescueReward) showRewards(fight.RescueReward);
    if (fight) fight.RescueReward = undefined;
    this.close();
  }
}
