/** The player's progress on the journey to the Heavenly Palace. */
import "./tiangong_data";
