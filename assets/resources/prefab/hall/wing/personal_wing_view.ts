import { node } from "#kit/build";
import { PAGE } from "../mount/stages";
import { wingBoard } from "./board";

export default () => node("personal_wing_view", PAGE, [wingBoard()]);
