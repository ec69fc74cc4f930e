/* The personal screen: its own tabs, and what is told of a gloop in passing. */
import "./personal_role_view";
import "./personal_role_wing";
import "./personal_view";
import "./role_wing_mount_comp";
