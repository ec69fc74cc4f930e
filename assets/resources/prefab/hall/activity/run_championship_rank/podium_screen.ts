import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, node, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { bottomSheet } from "#kit/panels";
import { fightScenery, type SceneryName } from "#kit/scenery";
import { fill, fillScreen, wallpaper } from "#kit/windows";
import { COLUMN_WIDTH, type PodiumStep, podiumSteps } from "./run_championship_rank_top_player_item";

const PODIUM_HEIGHT = 540;

interface PodiumScreenOptions {
  scenery: SceneryName;
  player: (step: PodiumStep) => NodeData;
  /** The player's league, above the podium. */
  league: NodeData[];
  /** The title above the podium, with its help button. */
  title: NodeData[];
  /** Nodes on the sheet below the podium. */
  list: NodeData[];
  /** Nodes in front of everything else, usually at the bottom. */
  controls: NodeData[];
}

/** Light on a step. Only visible on the player's own one. */
const light = ({ rank, x }: PodiumStep) =>
  sprite(`bg_ligh${rank}`, "images/common/glow", {
    x,
    y: -14,
    width: 320,
    height: 320,
    active: false,
    color: palette.yellow,
  });

/** A championship: the best three players on a podium, the others in a list. */
export const podiumScreen = (
  name: string,
  { scenery, player, league, title, list, controls }: PodiumScreenOptions,
) =>
  node(name, { ...DESIGN_SIZE, components: [fillScreen()] }, [
    wallpaper("background", "images/kit/white", { color: palette.inner }),
    node("top", { top: 0, pinned: true, width: 720, height: PODIUM_HEIGHT }, [
      fightScenery({ y: -10 }, scenery),
      ...podiumSteps.map(light),
      ...league,
      node("content", { width: 3 * COLUMN_WIDTH, height: 330, bottom: -2 }, podiumSteps.map(player)),
      ...title,
    ]),
    bottomSheet("content_node", { left: 0, right: 0, top: PODIUM_HEIGHT }, list),
    node("btm", { ...DESIGN_SIZE, components: [fill()] }, controls),
  ]);
