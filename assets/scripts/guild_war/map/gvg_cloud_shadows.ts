import { component } from "#engine/component";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGVG } from "../gamedata_gvg";
import { randomAt } from "./coastlines";

const CLOUD_COUNT = 14;
const SIZE = { width: 560, height: 326 };
const OPACITY = 26;
/** Speed of the clouds in units per second. */
const WIND_SPEED = 26;

/** Shadows of clouds that drift over the land. */
@component("gvg_cloud_shadows")
export class GvgCloudShadows extends BaseComponent {
  private width = 0;

  override onLoad() {
    super.onLoad();
    const { width, height } = GameDataGVG.getMapSize();
    this.width = width + 2 * SIZE.width;
    for (let i = 0; i < CLOUD_COUNT; i++) {
      const cloud = new Node("cloud");
      cloud.setSize(SIZE.width, SIZE.height);
      // Spread the clouds over the whole height, far from each other.
      cloud.setPosition(randomAt(i, 1) * this.width, ((i + randomAt(i, 2)) / CLOUD_COUNT) * height);
      cloud.setScale(0.7 + 0.6 * randomAt(i, 3));
      cloud.opacity = OPACITY;
      cloud.addComponent(Sprite, { frame: "gvg/images/map/cloud", color: palette.backdrop });
      this.node.addChild(cloud);
    }
  }

  override update(seconds: number) {
    for (const cloud of this.node.children) {
      const x = cloud.x + WIND_SPEED * seconds;
      cloud.x = x > this.width - SIZE.width ? -SIZE.width : x;
    }
  }
}
