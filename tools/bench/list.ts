import { component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { instantiate, Prefab } from "#engine/prefab";
import "#engine/widgets/all";
import { scrollArea } from "#kit/windows";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { CommonTableView } from "#scripts/global/lists/common_table_view";
import { reportRatio } from "../ratio";

const ROW_COUNT = 10_000;
const ROW_SIZE = { width: 600, height: 100 };
const VIEW_HEIGHT = 1000;

@component("bench_cell")
class BenchCell extends CommonTableCell {
  override updateView() {}
}

const area = scrollArea("list", { width: ROW_SIZE.width, height: VIEW_HEIGHT });
const node = instantiate({
  ...area,
  components: [
    {
      type: "common_table_view",
      values: {
        ...area.components?.[0]?.values,
        cellItemPrefab: new Prefab({ name: "bench_cell", ...ROW_SIZE }),
      },
    },
  ],
});
const scene = new Node("scene");
scene.addChild(node);
game.runScene(scene);
const table = node.getComponent(CommonTableView) as CommonTableView;
table.createCellListByData(Array.from({ length: ROW_COUNT }, (_, i) => i));
for (let i = 0; i < 60; i++) game.step(1 / 60);
const cells = table.content?.getComponentsInChildren(BenchCell).length ?? 0;
reportRatio(
  `cells created for a list of ${ROW_COUNT} rows, relative to the visible ones plus two`,
  cells / (VIEW_HEIGHT / ROW_SIZE.height + 2),
  1,
);
