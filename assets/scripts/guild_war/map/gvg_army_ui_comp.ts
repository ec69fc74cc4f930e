import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { getOwnId } from "../gvg_data_prop";
import type { gvg_player_data } from "../gvg_player_data";
import { getBannerPath } from "./war_sides";

const HOPS_PER_SECOND = 2.6;
const HOP_HEIGHT = 7;
/** Scales of the armies. The player's own one is a little larger. */
const SCALES = { own: 1.15, others: 1 };

/** Appearance of an army: three figures that hop along under their banner. */
@component("gvg_army_ui_comp")
export class GVGArmyUIComp extends BaseComponent {
  @ncg("troop:spr") troop: Sprite;
  @ncg("banner:spr") banner: Sprite;
  private time = 0;
  private lastX = 0;

  init(player: gvg_player_data) {
    this.banner.frame = getBannerPath(player.GuildId);
    const isOwn = player.playerId === getOwnId();
    this.node.scale = isOwn ? SCALES.own : SCALES.others;
    // Start at different times, so that the armies don't hop in sync.
    this.time = player.playerId % 7;
    this.lastX = this.node.x;
  }

  override update(seconds: number) {
    this.time += seconds;
    if (this.node.opacity === 0) return;
    const hop = Math.abs(Math.sin(this.time * HOPS_PER_SECOND * Math.PI));
    this.troop.node.y = HOP_HEIGHT * hop;
    const { x } = this.node;
    if (x !== this.lastX) this.troop.node.scaleX = Math.sign(x - this.lastX);
    this.lastX = x;
  }
}
