/** Limited-time offers for the player. */
import "./time_limit_entrance";
import "./time_limit_item";
import "./time_limit_window";
