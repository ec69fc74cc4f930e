/**
 * The ad-free card and the week without ads, which grant rewards without an ad, and the flying chests, which
 * open for an ad.
 */
import "./data";
import "./fly_box_ad_window";
import "./fly_box_item";
import "./free_ad_entrance";
import "./free_ad_week_window";
import "./free_ad_window";
