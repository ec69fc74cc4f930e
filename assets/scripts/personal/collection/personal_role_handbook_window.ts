import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { type Bond, GameDataHandbook } from "./gamedata_handbook";
import "./personal_role_handbook_prop";
import { PersonalRoleHandbookRow } from "./personal_role_handbook_row";

/** One bond: its gloops, and the bonus of each level. */
@component("personal_role_handbook_window")
export class PersonalRoleHandbookWindow extends PopUp {
  static readonly resPath = "prefab/personal/personal_role_handbook_window";

  override animType = AnimationType.None;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.des:lab") descriptionLabel: Label;
  @ncg("window.count:lab") count: Label;
  @ncg("window.total:lab") total: Label;
  @ncg({ path: "window.gloops", comp: PersonalRoleHandbookRow, type: PersonalRoleHandbookRow })
  gloops: PersonalRoleHandbookRow;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "window.enhance", type: "Button" }) enhanceButton: Button;
  private bond: Bond | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_HANDBOOK_ROLE, () => this.redraw(true), this);
  }

  override onShow({ id }: { id: number }) {
    this.bond = ConfigLoad.FettersConfigData.getOne(id);
    this.redraw(false);
  }

  @ccg("window.enhance")
  onClickEnhance() {
    if (!this.bond || !GameDataHandbook.canUpBond(this.bond.ID)) return;
    GameDataHandbook.upgradeBond(this.bond.ID);
    AudioHelper.playEffect(Const.Music.Intensify);
  }

  private redraw(keepsScrollPosition: boolean) {
    const { bond } = this;
    if (!bond) return;
    const { CurLevel = 0, GloopCount = 0, TotalLevel = 0 } = GameDataHandbook.getBondInfo(bond.ID) ?? {};
    this.title.text = bond.Name;
    this.descriptionLabel.text = bond.Desc;
    this.count.text = `${GloopCount}/${bond.GloopIds.length}`;
    this.total.text = `i18n_31110003(${TotalLevel})`;
    this.gloops.updateView(0, bond.GloopIds, this.list);
    const levels = bond.LevelNeed.map((levelNeed, index) => ({
      level: index + 1,
      levelNeed,
      bonus: GameDataHandbook.getBondAdd(bond, index + 1),
      isReached: index < CurLevel,
    }));
    this.list.createCellListByData(levels, keepsScrollPosition);
    this.enhanceButton.node.active = CurLevel < bond.MaxLevel;
    this.enhanceButton.interactable = GameDataHandbook.canUpBond(bond.ID);
  }
}
