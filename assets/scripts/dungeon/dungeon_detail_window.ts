import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { type DungeonDetail, DungeonEntrance } from "#scripts/commons/dungeons/dungeon_entrance";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { FightManager } from "#scripts/fight/fight_manager";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import type { DungeonView } from "./dungeon_view";

/** The Lamp Trial. Its rewards depend on the damage that the player deals to a single boss. */

const LAMP_DUNGEON_ID = AppConst.DungeonTypeLampId;
/** Item ID of the hero scroll. Its image stands for all rewards of the Lamp Trial. */
export const LAMP_REWARD_ID = 11011003;

/** Entrance window of a dungeon: its level and rewards, and how to pay for the entry. */
@component("dungeon_detail_window")
export class DungeonWindow extends DungeonEntrance {
  static readonly resPath = "prefab/hall/dungeon/dungeon_detail_window";

  @ncg("windowNode.c_content.lv_node") lvNode: Node;
  @ncg("windowNode.c_content.lamp") lamp: Node;
  @ncg({ path: "windowNode.c_content.lamp.record", type: "Label" }) lampRecordLabel: Label;
  @ncg({ path: "windowNode.c_content.lamp.count", type: "Label" }) lampLevelLabel: Label;
  @ncg("windowNode.c_content.lampBg") lampBg: Node;
  @ncg("windowNode.c_content.type_layout.icon:spr") rewardIcon: Sprite;
  @ncg("windowNode.c_content.type_layout.reward_count:lab") rewardCount: Label;

  protected override get sweptLevel() {
    return this.id === LAMP_DUNGEON_ID ? this.config.getCanSweepMaxLv(LAMP_DUNGEON_ID) : this.selectedLv;
  }

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.DungeonEnter, this.onEnterWarResponse, this);
    messageManager.listen(ClientProtocols.ErrorMsg, this.onRefused, this);
    registerGuideTargets(this, { dungeon_detail: () => this.enterButton });
  }

  override onShow(detail: DungeonDetail) {
    const isLamp = detail.id === LAMP_DUNGEON_ID;
    this.lvNode.active = !isLamp;
    this.lamp.active = isLamp;
    this.lampBg.active = isLamp;
    this.resultWindow = isLamp ? "dungeon_result_window2" : "dungeon_result_window";
    super.onShow(detail);
  }

  protected override showReward(level: number) {
    if (this.id === LAMP_DUNGEON_ID) return this.showLamp();
    const { item, count } = this.config.getRewardCfg(this.id, level);
    GF.setTexture(this.rewardIcon, GF.getLocalItemPath(item));
    this.rewardCount.text = Util.formatNumber(count);
  }

  private showLamp() {
    this.selectedLv = 1;
    GF.setTexture(this.rewardIcon, GF.getLocalItemPath(LAMP_REWARD_ID));
    this.rewardCount.text = "i18n_850";
    this.lampRecordLabel.text = `i18n_851:${Util.formatNumber(this.config.getLampDamageRecord())}`;
    this.lampLevelLabel.text = this.lv;
  }

  private onEnterWarResponse({ Code }: ResponseFields<typeof ClientProtocols.DungeonEnter>) {
    if (!Code && this.isShow) this.enterWar();
  }

  protected override enterWar() {
    const { id, selectedLv, config } = this;
    const page = GameViewFactory.findView("dungeon_view")[0]?.getMainComp() as DungeonView | undefined;
    // Don't start a fight while a fight from the server is loading, because the server's fight would replace
    // it.
    if (page?.isOnTrial || FightManager.isLoading) return;
    // Notify the dungeon page before the fight begins, so that the page can show it.
    Notifier.trigger(GameEventType.ENTER_DUNGEON, id);
    Notifier.trigger(GameEventType.ENTER_INSTANCE, AppConst.DungeonTypes[id] ?? 0);
    config.saveSelectedLvById(id, selectedLv);
    config.selectedLv = selectedLv;
    // Stay open for the Lamp Trial until the server sends the fight, which closes all windows.
    if (config.isServerFight(id)) this.setEntryEnabled(false);
    else this.close();
    config.enterWarById(id, selectedLv);
  }

  private onRefused({ Err_ProtoId }: ResponseFields<typeof ClientProtocols.ErrorMsg>) {
    if (Err_ProtoId === ClientProtocols.LampFightResult.protoId) this.enableEntry();
  }
}
