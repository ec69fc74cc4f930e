import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { Linkage86Manager, VISITOR_COUNT } from "./gamedata_linkage86";
import { Linkage86Tab4Item } from "./linkage86_tab4_item";

const CHEST_IMAGE = "images/event/chest_5_closed";

/** The hunt: the places where visitors hide, and a chest for players who have found them all. */
@component("linkage86_tab4_window")
export class Linkage86Tab4Window extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab4_window";
  static override readonly values = ["linkage86_tab4_item"];

  @ncg("bg.layout") tileList: Node;
  @ncg("bg.box.mask") claimedMask: Node;
  @ncg("bg.glow") glowNode: Node;
  linkage86_tab4_item: Prefab | undefined = undefined;
  private status = RewardStatus.UnDone;
  private glow: GlowRotateAnim | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.refresh, this);
    GlowRotateAnim.createGlow(this.glowNode, (glow) => {
      glow.loadFalse = false;
      this.glow = glow;
    });
  }

  override onEnable() {
    super.onEnable();
    this.refresh();
  }

  @ccg("bg.box")
  onReciveClick() {
    const { tab4GiftId } = Linkage86Manager;
    if (this.status === RewardStatus.HasRecevie) return;
    if (this.status === RewardStatus.CanRecevie) return void GameDataExchange.exchangeIem(tab4GiftId);
    const gift = GameDataExchange.getExchangeConfig(tab4GiftId);
    if (!gift) return;
    openWindow("com_box_tip_window", {
      title: "i18n_676",
      icon_path: CHEST_IMAGE,
      item: gift.content.join(";").replaceAll(":", ","),
    });
  }

  private refresh() {
    this.status = getRewardStatus();
    const isClaimed = this.status === RewardStatus.HasRecevie;
    this.claimedMask.active = isClaimed;
    if (this.status === RewardStatus.CanRecevie) this.glow?.play("glow_color_yellow58");
    else this.glow?.stop();
    for (let index = 0; index < VISITOR_COUNT; index++) this.getOrCreateTile(index).init(index, isClaimed);
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  private getOrCreateTile(index: number) {
    const node =
      this.tileList.children[index] ??
      this.tileList.addChild(GF.instantiate(this.linkage86_tab4_item as Prefab));
    return GF.addScriptComponent(node, Linkage86Tab4Item);
  }
}

/**
 * Status of the chest. Once claimed it stays so, even on a device that doesn't know which visitors were
 * found.
 */
function getRewardStatus() {
  if (Linkage86Manager.isGiftTaken(Linkage86Manager.tab4GiftId)) return RewardStatus.HasRecevie;
  return Linkage86Manager.isAllFound() ? RewardStatus.CanRecevie : RewardStatus.UnDone;
}
