import { sprite } from "#kit/build";
import { gloopCard } from "../../social/social_personal_role_item";

export default () =>
  gloopCard("personal_role_view_blop_item", [
    sprite("captain", "images/icon/crown", { right: -4, top: -14, width: 60, height: 60, angle: -14 }),
  ]);
