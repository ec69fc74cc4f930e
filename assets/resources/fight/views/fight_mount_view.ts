import { roundFightView } from "./fight_west_journey_view";

export default () => roundFightView("fight_mount_view", "i18n_11896");
