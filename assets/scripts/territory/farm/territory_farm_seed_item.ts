import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import { GameDataFarm } from "./gamedata_farm";

/** A seed in the bag; a tap selects it. */
@component("territory_farm_seed_item")
export class TerritoryFarmSeedItem extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_seed_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "count", type: "Label" }) countLabel: Label;
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg("time") time: Node;
  @ncg({ path: "time.text", type: "Label" }) timeLabel: Label;
  @ncg("level") levelLock: Node;
  @ncg({ path: "level.text", type: "Label" }) levelLabel: Label;
  @ncg("chosen") selectedMark: Node;
  private seedId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_SEED_ITEM, this.showSelection, this);
  }

  initData({ ID, cnt }: { ID: number; cnt: number }) {
    this.seedId = ID;
    const row = getItemRow(ID);
    GF.setTexture(this.quality, getTilePath(row?.quality));
    GF.setTexture(this.icon, GF.getLocalItemPath(ID));
    this.countLabel.text = `x${cnt}`;
    this.nameLabel.text = row?.name ?? "";
    const { fruitID = 0, farmLevel = 0 } = GameDataFarm.getSeedConfigById(ID) ?? {};
    const growTime = GameDataFarm.getCropInfo(fruitID)?.growTime;
    const isTooEarly = GameDataFarm.getFarmLevel().curLv < farmLevel;
    this.levelLock.active = isTooEarly;
    this.levelLabel.text = `i18n_31830007(${farmLevel})`;
    this.time.active = growTime !== undefined && !isTooEarly;
    this.timeLabel.text = TimeUtils.getFormatTime(growTime ?? 0);
    this.showSelection();
  }

  @ccg("")
  onClick() {
    GameDataFarm.selectSeed(this.seedId);
  }

  private showSelection() {
    this.selectedMark.active = this.seedId === GameDataFarm.seedItem;
  }
}
