/** The laboratory of the mine: the research tree, and the current research. */
import "./research_complete_window";
import "./research_main_window";
