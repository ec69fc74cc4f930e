import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequest } from "#scripts/protocol/send_request";
import { getOwnId } from "./territory_lands";

/** The gloops that defend a camp: those before the first empty slot of its line-up. */
@component("territory_defenders")
export class TerritoryDefenders extends BaseComponent {
  @ncg("spine_view") group: Node;
  @ncg({ list: "spine_view.spine[1-6]", type: "Skeleton" }) figures: Skeleton[];
  @ncg({ list: "spine_view.wing[1-6]", type: "Skeleton" }) wings: Skeleton[];
  private owner = 0;

  async showOwner(PlayerUid: number) {
    this.owner = PlayerUid;
    const lineup = await sendRequest("GetBattleLineup", { PlayerUid, Type: AppConst.DomainFight });
    // Ignore the response if another camp is shown by now.
    if (lineup.Code || !this.isAlive || this.owner !== PlayerUid) return;
    const ids: number[] = [...(lineup.GloopIds ?? [])];
    const gap = ids.findIndex((id) => !id);
    const count = gap < 0 ? ids.length : gap;
    const { FashionIds = [], WingGroupIds = [], SeniorWingIds = [] } = lineup;
    screenReveal.hidePartUntilLoaded(this.group);
    for (const [index, figure] of this.figures.entries()) {
      const isDefender = index < count;
      const wing = this.wings[index];
      figure.node.active = wing.node.active = isDefender;
      if (!isDefender) continue;
      showFigure(figure, getFeature("gamedata_role").getViewRoleId(ids[index], FashionIds[index]));
      const wingData = getFeature("GameDataWing");
      if (PlayerUid === getOwnId()) wingData.setWingSpine(wing, ids[index]);
      else wingData.setOhterPlayerWingSpine(wing, WingGroupIds[index] ?? 0, SeniorWingIds[index] ?? 0);
    }
  }
}
