import { label, type NodeOptions, nineSlice, node, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";

/** Positions of a prize's parts on its card. */
interface PrizeLayout {
  role: NodeOptions;
  icon: NodeOptions;
  quality: NodeOptions;
  count: NodeOptions;
  name: NodeOptions;
  remain: NodeOptions;
}

/** A kind of prize in a hero pool, for "shop_draw_role_reward_item" to fill. */
export const poolPrize = (name: string, size: { width: number; height: number }, layout: PrizeLayout) => {
  const frame = { width: size.width + 6, height: size.height + 6 };
  return node(name, size, [
    card("card", size),
    node("bg1"),
    nineSlice("bg2", "images/kit/chosen", frame),
    sprite("quality", "", layout.quality),
    skeleton("role", "", { ...layout.role }),
    sprite("icon", "", layout.icon),
    label("count:lab", "", outlined(20), layout.count),
    label("role:lab", "", "strong", layout.name),
    label("remain:lab", "", "label", layout.remain),
    nineSlice("has", "images/kit/dark", { width: size.width - 8, height: size.height - 8, active: false }, [
      sprite("tick", "images/icon/check", { width: 60, height: 60 }),
    ]),
    node("btn", { ...size, components: [pressable()] }),
  ]);
};
