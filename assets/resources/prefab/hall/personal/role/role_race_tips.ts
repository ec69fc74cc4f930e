import { label, node, SCREEN, sliced, sprite } from "#kit/build";

export default () =>
  node("role_race_tips", SCREEN, [
    sliced("window", "images/kit/card", { width: 300, height: 96 }, [
      sprite("race:spr", "", { left: 16, width: 60, height: 60 }),
      label("name:lab", "", "strong", { right: 16, width: 200 }),
    ]),
  ]);
