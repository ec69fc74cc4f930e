import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { Linkage86Manager } from "./gamedata_linkage86";

const LINK_IDS = [1, 2, 3, 4, 5, 6];
const IMAGE_FOLDER = "images/hall/community/";
const CLOSED_COLOR = "#3a3a3a";

const getRow = (link: number) => ConfigLoad.CommunityConfigData.getOne(link);

function isOpen(link: number) {
  const row = getRow(link);
  return row !== undefined && GF.isOpenTimeByBeginRunTime(row.BeginTime, row.RunTime);
}

/** Links to the game's web pages, where players meet. */
@component("linkage86_community")
export class Linkage86Community extends BaseComponent {
  override onLoad() {
    super.onLoad();
    for (const link of LINK_IDS) this.showLink(link);
  }

  @ccg(LINK_IDS.map((link) => ({ node: `Community_${link - 1}`, customEventData: link })))
  onClickToggle(_event: unknown, link: number) {
    core.Device.openUrl({ url: getRow(link)?.defaultCount ?? "" });
    const badge = this.getBadge(link);
    if (!isOpen(link) || !badge.active) return;
    badge.active = false;
    Linkage86Manager.clearCommunityRed(link);
  }

  private getLinkNode(link: number) {
    return this.node.getChildByName(`Community_${link - 1}`) as Node;
  }

  private getBadge(link: number) {
    return this.getLinkNode(link).getChildByName("guangquan")?.children[0] as Node;
  }

  private showLink(link: number) {
    const node = this.getLinkNode(link);
    const row = getRow(link);
    // Hide links without an address.
    node.active = Boolean(row?.defaultCount);
    if (!row) return;
    const name = node.getChildByName("time")?.getComponent(Label);
    const icon = node.getChildByName("icon")?.getComponent(Sprite);
    const halo = node.getChildByName("guangquan");
    if (name) name.text = row.des;
    if (icon) {
      GF.setTexture(icon, IMAGE_FOLDER + row.icon);
      icon.color = isOpen(link) ? "#ffffff" : CLOSED_COLOR;
    }
    if (halo) halo.active = isOpen(link);
    this.getBadge(link).active = Linkage86Manager.getCommunityRed(link);
  }
}
