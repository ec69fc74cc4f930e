import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { ribbon } from "#kit/panels";

/** A window with a gloop in a beam of light, and `children` with details below it. */
export const gloopNewsWindow = (name: string, title: string, children: NodeData[]) =>
  node(name, DESIGN_SIZE, [
    node("window", { width: 720, height: 1180 }, [
      sprite("light", "images/hall/role/light", {
        y: 180,
        width: 2000,
        height: 2000,
        opacity: 64,
        color: palette.yellow,
      }),
      skeleton("role:ske", "", { y: 86, scale: 1.7 }),
      ribbon("ribbon", title, { y: 510, width: 540, height: 92, color: "orange" }),
      label("name:lab", "", "title", { y: 36, width: 600 }),
      ...children,
      button("ok:but", "green", "i18n_27", { bottom: 40, width: 300, height: 100 }),
    ]),
  ]);

export default () =>
  gloopNewsWindow("personal_role_activate_window", "i18n_75", [
    sprite("quality:spr", "", { y: -50, scale: 1.6 }),
  ]);
