/** What the VIP levels know without a screen. The hall needs it at once. */
import "./gamedata_vip";
import "./vip_data";
