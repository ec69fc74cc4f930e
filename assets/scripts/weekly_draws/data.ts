/** What the weeks of summons know without a screen. */
import "./draw_week_data";
