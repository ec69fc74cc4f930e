/** What the privilege cards and the welfare page know without a screen. The hall needs it at once. */
import "./gamedata_welfares";
