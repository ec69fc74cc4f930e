import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import {
  GameDataPrivilegeCards,
  WelfaresPrivilegeCards,
} from "#scripts/commons/shop/gamedata_privilege_cards";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWelfares } from "./gamedata_welfares";

/** Link below video offers that leads to the card that removes all ads. */
@component("ad_privilege_card_jump_view")
export class AdPrivilegeCardJumpView extends BaseView {
  static readonly resPath = "prefab/hall/shop/welfares/ad_privilege_card_jump_view";

  @ncg("jump:but.face.label:lab") text: Label;
  private closeOffer: (() => void) | undefined = undefined;

  /** `callback` closes the window that contains the offer. */
  override init(param?: { callback?: () => void }) {
    super.init(param);
    this.closeOffer = param?.callback;
  }

  override onLoad() {
    super.onLoad();
    const card = GameDataPrivilegeCards.getPrivilegeCardCfgById(SystemInfo.ADPrivilege);
    const name = ShopData.getProductInfo(card?.productId ?? "")?.displayName ?? "";
    this.text.text = `i18n_31210004(${core.I18N.getCfgString(name)})`;
    this.node.active = this.tab >= 0 && GameDataWelfares.isCanOpenPrivilegeCard();
  }

  @ccg("jump:but")
  onClickJump() {
    this.closeOffer?.();
    const extra = { jumpData: { pIdx: this.tab } };
    openWindow("welfares_main_window", { jumpData: { pIdx: WelfaresWindowPageIdx.PrivilegeCard, extra } });
  }

  /** Tab of the card that removes ads; negative if there is no such card. */
  private get tab() {
    return WelfaresPrivilegeCards.indexOf(SystemInfo.ADPrivilege);
  }
}
