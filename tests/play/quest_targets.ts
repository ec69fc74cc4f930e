import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { MineMainWindow } from "#scripts/mine/mine_main_window";
import { mine_utils } from "#scripts/mine/mine_utils";
import gamedata_research from "#scripts/research/gamedata_research";
import { ORE_ID } from "../support/items";

const FIRST_RESEARCH_PRICE = 200;

const MINE_WINDOW = "mine_main_window";
const LAB_WINDOW = "research_main_window";
const HEROES_WINDOW = "personal_role_window";
const SUMMON_WINDOW = "draw_role_main_window";

/** Returns the topmost visible node with this name. */
function findVisibleNode(name: string, from: Node = engine.scene): Node | undefined {
  if (!from.activeInHierarchy) return undefined;
  if (from.name === name) return from;
  for (const child of [...from.children].reverse()) {
    const found = findVisibleNode(name, child);
    if (found) return found;
  }
  return undefined;
}

const findOpenWindow = (name: string) => {
  const window = ViewFactory.findView(name)[0]?.getMainComp() as BaseWindow | undefined;
  return window?.isShow ? window : undefined;
};

/** Returns the node of the deepest lit block. */
function findDeepestBlock() {
  const mine = findOpenWindow(MINE_WINDOW) as MineMainWindow | undefined;
  const cells = GameDataPlayer.getGamePlayer().MineManager.Items.values();
  const next = cells
    .filter((cell) => mine_utils.isBright(cell) && !mine_utils.isBlankType(cell))
    .reduce((deepest, cell) => (cell.Y > deepest.Y ? cell : deepest));
  return mine?.grid.mineItemComps.get(mine_utils.getMineItemKey(next) ?? 0)?.node;
}

/**
 * Closes the laboratory, which a lesson may have opened over the mine, and returns the next node to press for
 * digging.
 */
function findMiningTarget() {
  findOpenWindow(LAB_WINDOW)?.close();
  return findOpenWindow(MINE_WINDOW) ? findDeepestBlock() : findVisibleNode("mine:but");
}

function findResearchTarget() {
  const isRed = gamedata_research.isTechCircleRed;
  if (!findOpenWindow(LAB_WINDOW))
    return findOpenWindow(MINE_WINDOW) && GameDataPlayer.getItemCount(ORE_ID) >= FIRST_RESEARCH_PRICE
      ? findVisibleNode("research_btn")
      : findMiningTarget();
  if (gamedata_research.isResearching() || isRed(gamedata_research.selectTechCircleId ?? 0))
    return findVisibleNode("btn_strengthen");
  const next = [...gamedata_research.techCircleRedpoints.keys()].find(isRed);
  if (next === undefined) return findMiningTarget();
  const node = GuideTargetHandler.getTarget({ type: "research_tech", id: next });
  return node instanceof Node ? node : undefined;
}

const findUpgradeButton = () => (findOpenWindow(HEROES_WINDOW) ? findVisibleNode("upgrade:but") : undefined);

/** Returns the button that summons with ten tickets. */
const findSummonButton = () => (findOpenWindow(SUMMON_WINDOW) ? findVisibleNode("ten:but") : undefined);

/**
 * Functions that return the next node to press, by type of quest. Only for quests that are done in a window
 * behind a page of the hall.
 */
export const questTargets: Record<string, (() => Node | undefined) | undefined> = {
  destroy_mine_lattice: findMiningTarget,
  complete_research: findResearchTarget,
  strengthen_blop_level: findUpgradeButton,
  own_gloops: findSummonButton,
};

/** Returns the open windows that cover those in which quests are done. */
export const getCoveringWindows = () =>
  ViewFactory.getAllViews(true).filter(
    (window) =>
      ![MINE_WINDOW, LAB_WINDOW, HEROES_WINDOW, SUMMON_WINDOW].includes(
        (window as unknown as BaseWindow).className,
      ),
  );
