import { component } from "#engine/component";
import { HandbookCell } from "./handbook_cell";
import "./handbook_wing_item";

/** A unit of the collection book that consists of wings. */
@component("handbook_wing_cell")
export class HandbookWingCell extends HandbookCell {
  protected override readonly itemName = "handbook_wing_item";
}
