/** Talents: two trees of nodes that make every gloop stronger. */
import "./personal_mastery_view";
import "./personal_mastery_window";
