/* Data managers for a new player's first weeks. */
import "./sevenWelfare_data";
import "./seven_days_login_data";
import "./seven_sin_in_data";
