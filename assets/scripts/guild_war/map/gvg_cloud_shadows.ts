import { component } from "#engine/component";
import { Node } from "#engine/node";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGVG } from "../gamedata_gvg";
import { getRandomAt } from "./coastlines";

const CLOUD_COUNT = 14;
const CLOUD_SIZE = { width: 560, height: 326 };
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
    this.width = width + 2 * CLOUD_SIZE.width;
    for (let i = 0; i < CLOUD_COUNT; i++) {
      const cloud = new Node("cloud");
      cloud.setSize(CLOUD_SIZE.width, CLOUD_SIZE.height);
      // Spread the clouds over the whole height, far from each other.
      cloud.setPosition(getRandomAt(i, 1) * this.width, ((i + getRandomAt(i, 2)) / CLOUD_COUNT) * height);
      cloud.setScale(0.7 + 0.6 * getRandomAt(i, 3));
      cloud.opacity = OPACITY;
      cloud.addComponent(Sprite, { frame: "gvg/images/map/cloud", color: palette.backdrop });
      this.node.addChild(cloud);
    }
  }

  override update(seconds: number) {
    for (const cloud of this.node.children) {
      const x = cloud.x + WIND_SPEED * seconds;
      cloud.x = x > this.width - CLOUD_SIZE.width ? -CLOUD_SIZE.width : x;
    }
  }
}
