import { node } from "#kit/build";
import { PAGE_SIZE } from "../mount/stages";
import { wingBoard } from "./board";

export default () => node("personal_wing_view", PAGE_SIZE, [wingBoard()]);
