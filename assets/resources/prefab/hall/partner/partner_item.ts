import { wearableCell } from "#kit/gear";

export default () => wearableCell("partner_item");
