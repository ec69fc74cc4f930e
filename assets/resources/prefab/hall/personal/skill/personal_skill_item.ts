import { wornGoods } from "#kit/gear";

export default () => wornGoods("personal_skill_item");
