import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import groupItem from "./server_group_item";
import serverItem from "./server_item";

const WIDTH = 692;
const HEIGHT = 900;
const LIST = { width: 416, height: HEIGHT - 130 };
const GROUPS = { width: 196, height: LIST.height };

const list = { ...LIST, height: LIST.height - 16 };

export default () =>
  popUp("server_main_window", "i18n_348", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    inner("regions", { left: 26, bottom: 30, ...GROUPS, tone: "sand" }, [
      table("list", groupItem(), { ...list, width: GROUPS.width - 12 }),
    ]),
    inner("servers", { right: 26, bottom: 30, ...LIST }, [table("list", serverItem(), list)]),
  ]);
