/*
 * Fills the shared podium screen with a mine scene, the best three players, the league, a list and
 * the bottom controls. `podiumScreen` calls `bestPlayer` once per step and adds `controls` last,
 * so the points card can open over everything else. Until it is activated, that card stays hidden.
 */
import { countdown } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { card, plate, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { gloopList } from "../../personal/role/personal_role_cell";
import { podiumScreen } from "../run_championship_rank/podium_screen";
import { type PodiumStep, topPlayer } from "../run_championship_rank/run_championship_rank_top_player_item";
import rankCell from "./mining_rank_table_item";

/** One of the best three players, without the wings that other podiums show. */
const bestPlayer = (step: PodiumStep) => {
  // Takes the finished step and copies it without the wings. They are found only by the name
  // "wing", so renaming that node in `topPlayer` would bring them back here.
  const player = topPlayer(step);
  return { ...player, children: player.children?.filter(({ name }) => name !== "wing") };
};

const league = [
  plate("league", { x: -100, top: 116, width: 330, height: 62 }),
  sprite("division:spr", "", { x: -232, top: 102, width: 88, height: 88 }),
  label("division:lab", "", outlined(28), { x: -62, top: 128, width: 230, height: 40 }),
  countdown("time", "", { x: 196, top: 128, width: 190, labelName: "txt" }),
];

/**
 * Added after the players and so drawn in front of them, whereas `league` lies behind.
 */
const title = [
  ribbon("ribbon", "i18n_26000036", { top: 20, width: 420, color: "orange" }),
  roundButton("help_btn", "info", { x: 304, top: 26 }),
];

/** Mined items that bring points. Each shows the player's amount, and the points for one of them. */
const SCORING_ITEMS = [
  "ore_11080004",
  "ore_11080005",
  "ore_11080006",
  "ore_11080010",
  "ore_11080019",
  "ore_11080020",
];
/**
 * `tipsBtn` comes last and covers the full 660 by 300, so a tap anywhere on the open card reaches
 * it and not the items below.
 */
const pointsCard = card("tips", { x: 0, y: -330, width: 660, height: 300, active: false }, [
  node(
    "lab",
    { width: 660, height: 300 },
    SCORING_ITEMS.flatMap((ore, i) => {
      // Three columns, 208 apart, around the center: the fifth item (i = 4) gets x 0 and y -68.
      // Node names count from 1, so its amount is the label "5" and its points are `score5`.
      const x = ((i % 3) - 1) * 208;
      const y = i < 3 ? 68 : -68;
      return [
        sprite(`ore${i + 1}`, `images/hall/mine/${ore}`, { x: x - 50, y, width: 84, height: 84 }),
        label(`${i + 1}`, "0", textStyles.heading, { x: x + 44, y: y + 18, width: 96, height: 38 }),
        sprite(`star${i + 1}`, "images/icon/star", { x: x + 22, y: y - 22, width: 30, height: 30 }),
        label(`score${i + 1}`, "", textStyles.gain, { x: x + 62, y: y - 22, width: 46, height: 32 }),
      ];
    }),
  ),
  node("tipsBtn", { width: 660, height: 300, components: [pressable(1)] }),
]);

/**
 * Centers 96 apart with a width of 84 leave 12 between buttons. The `reward` node follows the same
 * step, at -104.
 */
const smallRoundButton = (name: string, x: number, color: "blue" | "purple" | "yellow", icon: string) =>
  roundButton(name, color, { x, bottom: 28, pinned: true, width: 84, icon });

/**
 * `time` and `goto` take the same place at the bottom right. Both start active, with `goto` in
 * front.
 */
const controls = [
  pointsCard,
  roundButton("close", "back", { x: -304, top: 26, pinned: true }),
  smallRoundButton("location", -296, "blue", "images/icon/target"),
  smallRoundButton("box", -200, "purple", "images/hall/mine/ore_11080006"),
  node("reward", { x: -104, bottom: 28, pinned: true, width: 84, height: 84 }, [
    roundButton("click", "yellow", { width: 84, icon: "images/icon/gift" }),
  ]),
  node("time", { x: 140, bottom: 22, pinned: true, width: 380, height: 96 }, [
    label("text", "i18n_12795", "quiet", { y: 22, width: 370, height: 32 }),
    label("txt", "", textStyles.heading, { y: -16, width: 370, height: 40 }),
  ]),
  button("goto", "green", "i18n_154", {
    x: 140,
    bottom: 22,
    pinned: true,
    width: 380,
    height: 104,
    icon: "images/icon/mine",
  }),
];

/**
 * The 140 below the list leaves room for the controls, which reach up to 126 (22 + 104).
 */
export default () =>
  podiumScreen("mining_rank", {
    scenery: "mine",
    player: bestPlayer,
    league,
    title,
    list: [gloopList("common_table_view", rankCell(), { top: 22, bottom: 140 }, 6)],
    controls,
  });
