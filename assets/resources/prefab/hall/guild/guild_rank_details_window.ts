import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { BOARD_SIZE, guildHead, member } from "./guild_head";

const PANEL_SIZE = { width: 700, height: 1060 };
const LIST_BOX = { top: 318, width: BOARD_SIZE.width - 12, height: 700 };

export default () =>
  popUp("guild_rank_details_window", "i18n_141", { ...PANEL_SIZE, ribbon: "purple" }, [
    ...guildHead,
    inner("back", { top: 312, width: BOARD_SIZE.width, height: LIST_BOX.height + 12 }),
    table("list", member, LIST_BOX),
  ]);
