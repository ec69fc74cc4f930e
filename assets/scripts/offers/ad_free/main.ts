/** Rewards without ads: the ad-free card, the week without ads, and the flying chests. */
import "./data";
import "./fly_box_ad_window";
import "./fly_box_item";
import "./free_ad_entrance";
import "./free_ad_week_window";
import "./free_ad_window";
