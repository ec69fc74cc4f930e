/* What a newcomer's first weeks know without a screen. */
import "./sevenWelfare_data";
import "./seven_days_login_data";
import "./seven_sin_in_data";
