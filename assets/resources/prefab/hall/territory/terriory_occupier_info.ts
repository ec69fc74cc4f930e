import type { NodeData } from "#engine/prefab";
import { label, node, skeleton, sprite } from "#kit/build";
import { pressable, rowLayout } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { textStyles } from "#kit/text";

const SIZE = { width: 580, height: 300 };
const GLOOP_SIZE = { width: 88, height: 88 };

const gloopGroup = (name: string, text: string, x: number): NodeData =>
  node(name, { x, y: -72, width: 280, height: 136 }, [
    label("caption", text, textStyles.quiet, { top: 0, width: 260, height: 30 }),
    node("layout", { bottom: 2, width: 280, height: 92, components: [rowLayout(4)] }),
  ]);

/** The player who is waiting for a barbecue: avatar, name and gloops. */
export default () =>
  node("terriory_occupier_info", SIZE, [
    inner("card", { ...SIZE, tone: "sand" }),
    label("heading", "i18n_449", textStyles.quiet, { top: 8, width: 400, height: 30 }),
    node("bg_master", { y: 62, width: 540, height: 100 }, [
      node("m_icon", { left: 20, width: 88, height: 88 }),
      label("m_name", "", textStyles.heading, { left: 124, y: 20, width: 330, height: 40 }),
      sprite("power", "images/icon/weapon", { left: 122, y: -24, width: 36, height: 36 }),
      label("m_fp", "", textStyles.strong, { left: 164, y: -24, width: 280, height: 36 }),
    ]),
    gloopGroup("main_view", "i18n_5", -144),
    gloopGroup("aid_view", "i18n_405", 144),
    node("hero_item", { ...GLOOP_SIZE, active: false }, [
      row("slot", GLOOP_SIZE),
      skeleton("figure", "", { y: -34, scale: 0.4 }),
    ]),
    node("btn_det", { y: 62, width: 540, height: 100, components: [pressable(1)] }),
  ]);
