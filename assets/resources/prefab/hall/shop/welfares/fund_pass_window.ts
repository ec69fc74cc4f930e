import { label, nineSlice } from "#kit/build";
import { button } from "#kit/buttons";
import { popUp } from "#kit/windows";
import { rewardRow } from "./parts";

const WIDTH = 620;
const REWARDS_AREA = { top: 176, width: WIDTH - 56, height: 140 };

export default () =>
  popUp("fund_pass_window", "", { width: WIDTH, height: 500, ribbon: "orange", titleName: "title:lab" }, [
    label("text:lab", "i18n_289", "heading", { top: 60, width: WIDTH - 72, height: 42 }),
    nineSlice("rate", "images/kit/ribbon_red", { top: 108, width: 300, height: 58 }, [
      label("text:lab", "", "bright", { y: 4, width: 210, height: 34 }),
    ]),
    ...rewardRow(REWARDS_AREA),
    button("buy:but", "orange", "$0.99", { bottom: 40, width: 300, height: 100 }),
  ]);
