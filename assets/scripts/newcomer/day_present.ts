import type { Node } from "#engine/node";
import type { Animation } from "#engine/widgets/animation";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { getGradeImagePath, getItemRow } from "#scripts/global/items/item_rows";

export interface Present {
  /** Kind of the present: 0 for an item, any other number for a gloop. */
  rewardType: number;
  itemID: number;
  gloopID: number;
  count: number;
}

/** Maximum scale of a gloop's figure. Only small gloops reach it. */
const MAX_SCALE = 1.3;
/** Seconds until a claimed day gets its stamp, so that the player has time to notice it. */
export const STAMP_DELAY_SECONDS = 1;

/** ID of the item that represents a gloop among rewards. */
export const getGloopItemId = (gloopId: number) => GameDataRole.getRoleCfgDataById(gloopId)?.noumenonId ?? 0;

/** The present for a day, with a stamp once it has been claimed. */
export abstract class DayPresent extends BaseComponent {
  static override readonly values = ["diamondSpr", "twoSpr"];

  @ncg("title:lab") titleLabel: Label;
  @ncg("layout.iname:lab") nameLabel: Label;
  @ncg("layout.num:lab") countLabel: Label;
  @ncg("icon:spr") icon: Sprite;
  @ncg({ path: "icon:spr.quality_s", type: "Sprite", optional: true }) quality: Sprite | undefined;
  @ncg({ path: "icon:spr.icon2:spr", optional: true }) icon2: Sprite | undefined;
  @ncg({ path: "icon:spr.icon3:spr", optional: true }) icon3: Sprite | undefined;
  @ncg("act") stamp: Node;
  @ncg("act:ani") stampAnimation: Animation;
  @ncg({ path: "role", type: "Skeleton", optional: true }) role: Skeleton | undefined;
  @ncg("ready") readyMark: Node;
  /** Path of the image for gems. By default, the item's own image is shown. */
  diamondSpr = "";
  /** Path of the image for gloops. By default, the gloop's figure is shown. */
  twoSpr = "";

  protected showDay(index: number, present: Present | undefined, state: RewardStatus) {
    if (this.quality) this.quality.node.active = false;
    this.readyMark.active = state === RewardStatus.CanRecevie;
    if (!present) return;
    if (present.rewardType) this.showGloop(present.gloopID);
    else this.showItem(present.itemID);
    this.countLabel.node.active = present.count > 1;
    this.countLabel.text = `${present.count}`;
    this.titleLabel.text = `i18n_973(${index + 1})`;
    this.stamp.active = state === RewardStatus.HasRecevie;
  }

  protected playStamp() {
    const { node } = this.stampAnimation;
    this.scheduleOnce(() => {
      node.active = true;
      node.once(
        "finished",
        () => {
          node.active = this.readyMark.active = false;
          this.stamp.active = true;
        },
        this,
      );
      this.stampAnimation.play();
    }, STAMP_DELAY_SECONDS);
  }

  private showItem(itemId: number) {
    const isGems = itemId === GEM_ID && this.diamondSpr;
    this.showImage(isGems ? this.diamondSpr : GF.getLocalItemPath(itemId));
    this.nameLabel.text = getItemRow(itemId)?.name ?? "";
  }

  private showGloop(gloopId: number) {
    if (this.twoSpr) this.showImage(this.twoSpr);
    else if (this.role) this.showFigure(this.role, gloopId);
    const qualityImage = getGradeImagePath(getGloopItemId(gloopId));
    if (this.quality && qualityImage) {
      this.quality.node.active = true;
      GF.setTexture(this.quality, qualityImage);
    }
    this.nameLabel.text = GameDataRole.getRoleCfgDataById(gloopId)?.roleName ?? "";
  }

  private showImage(path: string) {
    for (const sprite of [this.icon, this.icon2, this.icon3]) if (sprite) GF.setTexture(sprite, path);
  }

  /** Shows the gloop as large as the prefab's space for it allows, up to `MAX_SCALE`. */
  private showFigure(role: Skeleton, gloopId: number) {
    const { width, height } = role.node.parent?.getChildByName("room") ?? this.node;
    fitFigure(role, GameDataRole.getSelfViewRoleId(gloopId), { width, height }, MAX_SCALE);
  }
}
