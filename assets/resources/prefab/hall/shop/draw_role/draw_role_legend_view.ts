import { node, part, richText, sliced, sprite } from "#kit/build";
import { outlined } from "#kit/text";
import { drawPage, sideButton } from "./draw_page";

const TARGET = { width: 150, height: 150 };

const target = node("target", { x: 250, y: 250, ...TARGET }, [
  sliced("card", "images/kit/card", TARGET),
  sprite("icon:spr", "", { width: 116, height: 116 }),
  sprite("add", "images/kit/plus", { width: 64, height: 64 }),
  richText("text:ric", outlined(22), { y: -92, maxWidth: 210, align: "center" }),
  node("select:but", { ...TARGET, components: [part("Button")] }),
]);

export default () => drawPage("draw_role_legend_view", [target, sideButton("images/icon/shop")]);
