import type { NodeData } from "#engine/prefab";
import { button } from "#kit/buttons";
import details from "#prefab/hall/arena/arena_pvp_fight_details_window";

const watchButton = (panel: NodeData) =>
  button("btn_replay", "green", "i18n_31610004", {
    y: -(panel.height ?? 0) / 2 - 60,
    width: 260,
    height: 84,
  });

/** The arena's window with the details of a fight. Adds a button below it to watch the fight. */
export default (): NodeData => {
  const window = details();
  const children = window.children?.map((child) =>
    child.name === "window" ? { ...child, children: [...(child.children ?? []), watchButton(child)] } : child,
  );
  return { ...window, name: "gvg_pvp_fight_details_window", children };
};
