import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, plate, row } from "#kit/panels";

/** One property of the upgrade list: what it is, what it does now, what the next level costs. */
export default () =>
  row("hall_upgrade_item", { width: 688, height: 106 }, [
    inner("typeBack", { left: 12, top: 10, width: 82, height: 82, tone: "peach" }),
    sprite("type", "images/hall/upgrade/attack", { left: 20, top: 18, width: 66, height: 66 }),
    label("name", "", "heading", { left: 112, top: 14, width: 210, align: "left" }),
    label("lv", "", "quiet", { left: 112, top: 58, width: 210, align: "left" }),
    node("allNode", { left: 330, top: 10, width: 140, height: 84 }, [
      label("all", "", "heading", { width: 140, align: "left" }),
    ]),
    sprite("light", "images/kit/up", { left: 444, top: 38, active: false }),
    button("btn", "green", "", {
      right: 12,
      top: 10,
      width: 204,
      height: 82,
      size: 33,
      extra: [
        node(
          "layout",
          { width: 180, height: 50, components: [part("Layout", { type: "row", spacing: 6 })] },
          [
            sprite("coin", "images/item/item_11011002", { width: 46, height: 46 }),
            label("expend", "", "button"),
          ],
        ),
      ],
    }),
    button("btn_max", "yellow", "MAX", { right: 12, top: 10, width: 204, height: 82, size: 33 }),
    plate("lock", { width: 688, height: 100, y: 3, active: false }, [
      sprite("icon", "images/icon/lock", { left: 24, width: 56, height: 56 }),
      label("lock", "", "bright", { left: 96, width: 560, align: "left" }),
    ]),
  ]);
