import "./lineup_recommend_cell";
import "./lineup_recommend_entrance";
import "./lineup_recommend_item";
import "./lineup_recommend_window";
