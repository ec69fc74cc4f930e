/** The event "ten thousand summons", with its tasks and its shop. */
import "./data";
import "./ten_thousand_draw_entrance";
import "./ten_thousand_draw_shop_item";
import "./ten_thousand_draw_shop_view";
import "./ten_thousand_draw_task_item";
import "./ten_thousand_draw_task_view";
import "./ten_thousand_draw_window";
