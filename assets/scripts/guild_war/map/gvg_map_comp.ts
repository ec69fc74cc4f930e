import { component } from "#engine/component";
import { isOverlapping } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { touches } from "#engine/touch";
import type { Graphics } from "#engine/widgets/graphics";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Still } from "#engine/widgets/still";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GVGState } from "#scripts/entity/server_constants";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_city_data } from "../gvg_city_data";
import { getCurrentState, getOwnId } from "../gvg_data_prop";
import { GVGUtil, type ShownMap } from "../gvg_util";
import type { TileData } from "../gvt_tile_data";
import { type Garrison, GvgCityComp } from "./gvg_city_comp";
import type { GvgSelfMark } from "./gvg_self_mark";
import { MapArmies } from "./map_armies";
import { MapCamera } from "./map_camera";
import { MapLand } from "./map_land";
import { MapPinch } from "./map_pinch";
import { isFriend } from "./war_sides";

const { STAY, PVC, PVP } = GVGState;
/** Seconds between two updates of the armies in the cities. */
const UPDATE_SECONDS = 0.5;
/** Maximum distance of a city's parts from the center of its tile. */
const CITY_RADIUS = 150;

interface MapCity {
  tile: TileData;
  view: GvgCityComp;
}

/** The map of the war: land, cities and the armies between them. */
@component("gvg_map_comp")
export class GvgMapComp extends BaseComponent implements ShownMap {
  static override readonly values = ["cityPrefab", "armyPrefab", "signPrefab"];

  @ncg({ path: "", type: "ScrollView" }) view: ScrollView;
  @ncg({ path: "", type: "Still" }) still: Still;
  @ncg("map") map: Node;
  @ncg({ path: "map.ground", type: "Graphics" }) ground: Graphics;
  @ncg("map.roads") roads: Node;
  @ncg("map.lines") lines: Node;
  @ncg("map.scenery") scenery: Node;
  @ncg("map.cities") cityLayer: Node;
  @ncg("map.armies") armyLayer: Node;
  @ncg("map.signs") nameTagLayer: Node;
  @ncg({ path: "map.self", type: "gvg_self_mark" }) selfMark: GvgSelfMark;
  declare cityPrefab: Prefab;
  declare armyPrefab: Prefab;
  declare signPrefab: Prefab;
  /** Panel that lies over the map. City names that it overlaps are hidden. */
  cover?: Node;
  private camera: MapCamera;
  private camScale = 1;
  private land: MapLand;
  private armies: MapArmies;
  private readonly cities = new Map<number, MapCity>();

  get minX() {
    return this.camera.minX;
  }

  get maxX() {
    return this.camera.maxX;
  }

  get minY() {
    return this.camera.minY;
  }

  get maxY() {
    return this.camera.maxY;
  }

  setCamScale(scale: number) {
    this.camScale = scale;
    this.camera.zoom(scale);
  }

  lookAt(tile: Pick<TileData, "px" | "py">) {
    this.camera.lookAt(tile);
  }

  removeArmyNode(playerId: number) {
    this.armies.removeArmyNode(playerId);
  }

  override onLoad() {
    super.onLoad();
    this.camera = new MapCamera(this.view, this.map);
    this.camera.fitMap(GameDataGVG.getMapSize());
    this.land = new MapLand(this.ground, this.roads, this.scenery);
    const layers = { lines: this.lines, armies: this.armyLayer, nameTags: this.nameTagLayer };
    this.armies = new MapArmies(layers, { army: this.armyPrefab, sign: this.signPrefab });
    this.buildCities();
    new MapPinch(this.view.node, this.view, (isSpread) => {
      // Zoom with this event, because it also updates the zoom button.
      if (isSpread === this.camScale > 1) Notifier.trigger(GameEventType.GVG_MAP_SCALE);
    });
    this.listen();
    GVGUtil.map = this;
  }

  override start() {
    this.armies.showAll();
    this.updateGarrisons();
    this.schedule(this.updateGarrisons, UPDATE_SECONDS);
    const home = GameDataGVG.getSelfCurStayTileData();
    if (home) this.camera.lookAt(home, 0);
    Notifier.trigger(GameEventType.GVG_MAP_INITED);
  }

  override update() {
    const team = this.armies.findArmyNode(getOwnId());
    this.selfMark.follow(team ?? this.getOwnPosition(), team ? "team" : "city");
    if (!this.camera.updateBounds()) return;
    this.land.show(this.camera);
    const { readingScale } = this.camera;
    for (const { tile, view } of this.cities.values()) {
      view.node.active = this.isSeen(tile);
      view.info.scale = readingScale;
    }
    this.hideCoveredNames();
    this.armies.setReadingScale(readingScale);
    Notifier.trigger(GameEventType.GVG_MAP_MOVE);
  }

  override onEnable() {
    super.onEnable();
    // Enable multi-touch, because two fingers zoom the map.
    touches.multiTouch = true;
  }

  override onDisable() {
    super.onDisable();
    touches.multiTouch = false;
  }

  override onDestroy() {
    super.onDestroy();
    if (GVGUtil.map === this) GVGUtil.map = undefined;
  }

  private listen() {
    const on = Notifier.listen.bind(Notifier);
    on(GameEventType.GVG_CITY_GUILD_CHANGE, this.refreshCity, this);
    on(GameEventType.GVG_CITY_HP_UPDATE, this.refreshCity, this);
    on(GameEventType.GVG_PLAYER_STATE_CHANGE, ({ pId }) => this.armies.update(pId), this);
    on(GameEventType.GVG_PLAYER_DATA_UPDATE, this.updateArmies, this);
    on(GameEventType.GVG_PLAYER_MARCH_CHANGE, (playerId) => this.armies.onSpedUp(playerId), this);
    on(GameEventType.GVG_MAP_DATA_ONLOAD, this.refreshAll, this);
    on(GameEventType.GVG_RESET_POS, this.lookAtSelf, this);
    // Don't redraw the map while a large window covers it.
    on(GameEventType.GVG_MAP_CAM, (isOn) => Object.assign(this.still, { frozen: !isOn }), this);
  }

  private updateArmies(playerIds: readonly string[]) {
    for (const id of playerIds) this.armies.update(Number(id));
  }

  private buildCities() {
    const cities = [...gvg_city_data.getAllCities().values()].flatMap((city) => {
      const tile = city.getCityTileData();
      return tile ? [{ id: city.cityId, place: tile }] : [];
    });
    // Draw cities in front last.
    for (const { id, place } of cities.sort((a, b) => b.place.py - a.place.py)) {
      const node = GF.instantiate(this.cityPrefab);
      node.setPosition(place.px, place.py);
      this.cityLayer.addChild(node);
      const view = GF.addScriptComponent(node, GvgCityComp);
      view.show(id);
      this.cities.set(id, { tile: place, view });
    }
  }

  private isSeen({ px, py }: TileData) {
    const { minX, maxX, minY, maxY } = this.camera;
    return (
      px + CITY_RADIUS > minX && px - CITY_RADIUS < maxX && py + CITY_RADIUS > minY && py - CITY_RADIUS < maxY
    );
  }

  private refreshCity(cityId: number) {
    this.cities.get(cityId)?.view.refresh();
  }

  private refreshAll() {
    for (const { view } of this.cities.values()) view.refresh();
    this.armies.showAll();
    this.updateGarrisons();
  }

  /** Updates the number of armies in each city. */
  private updateGarrisons() {
    const garrisons = new Map<number, Garrison>();
    for (const army of GameDataGVG.getGvgMainData()?.GVGPlayer.values() ?? []) {
      const state = getCurrentState(army);
      if (![STAY, PVC, PVP].includes(state)) continue;
      const garrison = garrisons.get(army.StayCityId) ?? { own: 0, others: 0, isFighting: false };
      garrison[isFriend(army) ? "own" : "others"]++;
      garrison.isFighting ||= state !== STAY;
      garrisons.set(army.StayCityId, garrison);
    }
    const empty = { own: 0, others: 0, isFighting: false };
    for (const [id, { view }] of this.cities)
      if (view.node.active) view.showGarrison(garrisons.get(id) ?? empty);
    this.hideCoveredNames();
  }

  private hideCoveredNames() {
    const cover = this.cover?.activeInHierarchy ? this.cover.worldBox : undefined;
    for (const { view } of this.cities.values())
      if (view.node.active) view.info.active = !cover || !isOverlapping(view.info.worldBox, cover);
  }

  private getOwnPosition() {
    const tile = GameDataGVG.getSelfCurStayTileData();
    return tile && { x: tile.px, y: tile.py };
  }

  private lookAtSelf() {
    const { x, y } = this.selfMark.node;
    this.lookAt({ px: x, py: y });
  }
}
