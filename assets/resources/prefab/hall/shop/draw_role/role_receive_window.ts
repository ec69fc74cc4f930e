import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { ribbon } from "#kit/panels";
import roleReceiveItem from "./role_receive_item";

const firework = (index: number, x: number) =>
  node(`firework${index}`, { x, y: 300, components: [part("gravity_comp")] });

export default () => {
  const itemPrefab = new Prefab(roleReceiveItem());
  return node(
    "role_receive_window",
    { ...DESIGN_SIZE, components: [part("role_receive_window", { itemPrefab })] },
    [
      node("window", { width: 720, height: 1180 }, [
        sprite("light", "images/hall/role/light", {
          width: 2000,
          height: 2000,
          opacity: 64,
          color: palette.yellow,
        }),
        ribbon("ribbon", "i18n_123", { y: 460, width: 480, height: 88, color: "orange" }),
        sprite("omen", "images/common/glow", { width: 380, height: 380, active: false }),
        node("content", { width: 720, height: 760 }),
        sprite("flash", "images/common/glow", { width: 400, height: 400, active: false }),
        firework(1, -200),
        firework(2, 200),
        button("ok:but", "green", "i18n_27", { bottom: 60, width: 300, height: 100 }),
      ]),
    ],
  );
};
