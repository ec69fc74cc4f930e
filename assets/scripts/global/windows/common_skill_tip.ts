import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { Align } from "#engine/widgets/align";
import type { Label } from "#engine/widgets/label";
import type { Layout } from "#engine/widgets/layout";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { BaseWindow } from "#scripts/client_core/screens/base_window";

/** Distance between the touched image and the box above it. */
const BUBBLE_OFFSET_Y = 130;
/**
 * Maximum horizontal distance of the box from the middle of the screen. Beyond it, the box would leave the
 * screen.
 */
const MAX_OFFSET_X = 87;
/** Difference between the height of the box and that of its texts. */
const PADDING = 80;

/** Describes a skill, above its image. */
@component("common_skill_tip")
export class CommonSkillTip extends BaseWindow {
  static readonly resPath = "prefab/common/common_skill_tip";

  override mask = 0;
  override clickHide = true;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.arrow") arrowNode: Node;
  @ncg({ path: "windowNode.bg.layout", type: "Layout" }) layoutNode: Layout;
  @ncg({ path: "windowNode.bg.layout.name", type: "Label" }) nameLab: Label;
  @ncg({ path: "windowNode.bg.layout.des", type: "Label" }) desLab: Label;

  /** Describes a skill. `pos` is the world position of its image, `data` its ID. */
  override onShow({ pos, data }: { pos: Point; data: number | string }) {
    const skill = getGameTables()?.SkillData?.getDataById(Number(data));
    if (!skill) return this.close();
    const box = this.windowNode as Node;
    const point = this.node.toLocal(pos.x, pos.y);
    const x = Math.max(-MAX_OFFSET_X, Math.min(MAX_OFFSET_X, point.x));
    box.setPosition(x, point.y + BUBBLE_OFFSET_Y);
    this.arrowNode.x = point.x - x;
    this.nameLab.text = skill.SkillName;
    this.desLab.text = skill.SkillInfo;
    this.layoutNode.updateLayout();
    box.height = this.layoutNode.node.height + PADDING;
    this.arrowNode.getComponent(Align)?.updateAlignment();
  }
}
