/** The awakening temple, a page of the gloop draws. */
import "./role_temple_fragment_cell";
import "./role_temple_fragment_item";
import "./role_temple_fragment_window";
import "./role_temple_progress";
import "./role_temple_skill";
import "./role_temple_view";
