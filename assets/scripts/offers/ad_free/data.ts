/** Data manager of the week without ads, without UI. */
import "./free_ads_week_data";
