import { node, part, richText, sprite } from "#kit/build";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";
import { drawPage, sideButton } from "./draw_page";

const TARGET_SIZE = { width: 150, height: 150 };

const target = node("target", { x: 250, y: 250, ...TARGET_SIZE }, [
  card("card", TARGET_SIZE),
  sprite("icon:spr", "", { width: 116, height: 116 }),
  sprite("add", "images/kit/plus", { width: 64, height: 64 }),
  richText("text:ric", outlined(22), { y: -92, maxWidth: 210, align: "center" }),
  node("select:but", { ...TARGET_SIZE, components: [part("Button")] }),
]);

export default () => drawPage("draw_role_legend_view", [target, sideButton("images/icon/shop")]);
