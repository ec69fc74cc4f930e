// Each topic makes its keywords known while it loads. A new one needs its line here.
import "./control_actions";
import "./counter_actions";
import "./expression_action";
import "./value_actions";
