/** The calendar of events. */
import "./activity_preview_cell";
import "./activity_preview_window";
