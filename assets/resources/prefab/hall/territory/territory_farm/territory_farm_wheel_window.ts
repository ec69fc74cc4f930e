import { type NodeData, Prefab, ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { plate, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen, wallpaper } from "#kit/windows";
import { FARM_FOLDER, figure } from "./farm_parts";
import rewardItem from "./territory_farm_wheel_reward_item";

const SECTOR_INDEXES = [0, 1, 2, 3, 4, 5, 6, 7];
const WHEEL_POSITION = { y: -142 };
const SCORE_RADIUS = 176;
const LIGHT_COUNT = 16;
const RIM_RADIUS = 252;
const BAR_OPTIONS = { y: 226, width: 600, height: 44 };

/** Returns a position on the wheel, at this angle counterclockwise from the top. */
const getWheelPosition = (degrees: number, radius: number) => {
  const radians = (degrees * Math.PI) / 180;
  return { x: -radius * Math.sin(radians), y: radius * Math.cos(radians) };
};

const sectors = SECTOR_INDEXES.flatMap((slot): NodeData[] => {
  const angle = 45 * slot;
  return [
    sprite(`di${slot}`, `${FARM_FOLDER}wheel_sector_0`, { angle, anchorY: 4 / 248 }),
    sprite(`select${slot}`, `${FARM_FOLDER}wheel_chosen`, { angle, anchorY: 10 / 260, active: false }),
    label(`point${slot}`, "", outlined(32), {
      ...getWheelPosition(angle, SCORE_RADIUS),
      angle,
      width: 116,
      height: 42,
    }),
  ];
});

/** The lights of the wheel, in four groups. Every fourth light belongs to the same group. */
const lights = [1, 2, 3, 4].map((group) =>
  node(
    `bg${group}`,
    WHEEL_POSITION,
    Array.from({ length: LIGHT_COUNT }, (_, light) => light)
      .filter((light) => light % 4 === [0, 2, 1, 3][group - 1])
      .map((light) =>
        sprite(
          `light${light}`,
          `${FARM_FOLDER}wheel_light_${group > 2 ? 2 : 1}`,
          getWheelPosition((360 / LIGHT_COUNT) * light, RIM_RADIUS),
        ),
      ),
  ),
);

const praiseRow = node("territory_farm_history_item", { width: 310, height: 34 }, [
  label("name", "", textStyles.brightSmall, { left: 12, width: 160, height: 32 }),
  label("des", "", textStyles.brightSmall, { right: 12, width: 118, height: 32, align: "right" }),
]);

const history = node("page_content", { x: 176, y: 474, width: 324, height: 112 }, [
  plate("board", { width: 324, height: 112 }),
  node(
    "history",
    {
      width: 324,
      height: 108,
      components: [part("Mask"), part("farm_praise", { history_item: new Prefab(praiseRow) })],
    },
    [
      node("lines", { width: 310, height: 108 }),
      label("empty", "i18n_31830010", textStyles.brightTiny, { width: 290, height: 60, lineHeight: 26 }),
    ],
  ),
]);

const gift = (number: number) => sprite(`gift${number}`, "", { width: 74, height: 74, active: false });

const experienceBar = bar("progress", { ...BAR_OPTIONS, color: "green", progress: 0 }, [
  // Put the experience below the bar, where the owner's avatar never covers it.
  label("exp", "", outlined(26), { x: 196, y: -46, width: 200, height: 36, align: "right" }),
  // Rotate the row of gifts, because the window arranges them from bottom to top.
  node("gift", { x: -BAR_OPTIONS.width / 2, y: 62, angle: -90 }),
  node("head", { x: -BAR_OPTIONS.width / 2 + 18, y: -4, width: 76, height: 76 }),
  node("gifts", {}, [1, 2, 3, 4].map(gift)),
]);

const growthBar = {
  ...experienceBar,
  // Move the owner's avatar with the end of the bar.
  components: experienceBar.components?.map((component) =>
    component.type === "ProgressBar"
      ? { ...component, values: { ...component.values, head: ref("head") } }
      : component,
  ),
};

const firework = (name: string, x: number) => node(name, { x, y: 200, components: [part("gravity_comp")] });
const BUTTON_OPTIONS = { y: -548, width: 300, height: 108 };

/** An animal that is growing, and the wheel of fortune that feeds it. */
export default () =>
  node(
    "territory_farm_wheel_window",
    {
      ...DESIGN_SIZE,
      components: [
        fillScreen(),
        part("territory_farm_wheel_window", { reward_item: new Prefab(rewardItem()) }),
      ],
    },
    [
      wallpaper("background", "images/background/farm", { components: [part("InputBlocker")] }),
      node(
        "windowNode",
        {
          ...DESIGN_SIZE,
          components: [
            part(
              "farm_wheel_disc",
              Object.fromEntries(
                [0, 1, 2, 3].map((tier) => [`spr${tier}`, `${FARM_FOLDER}wheel_sector_${tier}`]),
              ),
            ),
            part("farm_gift_flight", { box: "images/icon/gift" }),
          ],
        },
        [
          sprite("shine", "images/common/glow", {
            x: -170,
            y: 410,
            width: 420,
            height: 420,
            color: palette.yellow,
            opacity: 150,
          }),
          figure("crop", { x: -170, y: 326, scale: 1.12, active: true }),
          figure("cropChange", { x: -170, y: 326, scale: 1.5, path: "animation/farm/sparkles" }),
          history,
          plate("sponsor_bg", { x: 176, y: 394, width: 324, height: 40 }),
          label("sponsor", "", textStyles.brightSmall, { x: 176, y: 394, width: 300, height: 32 }),
          sprite("rim", `${FARM_FOLDER}wheel_rim`, WHEEL_POSITION),
          ...lights,
          node("content", WHEEL_POSITION, [node("page_content", {}, sectors)]),
          sprite("hub", `${FARM_FOLDER}wheel_hub`, WHEEL_POSITION),
          sprite("bg-009", `${FARM_FOLDER}wheel_pointer`, { y: WHEEL_POSITION.y + 262, anchorY: 0.86 }),
          growthBar,
          plate("count_bg", { y: -450, width: 330, height: 44 }),
          label("wheel_cnt", "", textStyles.bright, { y: -450, width: 310, height: 36 }),
          button("bg-005", "orange", "i18n_31830009", {
            ...BUTTON_OPTIONS,
            cost: { icon: "", text: "", iconName: "wheel_cost_icon", labelName: "wheel_cost" },
          }),
          button("bg-006", "green", "i18n_13393", { ...BUTTON_OPTIONS, active: false }),
          roundButton("share", "blue", { x: 258, y: -548, width: 84, icon: "images/icon/share" }),
          sprite(
            "share_pop",
            `${FARM_FOLDER}bubble`,
            { x: 300, y: -476, width: 66, height: 66, active: false },
            [sprite("wheel", "images/icon/wheel", { y: 5, width: 38, height: 38 })],
          ),
          node("select", { x: -258, y: -548, width: 130, height: 84, components: [pressable()] }, [
            sprite("box", "images/kit/check_off", { y: 16, width: 50, height: 50 }),
            sprite("select_dot_icon", "images/kit/check_on", { y: 16, width: 50, height: 50, active: false }),
            label("text", "i18n_1", outlined(24), { y: -26, width: 130, height: 32 }),
          ]),
          firework("left_yanhua", -210),
          firework("right_yanhua", 210),
          ribbon("ribbon", "", { y: 586, width: 520, color: "green" }),
          label("title", "", outlined(34), { y: 590, width: 390, height: 50 }),
          roundButton("btn_close", "close", { x: 312, y: 590 }),
        ],
      ),
    ],
  );
