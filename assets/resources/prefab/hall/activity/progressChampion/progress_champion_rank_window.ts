/*
 * Fills the shared podium screen with a valley scene, arena figures on the steps, a list with a
 * separate row below it, and a reward button. `podiumScreen` calls `bestPlayer` for each step,
 * which passes a callback on to `podiumStep`, and that one decides where the feet go.
 */
import { label, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { inner, plate, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { figure } from "../../arena/arena_parts";
import { gloopList } from "../../personal/role/personal_role_cell";
import { podiumScreen } from "../run_championship_rank/podium_screen";
import { type PodiumStep, podiumStep } from "../run_championship_rank/run_championship_rank_top_player_item";
import rankCell from "./progress_champion_rank_cell";

/**
 * The edit icon follows the feet: on the first step they are at y 5 (172 - 165 - 2), so the icon
 * is at 29. It starts inactive.
 */
const bestPlayer = (step: PodiumStep) =>
  podiumStep(step, (feet) => [
    figure("figure", feet),
    sprite("choose", "images/icon/edit", {
      x: 76,
      y: feet.y + 24,
      width: 48,
      height: 48,
      active: false,
      components: [pressable()],
    }),
  ]);

const league = [
  plate("league", { top: 112, width: 380, height: 76 }),
  sprite("division:spr", "", { x: -136, top: 102, width: 92, height: 92 }),
  label("division:lab", "", outlined(28), { x: 40, top: 130, width: 250, height: 40 }),
];

/**
 * The ribbon has no label of its own. The separate one is only 290 wide, which keeps long titles
 * off the ribbon's ends.
 */
const title = [
  node("top_titlebg", { top: 20, width: 420, height: 80 }, [
    ribbon("ribbon", "", { width: 420, height: 80, color: "green", labelName: "none" }),
    label("topTitile:lab", "", outlined(40), { y: 4, width: 290, height: 60 }),
  ]),
  roundButton("help:but", "info", { x: 304, top: 26 }),
];

/**
 * The panel below the list spans 146 to 286 from the bottom, and the list stops at 292. Inside it,
 * the row at y -21 ends exactly at the panel's lower edge (-21 - 49 = -70), which leaves the top
 * for the label.
 */
const list = [
  gloopList("common_table_view", rankCell(), { top: 22, bottom: 292 }, 6),
  node("rank_bg2", { bottom: 146, pinned: true, width: 688, height: 140 }, [
    label("rank_state_des", "", textStyles.strong, { y: 52, width: 660, height: 34 }),
    { ...rankCell(), y: -21 },
  ]),
];

const controls = [
  roundButton("close:but", "back", { x: -304, top: 26, pinned: true }),
  inner("time", { x: -172, bottom: 28, pinned: true, width: 330, height: 96 }, [
    label("txtLa", "", "quiet", { y: 20, width: 300, height: 32 }),
    label("txt:lab", "", textStyles.heading, { y: -16, width: 300, height: 40 }),
  ]),
  button("reward:but", "green", "i18n_376", {
    x: 180,
    bottom: 24,
    pinned: true,
    width: 320,
    height: 104,
    size: 36,
    icon: "images/icon/gift",
  }),
];

export default () =>
  podiumScreen("progress_champion_rank_window", {
    scenery: "valley",
    player: bestPlayer,
    league,
    title,
    list,
    controls,
  });
