// Each file registers its keywords when it loads, so a new file has to be imported here.
import "./cast_actions";
import "./control_actions";
import "./cooldown_actions";
import "./counter_actions";
import "./damage_actions";
import "./expression_action";
import "./prop_actions";
import "./query_actions";
import "./state_actions";
import "./value_actions";
