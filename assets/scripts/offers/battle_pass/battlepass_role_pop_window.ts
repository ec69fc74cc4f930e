import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { BattlePassData, type FeaturedRewardParams } from "./battlepass_data";
import { type FeaturedContent, findFeaturedContent, showFigures } from "./featured_reward";
import { getPassPriceText, Pass, passNames } from "./passes";
import { playThemeAnimation } from "./theme_animation";

/** Vertical position for the one season whose animation has to be lower than the others. */
const LOWERED_ANIMATION = { theme: 7, y: -140 };

/** Presents a season's featured reward, and leads to the pass that includes it. */
@component("battlepass_role_pop_window")
export class BattlepassRolePopWindow extends BaseWindow {
  static readonly resPath = "prefab/battlepass/battlepass_role_pop_window";

  override mask = BACKDROP_OPACITY;
  override displayType = DisplayType.FullCover;
  override animType = AnimationType.Scale;

  @ncg("ui.name:lab") nameLabel: Label;
  @ncg("ui.layout") qualityLine: Node;
  @ncg({ path: "ui.layout.quality", type: "Sprite" }) quality: Sprite;
  @ncg("ui.layout.qualityTitle:lab") qualityTitleLabel: Label;
  @ncg("ui.buyPass:but.name:lab") passNameLabel: Label;
  @ncg("ui.buyPass:but.price:lab") priceLabel: Label;
  @ncg({ path: "bg", type: "Sprite" }) bg: Sprite;
  @ncg("role") stage: Node;
  private pass = Pass.advanced;
  private featuredContent: FeaturedContent | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BATTLEPASS_BUY_ITEM, this.showPrice, this);
  }

  override onShow(reward?: FeaturedRewardParams | null) {
    const featuredContent = reward ? findFeaturedContent(reward.itemId) : undefined;
    if (!reward || !featuredContent) {
      if (reward) Log.e(this._TAG, "no featured reward found for item", reward.itemId);
      this.close();
      return;
    }
    this.featuredContent = featuredContent;
    this.pass = reward.index === 1 ? Pass.advanced : Pass.senior;
    this.passNameLabel.text = passNames[this.pass];
    this.showPrice();
    this.showTexts(featuredContent);
    this.showImages(reward, featuredContent);
  }

  @ccg("ui.buyPass:but")
  onClickBuy() {
    openWindow("battlepass_buy_pop_window", this.pass);
  }

  @ccg("ui.help_btn:but")
  onClickHelp() {
    if (!this.featuredContent) return;
    const { costume, gloops, isChoice } = this.featuredContent;
    const roleIds = gloops.map(({ ID }) => ID);
    if (costume) openWindow("personal_role_fashion_info_window", costume);
    else openWindow("personal_role_pop_window", isChoice ? { roleIds } : { roleId: roleIds[0] });
  }

  @ccg("ui.close:but")
  onClickClose() {
    this.close();
  }

  private showPrice() {
    this.priceLabel.text = getPassPriceText(this.pass);
  }

  private showTexts({ gloops, isChoice, costume }: FeaturedContent) {
    this.qualityLine.active = !costume;
    this.nameLabel.text =
      costume?.FashionName ?? gloops.map(({ roleName }) => I18N.getCfgString(roleName)).join("、");
    if (costume) return;
    this.qualityTitleLabel.text = isChoice ? "i18n_13257" : "i18n_13293";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + gloops[0].quality);
  }

  private showImages({ cfg, bg, spine, index }: FeaturedRewardParams, featuredContent: FeaturedContent) {
    GF.setTexture(this.bg, BattlePassData.getThemePath(bg));
    if (cfg.ID === LOWERED_ANIMATION.theme) this.stage.setPosition(0, LOWERED_ANIMATION.y);
    const animation = index === 2 ? `${spine}_2` : spine;
    playThemeAnimation(this.stage, animation, () => showFigures(this.stage, featuredContent));
  }
}
