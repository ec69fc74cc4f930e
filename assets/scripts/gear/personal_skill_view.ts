import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { GameDataSkill } from "./gamedata_skill";
import { ListItemFinder } from "./list_item_finder";
import { PersonalSkillBattleItem } from "./personal_skill_battle_item";
import "./personal_skill_cell";
import { PersonalSkillItem } from "./personal_skill_item";
import { WornTab } from "./worn_tab";

/** Index of the skill books among the shop's draws. */
const SKILL_BOOK_POOL_INDEX = 1;

/** The skill books: six that are used in a fight, and the list of all. */
@component("personal_skill_view")
export class PersonalSkillView extends WornTab {
  static readonly resPath = "prefab/hall/personal/skill/personal_skill_view";

  protected override readonly goods = GameDataSkill;
  protected override readonly choosingEvent = GameEventType.SELECT_SKILL_ITEM;
  protected override readonly badgeKeys = {
    enhance: RedDotKey.SkillEnhance,
    wearBest: RedDotKey.SkillOneKey,
  };

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({
    list: "content_bg1.layout.skill_item[1-6]",
    comp: PersonalSkillBattleItem,
    type: PersonalSkillBattleItem,
  })
  slots: PersonalSkillBattleItem[];
  @ncg("select_item") selectItem: Node;
  @ncg("cancel_btn") cancelButton: Node;
  @ncg({ path: "btn_enhance_all", type: "Button" }) enhanceButton: Button;
  @ncg("btn_enhance_all.redpoint") enhanceBadge: Node;
  @ncg({ path: "btn_onekey", type: "Button" }) wearBestButton: Button;
  @ncg("btn_onekey.redpoint") wearBestBadge: Node;
  @ncg("btn_pub") drawButton: Node;
  @ncg("layout.prop:lab") bonusLabel: Label;

  override onLoad() {
    super.onLoad();
    const itemFinder = new ListItemFinder(this.list, PersonalSkillItem);
    messageManager.listen(ClientProtocols.SkillUpgrade, this.onUpgraded, this);
    registerGuideTargets(this, {
      max_skill: () => itemFinder.find(GameDataSkill.getMaxSkill()),
      skill_pos_2: () => this.slots[1].node,
      skill_enhanceAll: () => this.enhanceButton.node,
      skill_onekey: () => this.wearBestButton.node,
    });
  }

  @ccg("btn_enhance_all")
  onClickEnhance() {
    this.enhanceAll();
  }

  @ccg("btn_onekey")
  onClickWearBest() {
    this.goods.partnerOneKeyWear();
  }

  @ccg("cancel_btn")
  onClickCancel() {
    this.goods.stopChoosing();
  }

  @ccg("btn_pub")
  onClickDraw() {
    ViewFactory.closeAllWindow();
    getFeature("Zhtw_Draw").jumpIndex = SKILL_BOOK_POOL_INDEX;
    Jump.to(JumpTarget.ShopView, { pages: 0 });
  }

  /**
   * Shows the button that equips the strongest books. If the player already wears them, shows a button to get
   * more books instead. Hides both while the player is choosing a slot.
   */
  protected override updateWearBestButton() {
    const canWear = this.goods.canOneKeyWear();
    this.wearBestButton.node.active = canWear && !this.isChoosing;
    this.drawButton.active = !canWear && !this.isChoosing;
  }
}
