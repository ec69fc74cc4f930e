/** The laboratory of the mine: a tree of research, and what runs. */
import "./research_complete_window";
import "./research_main_window";
