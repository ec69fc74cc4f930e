import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { Align } from "#engine/widgets/align";
import type { Label } from "#engine/widgets/label";
import type { Layout } from "#engine/widgets/layout";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { gameTables } from "#scripts/client_core/modules/game_tables";
import { BaseWindow } from "#scripts/client_core/screens/base_window";

/** How far the box stands above what was touched. */
const ABOVE = 130;
/** Further to the side it would leave the screen. */
const MOST_ASIDE = 87;
/** Of the box, around its texts. */
const RIMS = 80;

/** Tells what a skill does, above its picture. */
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

  /** `pos` is the world position of the picture, `data` the skill's id. */
  override onShow({ pos, data }: { pos: Point; data: number | string }) {
    const skill = gameTables()?.SkillData?.getDataById(Number(data));
    if (!skill) return this.close();
    const box = this.windowNode as Node;
    const point = this.node.toLocal(pos.x, pos.y);
    const x = Math.max(-MOST_ASIDE, Math.min(MOST_ASIDE, point.x));
    box.setPosition(x, point.y + ABOVE);
    this.arrowNode.x = point.x - x;
    this.nameLab.text = skill.SkillName;
    this.desLab.text = skill.SkillInfo;
    this.layoutNode.updateLayout();
    box.height = this.layoutNode.node.height + RIMS;
    this.arrowNode.getComponent(Align)?.updateAlignment();
  }
}
