import { drawPage, sideButton } from "./draw_page";

export default () => drawPage("draw_role_forever_view", [sideButton("images/icon/gift")]);
