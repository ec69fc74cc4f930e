import { label, node, part, sprite } from "#kit/build";
import { outlined } from "#kit/text";

export default () =>
  node("reward_tips", { active: false, components: [part("dig_treasure_reward_tips")] }, [
    node("item", { width: 130, height: 60, components: [part("Layout", { type: "row", spacing: 2 })] }, [
      sprite("icon:spr", "", { width: 58, height: 58 }),
      label("num:lab", "", outlined(30)),
    ]),
  ]);
