/** The shop. */
import "./shop_view";
