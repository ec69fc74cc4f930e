import { packImage, productCard, ROW_WIDTH } from "../cards";

export default () =>
  productCard(
    "shop_gift_item",
    { width: ROW_WIDTH, height: 190, indent: 174, isNarrow: false },
    packImage(150, { left: 14 }),
  );
