/** Data managers of the privilege cards and the welfare page, without UI. The hall needs them immediately. */
import "./gamedata_welfares";
