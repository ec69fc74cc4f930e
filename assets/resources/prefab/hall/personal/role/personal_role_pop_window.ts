import { DESIGN_SIZE, label, node, skeleton, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import personalRoleSkillView, { SKILL_VIEW_SIZE } from "./personal_role_skill_view";

const WIDTH = 708;
const HEIGHT = 730;
const STAGE_SIZE = { width: WIDTH - 56, height: 390 };

export default () =>
  node("personal_role_pop_window", DESIGN_SIZE, [
    panel("board", { width: WIDTH, height: HEIGHT }, [
      inner("stage", { top: 44, tone: "sky", ...STAGE_SIZE }, [
        sprite("rays", "images/hall/role/light", { width: 380, height: 380, opacity: 120 }),
      ]),
    ]),
    node("role", { y: 40 }, [
      skeleton("role", "", { scale: 1.5 }),
      ribbon("ribbon", "", { y: 324, width: 440 }),
      label("name:lab", "", "title", { y: 328, width: 310, height: 64 }),
      sprite("quality", "", { x: -250, y: 240 }),
    ]),
    node("skill", { y: -214, ...SKILL_VIEW_SIZE, scale: 0.94 }, [personalRoleSkillView()]),
    roundButton("prev:but", "back", { x: -284, y: 120 }),
    roundButton("next:but", "next", { x: 284, y: 120 }),
    roundButton("close:but", "close", { x: WIDTH / 2 - 26, y: HEIGHT / 2 - 22 }),
  ]);
