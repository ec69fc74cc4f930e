import { type NodeData, Prefab } from "#engine/prefab";
import { inner } from "#kit/panels";
import { popUp, scrollArea } from "#kit/windows";
import groupItem from "./server_group_item";
import serverItem from "./server_item";

const WIDTH = 692;
const HEIGHT = 900;
const LIST = { width: 416, height: HEIGHT - 130 };
const GROUPS = { width: 196, height: LIST.height };

const table = (width: number, item: NodeData): NodeData => {
  const area = scrollArea("list", {
    width,
    height: LIST.height - 16,
    values: { cellItemPrefab: new Prefab(item) },
  });
  return { ...area, components: area.components?.map((own) => ({ ...own, type: "common_table_view" })) };
};

export default () =>
  popUp("server_main_window", "i18n_348", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    inner("regions", { left: 26, bottom: 30, ...GROUPS, tone: "sand" }, [
      table(GROUPS.width - 12, groupItem()),
    ]),
    inner("servers", { right: 26, bottom: 30, ...LIST }, [table(LIST.width, serverItem())]),
  ]);
