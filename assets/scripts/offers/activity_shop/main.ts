/** Shop for the currencies of events. */
import "./activity_shop";
import "./activity_shop_item";
