import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import groupItem from "./server_group_item";
import serverItem from "./server_item";

const WIDTH = 692;
const HEIGHT = 900;
const LIST_SIZE = { width: 416, height: HEIGHT - 130 };
const GROUPS_SIZE = { width: 196, height: LIST_SIZE.height };

const tableSize = { ...LIST_SIZE, height: LIST_SIZE.height - 16 };

export default () =>
  popUp("server_main_window", "i18n_348", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    inner("regions", { left: 26, bottom: 30, ...GROUPS_SIZE, tone: "sand" }, [
      table("list", groupItem(), { ...tableSize, width: GROUPS_SIZE.width - 12 }),
    ]),
    inner("servers", { right: 26, bottom: 30, ...LIST_SIZE }, [table("list", serverItem(), tableSize)]),
  ]);
