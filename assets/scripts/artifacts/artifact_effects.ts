import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ArtifactAwakeAddItem, type PropertyGain } from "./artifact_awake_add_item";

/** Converts bonuses such as "AttackProp:0.2" to a map of values by property. */
const parseBonuses = (bonuses: readonly string[]) =>
  new Map(
    bonuses.filter(Boolean).map((bonus) => {
      const [prop, value] = bonus.split(":");
      return [prop, Number.parseFloat(value)];
    }),
  );

/** Returns the bonuses in `next`, each with its current value and its increase. */
function getPropertyGains(current: readonly string[], next: readonly string[] = current): PropertyGain[] {
  const currentValues = parseBonuses(current);
  return [...parseBonuses(next)].map(([prop, value]) => {
    const previous = currentValues.get(prop);
    return { prop, value: previous ?? 0, increase: value - (previous ?? 0), isNew: previous === undefined };
  });
}

/** One of the two panels with an artifact's bonuses: for all gloops, or for the one that wears it. */
@component("artifact_effects")
export class ArtifactEffects extends BaseComponent {
  @ncg({ list: "row[1-4]", comp: ArtifactAwakeAddItem, type: ArtifactAwakeAddItem })
  rows: ArtifactAwakeAddItem[];
  @ncg("none") noEffects: Node;

  show(current: readonly string[], next?: readonly string[]) {
    this.initParse();
    const gains = getPropertyGains(current, next);
    this.noEffects.active = gains.length === 0;
    this.rows.forEach((row, index) => {
      row.show(gains[index], next !== undefined);
    });
  }
}
