/** What the castle of doors knows without a screen. */
import "./cuju_data";
