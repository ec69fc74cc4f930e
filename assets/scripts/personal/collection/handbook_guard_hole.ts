import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GuardHole } from "#scripts/entity/guard_records";
import { hasNewBonus, isHoleLocked } from "#scripts/game_data/rules/guard_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { guards } from "./guards";

/** A guard's stat bonus, and the new one that may replace it. */
@component("handbook_guard_hole")
export class HandbookGuardHole extends BaseComponent {
  @ncg({ path: "lock", type: "Sprite" }) lock: Sprite;
  @ncg({ path: "lock", type: "Button" }) lockButton: Button;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg("gift:lab") giftLabel: Label;
  @ncg("new") newGiftNode: Node;
  @ncg({ path: "new.quality", type: "Sprite" }) newQuality: Sprite;
  @ncg("new.gift:lab") newGiftLabel: Label;
  private guardId = 0;
  private hole: GuardHole;

  initData(guardId: number, hole: GuardHole) {
    this.guardId = guardId;
    this.hole = hole;
    const { Attr, NewAttr } = hole;
    this.lockButton.actionKey = isHoleLocked(hole);
    GF.setTexture(this.lock, `images/icon/${isHoleLocked(hole) ? "lock" : "unlock"}`);
    GF.setTexture(this.quality, `images/icon/quality_${Attr.Quality}`);
    this.giftLabel.text = guards.getGiftText(Attr);
    this.newGiftNode.active = hasNewBonus(hole);
    if (!this.newGiftNode.active) return;
    GF.setTexture(this.newQuality, `images/icon/quality_${NewAttr.Quality}`);
    this.newGiftLabel.text = guards.getGiftText(NewAttr);
  }

  @ccg("lock")
  onClickLock() {
    guards.switchLock(this.guardId, this.hole);
  }
}
