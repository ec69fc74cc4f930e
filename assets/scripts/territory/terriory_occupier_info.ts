import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import type { GameMap } from "#scripts/entity/game_map";
import { FIGHTER_SLOTS } from "#scripts/game_data/rules/lineup_slots";
import { Const } from "#scripts/global/definitions/const2";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import { drawAvatar, openPlayerCard } from "./territory_avatars";

const HELPER_SLOTS = [3, 4, 5];
const MAX_SIZE = { width: 92, height: 78 };
const MAX_SCALE = 0.5;

/** The player who holds a barbecue. These are fields of the barbecue's record. */
export interface Occupier {
  PlayerUid: number;
  Name: string;
  Fp: number;
  ImageUrl: string;
  GloopImage: string;
  UsingAvatar: number;
  GloopIds: GameMap;
}

/** A gloop of the player who holds the barbecue. */
@component("territory_occupy_hero_item")
export class TerrioryOccupyHeroItem extends BaseComponent {
  @ncg({ path: "figure", type: "Skeleton" }) figure: Skeleton;

  init(gloopId: number) {
    fitFigure(this.figure, gloopId, MAX_SIZE, MAX_SCALE);
  }
}

/** The player who holds a barbecue, and the gloops that guard it. */
@component("terriory_occupier_info")
export class TerrioryOccupierInfo extends BaseComponent {
  @ncg("bg_master.m_icon") avatar: Node;
  @ncg({ path: "bg_master.m_name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "bg_master.m_fp", type: "Label" }) powerLabel: Label;
  @ncg("main_view.layout") mainLayout: Node;
  @ncg("aid_view") aidView: Node;
  @ncg("aid_view.layout") aidLayout: Node;
  @ncg("hero_item") template: Node;
  private playerId = 0;
  private isClickable = false;

  initShow(occupier: Occupier, isClickable = false) {
    this.playerId = occupier.PlayerUid;
    this.isClickable = isClickable;
    drawAvatar(this.avatar, occupier);
    setNameText(this.nameLabel, occupier.Name, Const.NameLimitLength);
    this.powerLabel.text = Util.formatNumber(occupier.Fp);
    this.showGloops(this.mainLayout, FIGHTER_SLOTS, occupier.GloopIds);
    this.showGloops(this.aidLayout, HELPER_SLOTS, occupier.GloopIds);
    this.aidView.active = this.aidLayout.children.length > 0;
  }

  @ccg("btn_det")
  onClickDetails() {
    if (this.isClickable && this.playerId) openPlayerCard(this.playerId);
  }

  private showGloops(layout: Node, slots: readonly number[], gloops: GameMap) {
    for (const [index, slot] of slots.entries()) {
      const gloopId = gloops.get(slot);
      const existing = layout.getChildByName(`place${index}`);
      if (existing) existing.active = Boolean(gloopId);
      if (!gloopId) continue;
      const cell = existing ?? layout.addChild(UIUtils.instantiate(this.template));
      cell.name = `place${index}`;
      cell.active = true;
      (cell.getComponent(TerrioryOccupyHeroItem) ?? cell.addComponent(TerrioryOccupyHeroItem)).init(gloopId);
    }
  }
}
