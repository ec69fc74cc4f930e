import { type NodeData, Prefab, ref } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { outlined } from "#kit/text";
import skillItem from "./fight_skill_item";

const AUTO_BUTTON_SIZE = { width: 142, height: 76 };

/** One state of the toggle that casts skills automatically. */
const autoState = (name: string, button: string, picture: string, icon: string, key: string): NodeData =>
  nineSlice(name, `images/kit/${button}`, AUTO_BUTTON_SIZE, [
    node("line", { y: 4.5, width: 120, height: 40, components: [rowLayout(6)] }, [
      sprite(picture, `images/icon/${icon}`, {
        width: 36,
        height: 36,
        components: [part("i18n_props", { i18n_key: key })],
      }),
      label("text:lab", "i18n_53", outlined(27)),
    ]),
  ]);

const autoToggle = node(
  "auto",
  {
    x: 273,
    y: 9,
    ...AUTO_BUTTON_SIZE,
    components: [part("Toggle", { mark: ref("on"), isChecked: true, pressScale: 0.95 })],
  },
  [
    autoState("off", "button_grey", "pause", "pause", "i18n_s100009"),
    autoState("on", "button_blue", "circle", "auto", "i18n_s100008"),
  ],
);

const slots = Array.from({ length: 6 }, (_, i) => ({
  ...skillItem(),
  name: `skill${i + 1}`,
  x: -302 + 90 * i,
  y: 9,
}));

/** The skill bar below the fight: six skills, and the toggle that casts them automatically. */
export default () =>
  node(
    "fight_skill_view",
    {
      width: 720,
      height: 78,
      components: [part("FightSkillView", { pfbItem: new Prefab(skillItem()) })],
    },
    [
      node("layout", { width: 720, height: 78 }, [autoToggle, ...slots]),
      node("block", { width: 720, height: 100, active: false }, [
        node("btn", { width: 720, height: 100, components: [part("Button")] }),
        sprite("lock", "images/icon/lock", { x: 332, y: 36, width: 38, height: 38 }),
      ]),
    ],
  );
