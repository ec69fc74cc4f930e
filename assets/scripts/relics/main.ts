/** The relics: the worn one of each type, the search for new ones, upgrades, and the collection. */
import "./personal_remains_illustration";
import "./personal_remains_view";
import "./personal_remains_window";
import "./remains_show_reward";
