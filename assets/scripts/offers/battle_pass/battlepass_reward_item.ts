import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { SpriteFrame } from "#engine/sprite_frame";
import type { Label } from "#engine/widgets/label";
import { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { getBoxRow, getItemRow } from "#scripts/global/items/item_rows";
import { parseReward } from "#scripts/global/items/reward_entry";
import { type GlowColor, GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { BattlePassData, type RewardRowState } from "./battlepass_data";

const { UnDone, CanRecevie, HasRecevie } = RewardStatus;
const rewardFields = ["normalReward", "advancedReward", "SeniorReward"] as const;

/** The reward of one track at one level. */
@component("battlepass_reward_item")
export class BattlepassRewardItem extends BaseComponent {
  static override readonly values = ["bgGod", "bgGray", "bgBlue", "bgRed"];

  @ncg("bg:spr") bg: Sprite;
  @ncg("itemIcon:spr") itemIcon: Sprite;
  @ncg("count:lab") count: Label;
  @ncg("claimed") claimed: Node;
  @ncg("lock") lock: Node;
  @ncg("glow") glowHolder: Node;
  declare bgGod: SpriteFrame | string;
  declare bgGray: SpriteFrame | string;
  declare bgBlue: SpriteFrame | string;
  declare bgRed: SpriteFrame | string;
  private glow: GlowRotateAnim | undefined = undefined;
  private glowColor: GlowColor = "glow_color_yellow58";
  private track = 0;
  private state: RewardRowState | undefined = undefined;
  private itemId = 0;
  private isBox = false;

  override onLoad() {
    super.onLoad();
    GlowRotateAnim.createGlow(this.glowHolder, (glow) => {
      glow.loadFalse = false;
      this.glow = glow;
      this.showGlow();
    });
  }

  refreshReward(track: number, state: RewardRowState) {
    this.track = track;
    this.state = state;
    this.showReward();
    this.showStatus();
    this.showGlow();
  }

  @ccg("click:but")
  onClick() {
    const featuredReward = this.isFeatured ? BattlePassData.getThemePopWindData(this.track) : null;
    if (this.isClaimable) {
      // For a box with a choice, the player first picks an item. Without a pick, nothing is claimed.
      GameDataGoods.getOptionalBoxIdx([`${this.itemId}:1`], ({ selectItemId: [item = 0] }) =>
        this.claim(item),
      );
    } else if (featuredReward) openWindow(featuredReward.viewname, featuredReward);
    else {
      const { itemId, isBox } = this;
      openWindow("gift_item_tips", { itemId, isBox, pos: this.node.worldPosition });
    }
  }

  private get status() {
    return this.state?.claims[this.track] ?? UnDone;
  }

  private get isLocked() {
    return !BattlePassData.isTrackOpen(this.track);
  }

  private get isClaimable() {
    return this.status === CanRecevie && !this.isLocked;
  }

  /** Whether this is a paid reward at the season's featured level. */
  private get isFeatured() {
    return this.track > 0 && this.state?.cfg?.Level === BattlePassData.titleRewardLevel;
  }

  private claim(item: number) {
    const { track, state } = this;
    if (state?.cfg) void BattlePassData.requestClaimReward(track + 1, state.cfg.ID, item);
  }

  // Drawing

  private showReward() {
    const { item, count = 0 } = parseReward(this.state?.cfg?.[rewardFields[this.track]] ?? "");
    this.itemId = Number(item);
    this.isBox = !getItemRow(this.itemId) && getBoxRow(this.itemId) !== undefined;
    if (!this.isBox && !getItemRow(this.itemId)) {
      Log.d(this._TAG, "no such reward", item);
      GF.setSpriteFrame(this.itemIcon, undefined);
      this.count.text = "";
      return;
    }
    GF.setTexture(this.itemIcon, GF.getLocalItemPath(this.itemId));
    this.count.text = count > 1 ? `x${count}` : "";
  }

  private showStatus() {
    const { status, isFeatured, track } = this;
    const reached = track === 0 ? this.bgBlue : this.bgRed;
    const background = status === UnDone ? this.bgGray : reached;
    GF.setTexture(this.bg, isFeatured ? this.bgGod : background);
    this.glowColor = track === 0 ? "glow_color_blueff" : "glow_color_red5e";
    if (isFeatured) this.glowColor = "glow_color_yellow58";
    this.claimed.active = status === HasRecevie;
    this.lock.active = this.isLocked;
    // Never dim a featured reward.
    const overlay = this.lock.getComponent(Sprite);
    if (overlay) overlay.enabled = !isFeatured;
  }

  private showGlow() {
    if (this.status === CanRecevie) this.glow?.play(this.glowColor);
    else this.glow?.stop();
  }
}
