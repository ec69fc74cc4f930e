import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { GlowRotateAnim } from "#scripts/global/widgets/glow_rotate_anim";

export interface SlotContent {
  /** Item ID and count, such as "11011001:500". */
  reward: string;
  status: RewardStatus;
  isLocked: boolean;
  background: string;
  claimedBackground: string;
  claim(): void;
}

/** A reward of the week pass. */
@component("week_battle_pass_slot")
export class WeekBattlePassSlot extends BaseComponent {
  @ncg("bg:spr") background: Sprite;
  @ncg("itemIcon:spr") icon: Sprite;
  @ncg("count:lab") count: Label;
  @ncg("claimed") claimed: Node;
  @ncg("lock") lock: Node;
  @ncg({ path: "glow", comp: GlowRotateAnim, type: GlowRotateAnim }) glow: GlowRotateAnim;
  private content: SlotContent | undefined = undefined;

  show(content: SlotContent) {
    this.content = content;
    const { item, count = 0 } = parseReward(content.reward);
    const isTaken = content.status === RewardStatus.HasRecevie;
    GF.setTexture(this.background, isTaken ? content.claimedBackground : content.background);
    GF.setTexture(this.icon, GF.getLocalItemPath(Number(item)));
    this.count.text = `x${count}`;
    this.claimed.active = isTaken;
    this.lock.active = content.isLocked;
    this.glow.loadFalse = false;
    if (this.canClaim) this.glow.play();
    else this.glow.stop();
  }

  @ccg("click:but")
  onClick() {
    if (this.canClaim) this.content?.claim();
    else if (this.content) GF.showItemTips(Number(parseReward(this.content.reward).item), this.icon.node);
  }

  private get canClaim() {
    return this.content?.status === RewardStatus.CanRecevie && !this.content.isLocked;
  }
}
