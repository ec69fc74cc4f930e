/* The settings and what belongs to them. */
import "./power_saving_control";
import "./set_up_window";
