import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { GloopTotals } from "#scripts/fight/debugdata_fight_info_display";
import { Util } from "#scripts/global/definitions/util";

/** Statistics of one gloop, compared with the gloop that has dealt the most damage. */
@component("debug_fight_info_bar")
export class DebugFightInfoBar extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("figures:lab") figuresLabel: Label;
  @ncg("share:pro") shareBar: ProgressBar;

  show({ gloopId, dealt, taken, healed }: GloopTotals, maxDealt: number) {
    const { configData } = getFeature("gamedata_role").getRoleAllDataById(gloopId);
    this.nameLabel.text = configData?.roleName ?? String(gloopId);
    const [damage, suffered, recovered] = [dealt, taken, healed].map((value) => Util.formatNumber(value));
    this.figuresLabel.text = `伤害${damage}  承伤${suffered}  治疗${recovered}`;
    this.shareBar.progress = maxDealt > 0 ? dealt / maxDealt : 0;
  }
}
