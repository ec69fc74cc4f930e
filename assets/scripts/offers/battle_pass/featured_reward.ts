import { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getItemRow } from "#scripts/global/items/item_rows";

type Gloop = NonNullable<ReturnType<typeof GameDataRole.getDataByItemId>>;

/** A season's featured reward: a gloop, a choice of several, or a costume. */
export interface FeaturedContent {
  gloops: Gloop[];
  isChoice: boolean;
  costume?: TableRow<"FashionConfigData">;
}

export function findFeaturedContent(itemId: number): FeaturedContent | undefined {
  if (getItemRow(itemId)?.itemType === ItemType.Fashion) {
    const costume = ConfigLoad.FashionConfigData.getOne(itemId);
    return costume && { gloops: [], isChoice: false, costume };
  }
  const isChoice = GameDataGoods.getItemOptionalBox(itemId) !== undefined;
  const items = isChoice ? GameDataGoods.getOptionBoxRewards(itemId) : [itemId];
  const gloops = items.flatMap((item) => GameDataRole.getDataByItemId(item) ?? []);
  return gloops.length > 0 ? { gloops, isChoice } : undefined;
}

/** Positions and scales of the gloops' figures, back row first, because the front row partly hides it. */
function getFigurePositions(count: number) {
  if (count === 1) return [{ x: 0, y: 0, scale: 2.1 }];
  const backRowCount = count > 3 ? Math.floor(count / 2) : 0;
  const createRow = (length: number, y: number, scale: number) =>
    Array.from({ length }, (_, i) => ({ x: (i - (length - 1) / 2) * 138 * scale, y, scale }));
  return [...createRow(backRowCount, 112, 0.88), ...createRow(count - backRowCount, 0, 0.98)];
}

/**
 * Replaces the content of `stage` with the figures of the reward's gloops, or of the gloop that wears the
 * costume.
 */
export function showFigures(stage: Node, { gloops, costume }: FeaturedContent) {
  const units = costume ? [costume.RoleID] : gloops.map(({ ID }) => ID);
  const positions = getFigurePositions(units.length);
  stage.destroyAllChildren();
  for (const [index, unit] of units.entries()) {
    const { x, y, scale } = positions[index];
    const figure = new Node(`gloop${index + 1}`);
    figure.setPosition(x, y);
    figure.scale = scale;
    stage.addChild(figure);
    showFigure(figure.addComponent(Skeleton), unit);
  }
}
