import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { card } from "#kit/panels";

export default () =>
  node("role_race_tips", DESIGN_SIZE, [
    card("window", { width: 300, height: 96 }, [
      sprite("race:spr", "", { left: 16, width: 60, height: 60 }),
      label("name:lab", "", "strong", { right: 16, width: 200 }),
    ]),
  ]);
