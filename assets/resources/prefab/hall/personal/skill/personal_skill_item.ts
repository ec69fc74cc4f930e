import { wearableCell } from "#kit/gear";

export default () => wearableCell("personal_skill_item");
