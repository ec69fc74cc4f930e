import { component } from "#engine/component";
import { Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Graphics } from "#engine/widgets/graphics";
import { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_city_data } from "../gvg_city_data";
import { GVGUtil } from "../gvg_util";
import { drawLand } from "../map/map_land";
import { getCitySide, sideColors } from "../map/war_sides";

/** Diameter of a city's dot. */
const DOT_WIDTH = 13;
/** Diameter of the dot of a guild's home. */
const HOME_DOT_WIDTH = 20;

/** Small map that shows the owners of the cities and the visible part. A touch moves the large map there. */
@component("gvg_minimap_comp")
export class GvgMinimapComp extends BaseComponent {
  @ncg("view") view: Node;
  @ncg({ path: "view.land", type: "Graphics" }) land: Graphics;
  @ncg("view.cities") cities: Node;
  @ncg("view.self") self: Node;
  @ncg("view.window") window: Node;
  /** Scale from map units to units of the panel. */
  private mapScale = 1;
  private readonly dots = new Map<number, Sprite>();

  override onLoad() {
    super.onLoad();
    const { width } = GameDataGVG.getMapSize();
    this.mapScale = this.view.width / width;
    drawLand(this.land);
    this.land.node.scale = this.mapScale;
    for (const { cityId } of gvg_city_data.getAllCities().values()) this.addDot(cityId);
    Notifier.listen(GameEventType.GVG_CITY_GUILD_CHANGE, this.refreshDot, this);
    Notifier.listen(GameEventType.GVG_MAP_DATA_ONLOAD, this.refreshDots, this);
    for (const event of [NodeEvent.touchStart, NodeEvent.touchMove]) this.node.on(event, this.moveMap, this);
  }

  override onEnable() {
    super.onEnable();
    this.refreshDots();
  }

  override update() {
    const { map } = GVGUtil;
    const ownTile = GameDataGVG.getSelfCurStayTileData();
    if (ownTile) this.self.setPosition(ownTile.px * this.mapScale, ownTile.py * this.mapScale);
    if (!map) return;
    this.window.setPosition(map.minX * this.mapScale, map.minY * this.mapScale);
    this.window.setSize((map.maxX - map.minX) * this.mapScale, (map.maxY - map.minY) * this.mapScale);
  }

  private addDot(cityId: number) {
    const tile = gvg_city_data.getCity(cityId)?.getCityTileData();
    if (!tile) return;
    const dot = new Node("dot");
    dot.setPosition(tile.px * this.mapScale, tile.py * this.mapScale);
    this.dots.set(cityId, dot.addComponent(Sprite, { frame: "gvg/images/map/step" }));
    this.cities.addChild(dot);
  }

  private refreshDots() {
    for (const cityId of this.dots.keys()) this.refreshDot(cityId);
  }

  private refreshDot(cityId: number) {
    const dot = this.dots.get(cityId);
    const city = gvg_city_data.getCity(cityId);
    if (!dot || !city) return;
    const side = getCitySide(city);
    const size = city.isHome ? HOME_DOT_WIDTH : DOT_WIDTH;
    dot.color = side === "free" ? palette.white : sideColors[side].face;
    dot.node.setSize(size, size);
  }

  private moveMap({ touch }: TouchEvent) {
    const { x, y } = this.cities.toLocal(touch.x, touch.y);
    GVGUtil.map?.lookAt({ px: x / this.mapScale, py: y / this.mapScale });
  }
}
