/** The player's progress on the journey to the heaven palace. */
import "./tiangong_data";
