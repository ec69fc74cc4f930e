import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGParamEnum } from "#scripts/game_data/rules/guild_war_rules";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { GF } from "#scripts/global/definitions/global_functions";
import type { gvg_player_data } from "../gvg_player_data";
import { getWarNumber } from "../gvg_settings";
import { GVGUtil } from "../gvg_util";
import { getTileData, type TileData } from "../gvt_tile_data";
import type { GvgArmyLine } from "./gvg_army_line";
import { GVGArmyUIComp } from "./gvg_army_ui_comp";

interface ArmyMap {
  removeArmyNode(playerId: number): void;
}

/** A marching army. All players see it at the same place at the same time. */
@component("gvg_army_comp")
export class GVGArmyComp extends BaseComponent {
  armyLine?: GvgArmyLine;
  private _armyUINode?: Node;
  private _map?: ArmyMap;
  private _player?: gvg_player_data;
  private _paths: GVGTile[] = [];
  /** Index of the tile that the army is heading for. */
  private _idx = 0;
  private _dx = 0;
  private _dy = 0;
  /** Time at which the army reaches the next tile, in milliseconds of server time. */
  private _time = 0;
  /** Milliseconds from one tile to the next. */
  private _unitTime = 1;
  private _tileData?: TileData;

  /** The army's name, which moves with it in a layer above all armies. */
  get armyUINode() {
    return this._armyUINode;
  }

  set armyUINode(node: Node | undefined) {
    this._armyUINode = node;
    if (node) node.position = this.node.position;
  }

  /**
   * Starts the march, or continues one that has already begun. The army then owns the array `paths`, and
   * empties it at the end.
   */
  init(map: ArmyMap, paths: GVGTile[], player: gvg_player_data) {
    this._map = map;
    this._paths = paths;
    this._player = player;
    const { StateEndTime = 0 } = player.getData() ?? {};
    this._unitTime = (1000 * getWarNumber(GVGParamEnum.MARCH_UNIT_TIME)) / 2 ** player.Speed;
    const routeMs = this._unitTime * (paths.length - 1);
    let msLeft = StateEndTime - ServerTime.getServerTimeMS();
    if (msLeft >= routeMs) msLeft = routeMs - 1;
    const steps = Math.min(Math.floor(msLeft / this._unitTime), paths.length - 2);
    this._idx = paths.length - steps - 2;
    this.approach(this._idx + 1, getTileData(paths[this._idx]?.uuid ?? 0), msLeft - this._unitTime * steps);
    if (!core.Device.lowBenchMarkLevel()) GF.addScriptComponent(this.node, GVGArmyUIComp).init(player);
  }

  override update() {
    if (!this._tileData) return;
    const msLeft = this._time - ServerTime.getServerTimeMS();
    if (msLeft > 0) this.updatePosition(this._tileData, msLeft);
    else this.approach(this._idx + 1, this._tileData);
    this.hideOutOfSight();
  }

  reset() {
    this.armyUINode = undefined;
    this.armyLine = undefined;
    this._tileData = undefined;
    this._paths.length = 0;
    this._idx = 0;
    this._dx = 0;
    this._dy = 0;
    this._time = 0;
    this._unitTime = 1;
  }

  /** Heads for a tile. `msLeft`: milliseconds that remain if the army is already on its way there. */
  private approach(index: number, from: TileData | undefined, msLeft?: number) {
    const target = getTileData(this._paths[index]?.uuid ?? 0);
    if (!from || !target) {
      this._tileData = undefined;
      if (this._player) this._map?.removeArmyNode(this._player.playerId);
      return;
    }
    // Count from the arrival at the last tile, so that the army is in the right place even after the game was
    // hidden.
    const now = msLeft === undefined ? this._time : ServerTime.getServerTimeMS();
    this._idx = index;
    this._dx = target.px - from.px;
    this._dy = target.py - from.py;
    this._time = now + (msLeft ?? this._unitTime);
    this._tileData = target;
    this.updatePosition(target, msLeft ?? this._unitTime);
  }

  private updatePosition({ px, py }: TileData, msLeft: number) {
    const fraction = msLeft / this._unitTime;
    this.node.setPosition(px - this._dx * fraction, py - this._dy * fraction);
    this._armyUINode?.setPosition(this.node.x, this.node.y);
    this.armyLine?.follow(this.node.position);
  }

  private hideOutOfSight() {
    const { map } = GVGUtil;
    if (!map || core.Device.lowBenchMarkLevel()) return;
    const { x, y } = this.node;
    const isSeen = map.minX < x && x < map.maxX && map.minY < y && y < map.maxY;
    this.node.opacity = isSeen ? 255 : 0;
    if (this._armyUINode) this._armyUINode.opacity = this.node.opacity;
  }
}
