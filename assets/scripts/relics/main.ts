/** The relics: what is worn of each type, finds, levels, and the collection. */
import "./personal_remains_illustration";
import "./personal_remains_view";
import "./personal_remains_window";
import "./remains_show_reward";
