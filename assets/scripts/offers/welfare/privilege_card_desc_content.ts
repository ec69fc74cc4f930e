import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import type { PrivilegeCard } from "#scripts/commons/shop/gamedata_privilege_cards";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { CardDescContent } from "#scripts/global/items/card_desc_content";
import type { RewardSource } from "#scripts/global/items/reward_entry";

/** The benefits of a privilege card: bonuses, rewards on purchase, and daily rewards. */
@component("privilege_card_desc_content")
export class PrivilegeCardDescContent extends BaseComponent {
  @ncg("ribbon.name:lab") nameLabel: Label;
  @ncg("price:lab") priceLabel: Label;
  @ncg({ path: "grants", comp: CardDescContent, type: CardDescContent }) grants: CardDescContent;
  @ncg("once") once: Node;
  @ncg("once.rewards") onceRewards: Node;
  @ncg("daily.rewards") dailyRewards: Node;
  private shownId = 0;

  showCard({ ID, productId, desc, content }: PrivilegeCard) {
    const product = ShopData.getProductInfo(productId);
    this.priceLabel.text = product ? ShopData.getProductShowPrice(product) : "";
    if (ID === this.shownId) return;
    this.shownId = ID;
    this.nameLabel.text = product?.displayName ?? "";
    this.grants.showLines(core.I18N.getCfgString(desc).split(/\\n|\n/));
    this.once.active = Boolean(product);
    showItems(this.onceRewards, product?.content ?? []);
    showItems(this.dailyRewards, content.split(","));
  }

  /** Shows a free gift instead of a card. */
  showGift(name: string, rewards: readonly RewardSource[]) {
    this.nameLabel.text = name;
    this.priceLabel.text = "i18n_325";
    this.grants.showLines([]);
    this.once.active = false;
    showItems(this.dailyRewards, rewards);
  }
}
