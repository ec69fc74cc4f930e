/** The crossover event: its button in the hall, its window, and its cards. */
import "./data";
import "./linkage86_community";
import "./linkage86_entrance";
import "./linkage86_find_icon";
import "./linkage86_tab1_hw_window";
import "./linkage86_tab1_window";
import "./linkage86_tab2_hw_window";
import "./linkage86_tab2_window";
import "./linkage86_tab3_item";
import "./linkage86_tab3_window";
import "./linkage86_tab4_item";
import "./linkage86_tab4_window";
import "./linkage86_window";
import "./cards/main";
