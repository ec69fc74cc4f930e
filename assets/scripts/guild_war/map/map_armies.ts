import { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { GVGState } from "#scripts/entity/server_constants";
import type { GVGTile } from "#scripts/game_data/tables/gvg_tables";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { setNameText } from "#scripts/global/widgets/name_text";
import { gvg_city_data } from "../gvg_city_data";
import { getOwnId } from "../gvg_data_prop";
import { GVGPathfinding } from "../gvg_pathfinding";
import { gvg_player_data } from "../gvg_player_data";
import { GVGArmyComp } from "./gvg_army_comp";
import { GvgArmyLine } from "./gvg_army_line";
import { getCitySide, getSide, sideColors } from "./war_sides";

interface MapArmy {
  /** IDs of the start and target cities. If they change, the player's next march has begun. */
  march: string;
  path: readonly GVGTile[];
  army: Node;
  sign: Node;
  line?: Node;
}

interface Layers {
  lines: Node;
  armies: Node;
  nameTags: Node;
}

/** All marching armies with their names, and with their route if that concerns the player. */
export class MapArmies {
  private readonly armiesByPlayerId = new Map<number, MapArmy>();
  /** Nodes of armies that have arrived, for reuse. */
  private readonly spareNodes: Pick<MapArmy, "army" | "sign">[] = [];

  private readingScale = 1;

  constructor(
    private readonly layers: Layers,
    private readonly prefabs: { army: Prefab; sign: Prefab },
  ) {}

  /** Scales the names so that they stay readable at any zoom. */
  setReadingScale(scale: number) {
    this.readingScale = scale;
    for (const sign of this.layers.nameTags.children) sign.scale = scale;
  }

  findArmyNode(playerId: number) {
    return this.armiesByPlayerId.get(playerId)?.army;
  }

  showAll() {
    for (const playerId of [...this.armiesByPlayerId.keys()]) this.removeArmyNode(playerId);
    for (const playerId of gvg_player_data.getAllPlayers().keys()) this.update(playerId);
  }

  /** Adds, replaces or removes a player's army according to the player's state. */
  update(playerId: number) {
    const player = gvg_player_data.getPlayer(playerId);
    const data = player.getData();
    if (!data || player.State !== GVGState.March) return this.removeArmyNode(playerId);
    const march = `${data.FromCityId} ${data.StayCityId}`;
    const existing = this.armiesByPlayerId.get(playerId);
    if (existing?.march === march) return;
    this.removeArmyNode(playerId);
    const path = findPath(data.FromCityId, data.StayCityId, playerId);
    if (path.length > 1) this.addArmy(player, march, path);
  }

  /** Moves the army further along its route after a speed-up. */
  onSpedUp(playerId: number) {
    const existing = this.armiesByPlayerId.get(playerId);
    if (existing) this.start(existing, gvg_player_data.getPlayer(playerId));
  }

  removeArmyNode(playerId: number) {
    const existing = this.armiesByPlayerId.get(playerId);
    if (!existing) return;
    this.armiesByPlayerId.delete(playerId);
    const { army, sign, line } = existing;
    army.getComponent(GVGArmyComp)?.reset();
    line?.destroy();
    army.active = sign.active = false;
    this.spareNodes.push({ army, sign });
  }

  private addArmy(player: gvg_player_data, march: string, path: readonly GVGTile[]) {
    const { army, sign } = this.spareNodes.pop() ?? this.createNodes();
    army.active = sign.active = true;
    sign.scale = this.readingScale;
    const line = this.createRouteLine(player, path);
    this.armiesByPlayerId.set(player.playerId, { march, path, army, sign, line });
    showName(sign, player);
    this.start({ path, army, sign, line }, player);
  }

  private createNodes() {
    const { armies, nameTags } = this.layers;
    const army = GF.instantiate(this.prefabs.army);
    const sign = GF.instantiate(this.prefabs.sign);
    armies.addChild(army);
    nameTags.addChild(sign);
    return { army, sign };
  }

  private start({ path, army, sign, line }: Omit<MapArmy, "march">, player: gvg_player_data) {
    const armyComp = GF.addScriptComponent(army, GVGArmyComp);
    armyComp.armyLine = line?.getComponent(GvgArmyLine);
    armyComp.armyUINode = sign;
    // Pass a copy of the path, because the army empties the array at the end.
    armyComp.init(this, [...path], player);
  }

  /** Draws the route if the army belongs to the player's guild or is heading for one of its cities. */
  private createRouteLine(player: gvg_player_data, path: readonly GVGTile[]) {
    const isOwn = player.playerId === getOwnId();
    const isThreat = getCitySide(player.getCurStayCity()) === "own";
    if (!player.isSameGuild() && !isThreat) return undefined;
    const line = new Node("line");
    this.layers.lines.addChild(line);
    const color = isOwn ? palette.yellow : sideColors[getSide(player.GuildId)].face;
    GF.addScriptComponent(line, GvgArmyLine).draw(path, color);
    return line;
  }
}

function findPath(from: number, to: number, playerId: number) {
  const [start, end] = [from, to].map((city) => gvg_city_data.getCity(city)?.getCityTileData());
  return start && end ? GVGPathfinding.moveTo(start.uuid, end.uuid, playerId) : [];
}

function showName(sign: Node, player: gvg_player_data) {
  const label = sign.getComponentInChildren(Label);
  if (!label) return;
  setNameText(label, player.getData()?.Name, Const.NameLimitLength);
  label.color =
    player.playerId === getOwnId() ? palette.brightYellow : sideColors[getSide(player.GuildId)].text;
}
