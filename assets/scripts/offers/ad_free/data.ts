/** What the week without ads knows without a screen. */
import "./free_ads_week_data";
