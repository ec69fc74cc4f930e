import { ref } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";

const HUD = "images/fight/hud/";

/** A round slot of the skill bar. */
export default () =>
  node(
    "fight_skill_item",
    {
      width: 90,
      height: 90,
      scale: 0.92,
      components: [
        pressable(0.92),
        part("FightSkillItem", {
          spfNormal: "images/kit/skill_ring",
          spfGray: "images/kit/skill_ring_off",
          spfUsing: `${HUD}skill_using`,
          spfLock: "images/icon/lock",
          spfAdd: "images/icon/plus",
        }),
      ],
    },
    [
      sprite("bg", "images/kit/skill_ring_off", { y: -1, width: 100, height: 102 }),
      sprite("icon", "", { width: 50, height: 50 }),
      node("cd", {
        width: 60,
        height: 60,
        components: [
          part("Sprite", { frame: `${HUD}cooldown`, mode: "filled", fillKind: "radial", fillStart: 0.25 }),
          part("ProgressBar", { bar: ref("", "Sprite") }),
        ],
      }),
      label("left:lab", "", outlined(36)),
      sprite("skill_light", `${HUD}skill_ready`, { width: 112, height: 112, active: false }),
    ],
  );
