import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { GameDataPartner } from "./gamedata_partner";
import { ListItemFinder } from "./list_item_finder";
import { PartnerBattleItem } from "./partner_battle_item";
import "./partner_cell";
import { PartnerItem } from "./partner_item";
import "./partner_type_com";
import { WornTab } from "./worn_tab";

/** Position of an image that players can find on this page during the crossover event. */
const HIDDEN_VISITOR = { index: 4, pos: { x: -250, y: 15 } };

/** The pets: five active ones, and the list of all. */
@component("partner_view")
export class PartnerView extends WornTab {
  static readonly resPath = "prefab/hall/partner/partner_view";

  protected override readonly goods = GameDataPartner;
  protected override readonly choosingEvent = GameEventType.SELECT_PARTNER_ITEM;
  protected override readonly badgeKeys = {
    enhance: RedDotKey.PartnerEnhance,
    wearBest: RedDotKey.PartnerOneKey,
  };

  @ncg({ path: "bg_node.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ list: "bg_node.battle_content.battle_item[1-5]", comp: PartnerBattleItem, type: PartnerBattleItem })
  slots: PartnerBattleItem[];
  @ncg("bg_node.select_item") selectItem: Node;
  @ncg("bg_node.cancel_btn") cancelButton: Node;
  @ncg({ path: "bg_node.btn_enhance", type: "Button" }) enhanceButton: Button;
  @ncg("bg_node.btn_enhance.redpoint") enhanceBadge: Node;
  @ncg({ path: "bg_node.btn_onekey", type: "Button" }) wearBestButton: Button;
  @ncg("bg_node.btn_onekey.redpoint") wearBestBadge: Node;
  @ncg("bg_node.layout.prop:lab") bonusLabel: Label;

  override onLoad() {
    super.onLoad();
    const itemFinder = new ListItemFinder(this.list, PartnerItem);
    messageManager.listen(ClientProtocols.PartnerUpgrade, this.onUpgraded, this);
    Notifier.listen(
      GameEventType.GUIDE_AUTO_SCROLL,
      ({ name }) => name === "partner_view" && itemFinder.scrollTo(),
      this,
    );
    registerGuideTargets(this, {
      max_partner: () => itemFinder.find(GameDataPartner.getMaxPartner()),
      partner_onekey: () => this.wearBestButton.node,
    });
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.node });
  }

  @ccg("bg_node.btn_enhance")
  onClickEnhance() {
    this.enhanceAll();
  }

  @ccg("bg_node.btn_onekey")
  onClickWearBest() {
    this.goods.partnerOneKeyWear();
  }

  @ccg("bg_node.cancel_btn")
  onClickCancel() {
    this.goods.stopChoosing();
  }
}
