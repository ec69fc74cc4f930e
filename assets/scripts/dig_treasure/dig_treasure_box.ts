import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { DigTreasureData } from "./dig_treasure_data";
import { BoxClick, type DigResult } from "./dig_treasure_settings";

/** A block of sand. */
@component("dig_treasure_box")
export class DigTreasureBox extends BaseComponent {
  @ncg("root") root: Node;
  @ncg({ path: "root.btn", type: "Sprite" }) sprite: Sprite;
  @ncg({ path: "root.btn", type: "Button" }) button: Button;
  private index = -1;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TREASURE_CLICKED_BOX, this.onDug, this);
  }

  init(index: number, state: number) {
    this.index = index;
    this.node.active = true;
    this.root.active = state === BoxClick.Normal;
    // Ignore taps right after a layer has appeared, because they weren't meant for digging. Later taps can
    // follow each other quickly.
    this.button.pays = true;
    this.showImage("dig_closed");
  }

  reset() {
    this.node.active = false;
  }

  /** Digs the block. It cracks right away, but only disappears after the server's response. */
  @ccg("root.btn")
  async onClick() {
    const { index } = this;
    this.showImage("dig_cracked");
    const isRemoved = await DigTreasureData.requestClickBox(index);
    if (!isRemoved && this.isAlive && this.index === index) this.showImage("dig_closed");
  }

  private onDug(result?: DigResult) {
    this.button.pays = false;
    if (!result || result.blockId === this.index) this.root.active = false;
  }

  private showImage(imageName: string) {
    GF.setTexture(this.sprite, DigTreasureData.resPath + imageName);
  }
}
