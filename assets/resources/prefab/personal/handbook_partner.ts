import { handbookPage } from "./handbook_parts";

export default () => handbookPage("handbook_partner");
