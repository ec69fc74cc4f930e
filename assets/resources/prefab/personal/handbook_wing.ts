import { handbookPage } from "./handbook_parts";

export default () => handbookPage("handbook_wing", "handbook_wing_cell", "handbook_wing_item");
