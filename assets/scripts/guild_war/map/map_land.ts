import type { Rect } from "#engine/geometry";
import { Node } from "#engine/node";
import type { Graphics } from "#engine/widgets/graphics";
import { Sprite } from "#engine/widgets/sprite";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { GVGConst, getTileData } from "../gvt_tile_data";
import { type Area, createAreas, getRandomAt } from "./coastlines";

const MAP_FOLDER = "gvg/images/map/";
const { TileOffsetX: TILE_WIDTH } = GVGConst;
/** Side of a patch in tiles. Each patch is shown and hidden as a whole. */
const PATCH_SIZE = 8;
/** Maximum distance by which trees and mountains extend beyond their tile. */
const OVERHANG = TILE_WIDTH;

const WATER_GROUND = 7;
const FOAM = { color: "#d3effa", width: 9 };
/** Color of the lower rim of raised ground, by `GroundType`. */
const RIM_COLORS: Record<number, string> = { 4: "#74ad6c", 8: "#8f867b" };
/** Height of the lower rim, in tiles. */
const RIM_HEIGHT = 0.09;
/** Share of the tiles that have scenery, and the scale of that scenery, by `GroundType`. */
const SCENERY_SHARES: Record<number, { share: number; size: number }> = {
  1: { share: 0.5, size: 1 },
  2: { share: 0.6, size: 1 },
  3: { share: 0.4, size: 1 },
  4: { share: 0.96, size: 1.1 },
  5: { share: 0.45, size: 1.05 },
  6: { share: 0.45, size: 0.9 },
  7: { share: 0.5, size: 1 },
  8: { share: 1, size: 1.25 },
};

/** Computed only once, because the map is the same in every war. */
let areas: Area[] | undefined;

interface Patch {
  area: Rect;
  /** Nodes for the roads and for the scenery above them. */
  layers: readonly [roads: Node, scenery: Node];
  tiles: GVGTile[];
  isFilled: boolean;
}

/** Ground, roads and scenery of the map. Patches are filled when first seen, and hidden out of view. */
export class MapLand {
  private readonly patches: Patch[] = [];

  constructor(ground: Graphics, roads: Node, scenery: Node) {
    drawLand(ground);
    this.createPatches(roads, scenery);
  }

  show({ minX, maxX, minY, maxY }: { minX: number; maxX: number; minY: number; maxY: number }) {
    for (const patch of this.patches) {
      const { x, y, width, height } = patch.area;
      const isSeen = x <= maxX && x + width >= minX && y <= maxY && y + height >= minY;
      if (isSeen && !patch.isFilled) fillPatch(patch);
      for (const layer of patch.layers) layer.active = isSeen;
    }
  }

  /** Divides the map into patches, from the top down so that scenery in front is drawn last. */
  private createPatches(roads: Node, scenery: Node) {
    const tiles = Object.values(ConfigLoad.GVGMapData.getAll());
    const patchesByKey = new Map<string, Patch>();
    for (const tile of tiles.sort((a, b) => b.y - a.y || a.x - b.x)) {
      const [column, row] = [tile.x - 1, tile.y - 1].map((at) => Math.floor(at / PATCH_SIZE));
      const key = `${column},${row}`;
      let patch = patchesByKey.get(key);
      if (!patch) {
        patch = createPatch(column, row);
        patchesByKey.set(key, patch);
        this.patches.push(patch);
        roads.addChild(patch.layers[0]);
        scenery.addChild(patch.layers[1]);
      }
      patch.tiles.push(tile);
    }
  }
}

function createPatch(column: number, row: number): Patch {
  const layers = [new Node(`roads ${column} ${row}`), new Node(`scenery ${column} ${row}`)] as const;
  for (const layer of layers) layer.active = false;
  const size = PATCH_SIZE * TILE_WIDTH + 2 * OVERHANG;
  const [x, y] = [column, row].map((at) => (at * PATCH_SIZE - 0.5) * TILE_WIDTH - OVERHANG);
  return { area: { x, y, width: size, height: size }, layers, tiles: [], isFilled: false };
}

/** Draws the ground, in map units. */
export function drawLand(canvas: Graphics) {
  areas ??= createAreas(readGrounds());
  for (const area of areas) drawArea(canvas, area);
}

function readGrounds() {
  const rows: number[][] = [];
  for (const { x, y, GroundType } of Object.values(ConfigLoad.GVGMapData.getAll())) {
    rows[y - 1] ??= [];
    rows[y - 1][x - 1] = GroundType;
  }
  return rows;
}

function drawArea(canvas: Graphics, { ground, outline }: Area) {
  const trace = (down = 0) => {
    const edges = outline.map((at, i) => (at - 0.5 - (i % 2 ? down : 0)) * TILE_WIDTH);
    canvas.moveTo(edges[0], edges[1]);
    for (let i = 2; i < edges.length; i += 2) canvas.lineTo(edges[i], edges[i + 1]);
    canvas.lineTo(edges[0], edges[1]);
  };
  const rim = RIM_COLORS[ground];
  if (rim) {
    trace(RIM_HEIGHT);
    canvas.fillColor = rim;
    canvas.fill();
  }
  trace();
  canvas.fillColor = ConfigLoad.GVGGroundConfigData.getField(ground, "Color") ?? "";
  canvas.fill();
  if (ground !== WATER_GROUND) return;
  canvas.color = FOAM.color;
  canvas.lineWidth = FOAM.width;
  canvas.stroke();
}

function fillPatch(patch: Patch) {
  patch.isFilled = true;
  const [roads, scenery] = patch.layers;
  for (const tile of patch.tiles) {
    const { x, y, GroundType, RoadType, Type } = tile;
    if (RoadType) addSprite(roads, tile, `road_${RoadType}`);
    else if (!ConfigLoad.GVGMapTypeConfigData.getField(Type, "BuildingImage")) {
      const { share, size } = SCENERY_SHARES[GroundType] ?? { share: 0, size: 1 };
      if (getRandomAt(x, y) < share)
        addSprite(scenery, tile, ConfigLoad.GVGGroundConfigData.getField(GroundType, "Image") ?? "", size);
    }
  }
}

function addSprite(layer: Node, { x, y, uuid }: GVGTile, image: string, size?: number) {
  const tile = getTileData(uuid);
  if (!tile) return;
  const node = new Node(image);
  node.setSize(TILE_WIDTH, TILE_WIDTH);
  node.addComponent(Sprite, { frame: MAP_FOLDER + image });
  // Vary the scenery, so that no two woods look the same.
  const shift = (salt: number) => (size ? (getRandomAt(x, y, salt) - 0.5) * 0.3 * TILE_WIDTH : 0);
  node.setPosition(tile.px + shift(3), tile.py + shift(4));
  if (size) node.setScale(getRandomAt(x, y, 5) < 0.5 ? -size : size, size);
  layer.addChild(node);
}
