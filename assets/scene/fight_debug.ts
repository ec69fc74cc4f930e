import { field } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { FIGHT_HEIGHT } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";
import { FIGHT_LAYER } from "#scripts/fight/fight_layer";

const inputs: readonly (readonly [name: string, hint: string])[] = [
  ["delay:edi", "输入击中延时"],
  ["skill:edi", "输入技能ID"],
  ["speed:edi", "输入背景移速"],
  ["shake:edi", "输入震屏坐标"],
  ["role:edi", "输入角色ID"],
];

const buttons: readonly (readonly [name: string, text: string])[] = [
  ["auto:but", "自动演示"],
  ["faster:but", "加速"],
  ["hero:but", "轮换角色"],
  ["enemy:but", "轮换敌人"],
  ["add:but", "创建敌人"],
  ["cast:but", "自选技能"],
  ["next_skill:but", "轮换技能"],
  ["strike:but", "普通攻击"],
  ["coins:but", "金币导弹"],
  ["background:but", "轮换背景"],
  ["shake:but", "背景震屏"],
];

const getX = (i: number) => ((i % 3) - 1) * 230;
const getRow = (i: number) => Math.floor(i / 3);

const controls = node(
  "skillViewPre",
  {
    top: FIGHT_HEIGHT,
    pinned: true,
    width: 720,
    height: DESIGN_SIZE.height - FIGHT_HEIGHT,
    components: [part("fight_console_layer")],
  },
  [
    ...inputs.map(([name, hint], i) =>
      field(name, hint, { x: getX(i), top: 24 + getRow(i) * 82, width: 218, maxLength: 24 }),
    ),
    ...buttons.map(([name, text], i) =>
      button(name, "blue", text, {
        x: getX(i),
        top: 206 + getRow(i) * 96,
        width: 218,
        height: 80,
        size: 28,
      }),
    ),
  ],
);

/** Lets testers control the figures of a fight. */
export default () =>
  node("Canvas", { ...DESIGN_SIZE, components: [part("Canvas")] }, [
    sprite("ground", "images/kit/white", {
      ...DESIGN_SIZE,
      color: palette.inner,
      components: [fillScreen()],
    }),
    node("bgViewPre", { top: 0, pinned: true, width: 720, height: FIGHT_HEIGHT }),
    node("fightLayerPre", { top: FIGHT_HEIGHT / 2, pinned: true }),
    controls,
    label("progress:lab", "加载中0%", textStyles.heading, { width: 400, height: 60 }),
    roundButton("back:but", "back", { x: -304, y: 580 }),
    node("window", { ...DESIGN_SIZE, components: [fillScreen()] }),
    node("Camera", { components: [part("Camera", { mask: FIGHT_LAYER })] }),
    node("CameraUI", { components: [part("Camera", { mask: ~FIGHT_LAYER })] }),
  ]);
