import { label, nineSlice, node, skeleton } from "#kit/build";
import { pressable } from "#kit/buttons";
import { PIP_PATH } from "./parts";

export default () =>
  node("linkage86_find_icon", { width: 96, height: 96, components: [pressable()] }, [
    skeleton("icon86", PIP_PATH, { y: -44, scale: 0.62, animation: "stand" }),
    nineSlice("name86", "images/kit/dark", { y: -58, width: 96, height: 32, active: false }, [
      label("text:lab", "i18n_1189", "brightTiny", { width: 86, height: 26 }),
    ]),
  ]);
