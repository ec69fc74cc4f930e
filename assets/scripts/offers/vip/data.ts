/** Data managers of the VIP levels, without UI. The hall needs them immediately. */
import "./gamedata_vip";
import "./vip_data";
