/** What the server offers a player for a while. */
import "./time_limit_entrance";
import "./time_limit_item";
import "./time_limit_window";
