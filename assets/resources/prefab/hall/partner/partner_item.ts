import { wornGoods } from "#kit/gear";

export default () => wornGoods("partner_item");
