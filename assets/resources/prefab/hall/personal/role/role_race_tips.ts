import { label, node, SCREEN, sprite } from "#kit/build";
import { card } from "#kit/panels";

export default () =>
  node("role_race_tips", SCREEN, [
    card("window", { width: 300, height: 96 }, [
      sprite("race:spr", "", { left: 16, width: 60, height: 60 }),
      label("name:lab", "", "strong", { right: 16, width: 200 }),
    ]),
  ]);
