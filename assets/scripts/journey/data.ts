/** How far the player has come on the journey to the heaven palace. */
import "./tiangong_data";
