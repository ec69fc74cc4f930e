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

export interface SlotLook {
  /** Item ID and count, such as "11011001:500". */
  reward: string;
  status: RewardStatus;
  isLocked: boolean;
  background: string;
  takenBackground: string;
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
  private look: SlotLook | undefined = undefined;

  show(look: SlotLook) {
    this.look = look;
    const { item, count = 0 } = parseReward(look.reward);
    const isTaken = look.status === RewardStatus.HasRecevie;
    GF.setTexture(this.background, isTaken ? look.takenBackground : look.background);
    GF.setTexture(this.icon, GF.getLocalItemPath(Number(item)));
    this.count.text = `x${count}`;
    this.claimed.active = isTaken;
    this.lock.active = look.isLocked;
    this.glow.loadFalse = false;
    if (this.canClaim) this.glow.play();
    else this.glow.stop();
  }

  @ccg("click:but")
  onClick() {
    if (this.canClaim) this.look?.claim();
    else if (this.look) GF.showItemTips(Number(parseReward(this.look.reward).item), this.icon.node);
  }

  private get canClaim() {
    return this.look?.status === RewardStatus.CanRecevie && !this.look.isLocked;
  }
}
