import { component } from "#engine/component";
import { instantiate, type Prefab } from "#engine/prefab";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { currentFight } from "./current_fight";
import { FightBossHpbarComp } from "./fight_boss_hpbar_comp";
import { roleNodes } from "./fight_damage_layer";
import { FightDmgHandlerBarComp } from "./fight_dmg_handler_bar_comp";
import { FightHpbarComp } from "./fight_hpbar_comp";
import { ROUND_FIGHTS } from "./fight_kinds";
import { assignToFightLayer } from "./fight_layer";
import { type FightModel, ViewEvent } from "./fight_model";
import type { FightPoolComp } from "./fight_pool_comp";
import { FightRoleComp } from "./fight_role_comp";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";

/** Value of `HpBarType` for bosses in the unit table. */
const BOSS_BAR_TYPE = 2;

/** Pool for bars of one kind. */
class BarPool<Bar extends FightPoolComp> {
  private readonly nodes: NodePool;

  constructor(
    layer: BaseComponent,
    prefab: Prefab,
    private readonly type: new () => Bar,
  ) {
    const make = () => assignToFightLayer(instantiate(prefab));
    this.nodes = new NodePool(layer.node, make, { inPlace: () => SystemInfo.fightHpBarNodePoolSimple > 0 });
  }

  get(): Bar {
    const bar = this.nodes.get().getComponent(this.type) as Bar;
    bar.pool = this;
    return bar;
  }

  recycleComp(bar: FightPoolComp) {
    this.nodes.put(bar.node);
  }
}

/** Health bars and shields of the roles. */
@component("fight_ui_layer")
export class FightUiLayer extends BaseComponent {
  declare default_hpbar: Prefab;
  declare fight_bossBar: Prefab;
  declare dmgHandlerBar: Prefab;
  private hpBars!: BarPool<FightHpbarComp>;
  private bossBars!: BarPool<FightBossHpbarComp>;
  private shieldBars!: BarPool<FightDmgHandlerBarComp>;
  private readonly hpBarByRole = new Map<FightRoleModel, FightHpbarComp>();
  private readonly shieldBarByRole = new Map<FightRoleModel, FightDmgHandlerBarComp>();
  private model!: FightModel;

  setModel(model: FightModel) {
    this.model = model;
    this.hpBars = new BarPool(this, this.default_hpbar, FightHpbarComp);
    this.bossBars = new BarPool(this, this.fight_bossBar, FightBossHpbarComp);
    this.shieldBars = new BarPool(this, this.dmgHandlerBar, FightDmgHandlerBarComp);
    model.notifier.listen(ViewEvent.RoleIn, this.onRoleIn, this);
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
    model.notifier.listen(ViewEvent.ShowShield, this.showShield, this);
  }

  private onRoleIn(role: FightRoleModel) {
    // Show no bar for helpers, because they can't be hit.
    if (role.hideHp || role.isAssistor) return;
    const isBoss = role.getHpBarType() === BOSS_BAR_TYPE;
    // Show no bar above a boss if there is one at the top, as in most fights.
    if (isBoss && !ROUND_FIGHTS.includes(currentFight.type)) return;
    const figure = findFigure(role);
    if (!figure) return;
    const bar = (isBoss ? this.bossBars : this.hpBars).get();
    bar.setRoleComp(figure);
    bar.show();
    this.hpBarByRole.set(role, bar);
  }

  private showShield(id: string | number, show: boolean) {
    const role = this.model.roles.get(id);
    if (!role) return;
    if (!show) return this.dropShield(role);
    const figure = this.shieldBarByRole.has(role) ? undefined : findFigure(role);
    if (!figure) return;
    const bar = this.shieldBars.get();
    bar.setRoleComp(figure);
    bar.show();
    this.shieldBarByRole.set(role, bar);
  }

  private dropShield(role: FightRoleModel) {
    const bar = this.shieldBarByRole.get(role);
    this.shieldBarByRole.delete(role);
    bar?.reset();
    bar?.hide();
  }

  private onRoleOut(role: FightRoleModel) {
    this.dropShield(role);
    this.hpBarByRole.get(role)?.hide();
    this.hpBarByRole.delete(role);
  }

  private clear() {
    for (const role of new Set([...this.hpBarByRole.keys(), ...this.shieldBarByRole.keys()]))
      this.onRoleOut(role);
  }
}

function findFigure(role: FightRoleModel) {
  return roleNodes.get(role)?.getComponent(FightRoleComp);
}
